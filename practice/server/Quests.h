#pragma once
#include <string>

#include "practice/server/World.h"

namespace practice {

// A link that leads to somebody, in the scene where the role is or in the first other one, or to a scene.
std::string wayTo(World& world, const Role& role, const std::string& id);

// What a role has decided, by quests.
Record& choicesOf(const Role& role);

// What the guide names for this hour, for those who have nothing else to do, and the command that leads there.
struct Pastime {
    std::string name, text, way;
};
Pastime pastimeOf(const Role& role);

}  // namespace practice
