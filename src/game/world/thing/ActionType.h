#pragma once

namespace game {

// What a creature approaches a thing for.
enum class ActionType {
    AUTO,    // KILL, CURE or VIEW, as the thing allows
    VIEW,    // look at it, talk to it, pick it up
    KILL,    // attack it from within skill range
    FOLLOW,  // stay near it
    LOOK,    // go near, then handle it as a tap on it
    CURE,    // heal it from within skill range
};

}  // namespace game
