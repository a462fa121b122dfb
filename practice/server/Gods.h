#pragma once
#include "practice/server/Messages.h"
#include "practice/server/World.h"

// The gods of a role, `state["gods"]`: records with `rid`, `lvl`, `star`, `exp`, `luck` and the skills `sks`, and with
// `status` when they fight or possess him.
namespace practice {

inline constexpr const CompanionKind& gods = companionKinds[2];
constexpr int possessing = 1, fighting = 2;
constexpr int mostSkillsOfGod = 12;

List& godsOf(const Role& role);
Record* findGod(const Role& role, const std::string& definition);
// The one whom a request names; null after a refusal.
Record* godIn(Session& session, const Role& role, int command, const std::string& rid);

std::string definitionOf(const Record& god);
std::string nameOf(const Record& god);
// The colours of names: white, green, blue, purple, gold.
int rarityOf(const std::string& definition);

// A new one, who comes along when nobody else does.
void callGod(World& world, const Role& role, const std::string& definition);
void dismissGod(World& world, const Role& role, Record& god);
// One fights and one possesses; who did so before rests. The scene shows the one who fights.
void setStatus(World& world, const Role& role, Record& god, int status);

int experienceFor(const Record& god);
void teach(Record& god, int experience);

}  // namespace practice
