#pragma once
#include <functional>
#include <string>

#include "vl_loader/Dialogs.h"

namespace vl_loader {

using namespace stage;

// What the player sees while the loader works. There are two generations, by what the screen library holds.
class ILoaderUI : public Sprite {
public:
    // Builds the screens, once: in the core, with the screen measured and the library loaded.
    virtual void init() = 0;

    // The answer is 0 for OK and 1 for Cancel. What is asked later replaces what is still open.
    void confirmBox(const std::string& text, std::function<void(int)> answer) {
        alertBox_->confirmBox(text, std::move(answer));
    }
    void messageBox(const std::string& text, std::function<void()> answer = {}) {
        alertBox_->messageBox(text, std::move(answer));
    }
    // Its only button ends the app.
    void quitBox(const std::string& text) { alertBox_->quitBox(text); }
    // A question that ends the app on OK. After Cancel, what it had replaced is asked again.
    void askToQuit(const std::string& text) { alertBox_->askToQuit(text); }

    virtual void showWait(const std::string& text) = 0;
    virtual void closeWait() = 0;

    // A bar; long downloads are told stories about the game as well.
    virtual void startProgress(const std::string& text) = 0;
    virtual void setProgress(int percent, const std::string& text) = 0;
    virtual void endProgress() = 0;

    // Stops all that moves.
    virtual void dispose() = 0;

protected:
    // Above all that is there so far.
    void addBoxes(const Ref<Dialogs>& boxes) {
        alertBox_ = boxes;
        alertBox_->setName("alertBox");
        add(alertBox_);
    }

    Ref<Dialogs> alertBox_;
};

}  // namespace vl_loader
