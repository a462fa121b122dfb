#pragma once
#include "practice/server/World.h"

// What a role has learnt: `state["skillbook"]`, records as the skill window shows them; and its sect, `state["fmy"]`.
namespace practice {

List& skillsOf(const Role& role);
Record* findSkill(const Role& role, const std::string& id);
// At this level, or better by so many levels.
Record& improveSkill(const Role& role, const std::string& id, int levels);
// The same in any list of skills, such as a pet's.
Record* findSkill(const List& skills, const std::string& id);
Record& improveSkill(List& skills, const std::string& id, int levels);

// The mana that a trick costs.
int manaFor(const Value& trick);
// What the client fights with by itself.
Ref<List> tricksOf(const Role& role);

// 0 for a role that has not chosen one.
int sectOf(const Role& role);
// The two sects that a faction offers.
const std::vector<int>& sectsOf(int faction);
// The skill with which a sect greets whoever joins it.
std::string beginningOf(int sect);

// What the client keeps on the server.
Record& settingsOf(const Role& role);

}  // namespace practice
