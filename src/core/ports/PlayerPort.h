#pragma once
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"

namespace core {

// The local player's controller.
struct PlayerPort : game::Port<PlayerPort> {
    // Lets go of the creature in the scene.
    virtual void detach() {}
    // The id of the character that the world knew last; empty before the first one.
    virtual std::string id() { return {}; }
    // The record of the role that was chosen in the role panel.
    virtual stage::Value roleData() { return {}; }
};

}  // namespace core
