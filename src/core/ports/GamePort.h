#pragma once
#include <functional>
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace core {

// The titles of the full-screen wait veil.
enum class WaitKind { none = 0, CONNECTING = 1, LOGGING = 2, ENTERING_SCENE = 3, WAITING = 4 };

// The game's root: its screen, its prompts, its commands and its turning points.
struct GamePort : game::Port<GamePort> {
    // Landscape; players of desktops may change it at any time.
    virtual int screenWidth() { return 1280; }
    virtual int screenHeight() { return 720; }
    // What every screen of the game stands on; null before the start.
    virtual stage::Container* root() { return nullptr; }

    virtual void showModalWait(WaitKind = WaitKind::none) {}
    virtual void closeModalWait() {}
    // The message box; an empty caption is the usual one, and the call may be empty.
    virtual void alert(const std::string& /*text*/, const std::string& /*caption*/ = {}, std::function<void()> = {}) {}
    // Asks with "yes" and "no"; either call may be empty.
    virtual void confirm(const std::string& /*question*/, std::function<void()> /*yes*/,
                         std::function<void()> /*no*/ = {}) {}
    // Shows the `msg` of a request's result, failures in the message box when asked.
    virtual void promptResult(const stage::Value& /*result*/, bool /*inBox*/ = false) {}
    // A line of the system in the chat.
    virtual void sysMessage(const std::string& /*text*/) {}

    // A text command, such as links carry; an action on another player; a GameFunction.
    virtual void handleCommand(const std::string& /*command*/) {}
    virtual bool handleUserMenu(const std::string& /*key*/, const std::string& /*userId*/,
                                const std::string& /*userName*/) {
        return false;
    }
    virtual void doFunction(int /*number*/, const std::string& /*argument*/ = {}) {}

    // Keys and taps on the world.
    virtual void disableInput(bool /*disabled*/) {}
    // The letterbox of a cut-scene, which takes the input and hides the screens.
    virtual void setWideScreen(bool /*on*/) {}
    // Whether the scene's resources are at hand; travel asks first.
    virtual bool mapIsOK(const std::string& /*sceneId*/) { return true; }

    virtual void onResourceLoaded1() {}
    virtual void onResourceLoaded2() {}
    virtual void onLoggedIn() {}
    virtual void onLoggedOut() {}
    virtual void doConfirmExit() {}
    virtual void exit() {}
};

}  // namespace core
