#pragma once
#include <deque>

#include "practice/server/Role.h"

namespace practice {

// The people of the world whom nobody plays. They walk the scenes and are whom friends, teams, clans and rankings
// consist of. The lower their level, the earlier one meets them.
std::deque<Role> cast();

// Whether he says yes when a player wants him for something: most do, and always the same ones.
bool isFriendly(const Role& person);

}  // namespace practice
