#pragma once
#include <functional>
#include <string>

#include "stage/display/Clip.h"

namespace vl_loader {

using namespace stage;

// The boxes of the loader, on a layer of their own. Both generations of screens have them, made from other symbols.
class Dialogs : public Sprite {
public:
    void confirmBox(const std::string& text, std::function<void(int)> answer);
    void messageBox(const std::string& text, std::function<void()> answer = {}, bool showOK = true,
                    const std::string& caption = "确定");
    // Without its answer being called.
    void closeMessageBox();
    void quitBox(const std::string& text);
    void askToQuit(const std::string& text);
    // A quit box is open: nothing but the end of the app follows.
    bool quitting() const { return quitting_; }

    // Restores the normal idle mode and ends the app.
    static void quit();

protected:
    // The boxes are made at once, so that they are there when all else fails.
    void makeBoxes(const std::string& message, const std::string& confirm, bool ownQuitBox);

private:
    Ref<Clip> makeBox(const std::string& symbol);
    void open(Clip& box, const std::string& text);
    void close(Clip& box, int answer);

    Ref<Clip> messageBox_, confirmBox_, quitBox_;
    Rect messageRoom_;                 // in each of them; the text stands in its middle
    std::function<void(int)> answer_;  // of the box that was opened last
    bool quitting_ = false, askingToQuit_ = false;
};

}  // namespace vl_loader
