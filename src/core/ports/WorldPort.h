#pragma once
#include "game/Port.h"

namespace core {

// The game's world, as far as the settings reach it.
struct WorldPort : game::Port<WorldPort> {
    // The ambient sound of the scene.
    virtual void playEnvSound(bool /*on*/) {}
};

}  // namespace core
