#pragma once
#include <functional>
#include <string>

#include "game/Port.h"
#include "stage/display/Container.h"

namespace core {

// The titles of the full-screen wait veil.
enum class WaitKind { none = 0, CONNECTING = 1, LOGGING = 2, ENTERING_SCENE = 3, WAITING = 4 };

// The game's root: its screen, its prompts and its turning points.
struct GamePort : game::Port<GamePort> {
    // Landscape: the width is the longer side. Fixed at start.
    virtual int screenWidth() { return 1280; }
    virtual int screenHeight() { return 720; }
    // What every screen of the game stands on; null before the start.
    virtual stage::Container* root() { return nullptr; }

    virtual void showModalWait(WaitKind) {}
    virtual void closeModalWait() {}
    // The message box; an empty caption is the usual one, and the call may be empty.
    virtual void alert(const std::string& /*text*/, const std::string& /*caption*/, std::function<void()>) {}
    // Shows the `msg` of a request's result, failures in the message box when asked.
    virtual void promptResult(const stage::Value& /*result*/, bool /*inBox*/) {}
    virtual void onLoggedIn() {}
    virtual void onLoggedOut() {}
};

}  // namespace core
