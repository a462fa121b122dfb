#pragma once
#include <string>

#include "practice/server/World.h"

namespace practice {

// A link that leads to somebody, in the scene where the role is or in the first other one, or to a scene.
std::string wayTo(World& world, const Role& role, const std::string& id);

}  // namespace practice
