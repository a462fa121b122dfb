#pragma once
#include <functional>
#include <string>

#include "stage/display/Sprite.h"

namespace vl_loader {

using namespace stage;

// What the player sees while the loader works. There are two generations, by what the screen library holds.
class ILoaderUI : public Sprite {
public:
    // Builds the screens, once: in the core, with the screen measured and the library loaded.
    virtual void init() = 0;

    // The answer is 0 for OK and 1 for Cancel. What is asked later replaces what is still open.
    virtual void confirmBox(const std::string& text, std::function<void(int)> answer) = 0;
    virtual void messageBox(const std::string& text, std::function<void()> answer = {}) = 0;
    // Its only button ends the app.
    virtual void quitBox(const std::string& text) = 0;
    // A question that ends the app on OK. After Cancel, what it had replaced is asked again.
    virtual void askToQuit(const std::string& text) = 0;

    virtual void showWait(const std::string& text) = 0;
    virtual void closeWait() = 0;

    // A bar; long downloads are told stories about the game as well.
    virtual void startProgress(const std::string& text) = 0;
    virtual void setProgress(int percent, const std::string& text) = 0;
    virtual void endProgress() = 0;

    // Stops all that moves.
    virtual void dispose() = 0;
};

}  // namespace vl_loader
