#pragma once
#include "practice/server/Messages.h"
#include "practice/server/World.h"

// The pets and mounts of a role: `state["pets"]` and `state["mounts"]`, with what their windows show of them. A role
// has one of each definition at most.
namespace practice {

inline constexpr const CompanionKind &pets = companionKinds[0], &mounts = companionKinds[1];
inline constexpr const char* aptitudes[] = {"at", "re", "hp", "mp", "mz", "sb"};

List& ownedBy(const Role& role, const CompanionKind& kind);
Record* findOwned(const Role& role, const CompanionKind& kind, const std::string& rid);
// The one that is out; null for none.
Record* companionOut(const Role& role, const CompanionKind& kind);
// A young one joins the role; null when he has one of them.
Record* adopt(const Role& role, const CompanionKind& kind, const std::string& definition, int level = 1);

int healthOf(const Record& pet);
int attackOf(const Record& pet);
// What its equipment has of an attribute, all together.
int wornBy(const Record& pet, const char* attribute);
// Of the pet that is out: rested, with as much mana as health. Nothing without one.
Gauge gaugeOfPet(const Role& role);
// The pet as one who stands in the scene: it has the number of its owner.
Figure petOf(const Visitor& owner);
// It grows, and everybody sees it rise to another level.
void teach(World& world, const Role& role, const CompanionKind& kind, Record& companion, int experience);

// What the windows of both ask for.
void answerCare(World& world, const CompanionKind& kind, World::For whom);
// The companion that a request names next; null after a refusal.
Record* companionIn(Session& session, const Role& role, const CompanionKind& kind, int request, Packet& body);
// Raises one aptitude, counted from 1, up to what the definition allows. False when there is no room.
bool raiseAptitude(const CompanionKind& kind, Record& companion, int which, int by);

}  // namespace practice
