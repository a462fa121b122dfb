#pragma once
#include "practice/server/World.h"

namespace practice {

// What the character window shows of a role.
Record& characterOf(Role& role);
// How strong he is in fights: by his level and what he wears.
int powerOf(Role& role);
// Who has enough of it rises.
void gainExperience(World& world, Session& session, Role& role, int amount);

}  // namespace practice
