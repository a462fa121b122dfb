#pragma once
#include <string>
#include <vector>

#include "practice/server/World.h"

// The quests of the definition table `quest`, and how far a role is with them: `state["quests"]` has how often he has
// done what each asks for. answers/Quests.cpp lets them happen.
namespace practice {

struct Quest {
    std::string id;
    Ref<Record> def;

    std::string text(const char* field) const { return def->str(field); }
    std::string kind() const { return text("kind"); }
    // The first of those that count.
    std::string what() const;
    int count() const;
    bool riddle() const { return def->flag("riddle"); }
    // Without anybody who waits for it, it is over as soon as it is done.
    bool endsAlone() const { return text("to").empty(); }
};

std::vector<Quest> allQuests();
std::vector<Quest> openQuests(const Role& role);
bool isOver(const Role& role, const std::string& quest);
void setOver(Role& role, const Quest& quest);

// What he is to bring is what his bag has of it; all else is remembered.
bool takesItems(const Quest& quest);
int doneOf(Role& role, const Quest& quest);
void setDone(Role& role, const Quest& quest, int times);
bool ready(Role& role, const Quest& quest);
// How many of this item the open quests want: to be used, put on or brought to somebody.
int neededOf(const Role& role, const std::string& item);
// Whether what somebody did is what the quest is about.
bool counts(const Quest& quest, const std::string& what);

// Who of that kind is in a scene, or comes when something happens; nothing for nobody.
Value personIn(World& world, const std::string& scene, const std::string& id);
// Of an item, a scene or a person, by its definition.
std::string nameOf(const std::string& id);
// Words that a tap on follows a command; without one they are plain.
std::string link(const std::string& command, const std::string& words);
// The command that leads to somebody, to a scene or to a place in it; none to nowhere.
std::string commandTo(World& world, const Role& role, const std::string& id);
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
