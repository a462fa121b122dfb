#pragma once
#include <string>

#include "practice/server/World.h"

// What people have to do with each other.
namespace practice {

// Asks a player something. When he agrees he touches that name (World::touches) with the argument as its last word.
bool propose(World& world, const std::string& role, const std::string& words, const std::string& touch,
             const std::string& argument);
// Money from one player for another, with the news of it. Who isn't there finds it when he comes back.
void hand(World& world, const Role& to, double money, const std::string& news);
// A line of the system in his chat.
void notify(Session& session, const std::string& words);
void notify(World& world, const std::string& role, const std::string& words);

// Whether others see him as being here. People whom nobody plays rest now and then.
bool isAround(World& world, const Role& role);
// Both have had to do with each other lately.
void meet(const Role& one, const Role& other);

}  // namespace practice
