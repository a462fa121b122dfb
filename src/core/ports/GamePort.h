#pragma once
#include <functional>
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"

namespace core {

// The titles of the full-screen wait veil.
enum class WaitKind { none = 0, CONNECTING = 1, LOGGING = 2, ENTERING_SCENE = 3, WAITING = 4 };

// The prompts and the turning points of the game's root.
struct GamePort : game::Port<GamePort> {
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
