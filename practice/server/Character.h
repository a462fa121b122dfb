#pragma once
#include "practice/server/World.h"

namespace practice {

// What the character window shows of a role, besides how strong he is.
Record& characterOf(const Role& role);
// For a while after an experience card monsters teach twice as much.
constexpr const char* experienceCard = "i72";
bool learnsDouble(const Role& role);
// Who has enough of it rises.
void gainExperience(World& world, Session& session, Role& role, int amount);

// What one gets for what one has done.
struct Reward {
    int experience = 0, money = 0, energy = 0;
};
// Silver flies into his bag. Says in words what it was, for the text of a result: "获得60经验、40银两".
std::string reward(World& world, Session& session, Role& role, const Reward& gain);

// After what he is or wears has changed.
void updateHealth(World& world, const Role& role);
// He has put something on or taken it off: others see it, and he is stronger or weaker.
void changeClothes(World& world, const Role& role, const std::string& rid, bool on);

}  // namespace practice
