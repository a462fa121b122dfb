/*
 * Works out how far a role is with its quests, and which way leads to what they name. The state of
 * the role holds one number for each quest, which is a count or the mark that it is over; quests
 * that take items read their count from the bag instead. Which quests are open is found anew at
 * each call. The rest turns an id into a name and a command to move, which together make a link.
 */
#include "practice/server/Quests.h"

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Start.h"

namespace practice {

using core::Defs;
using game::UtilsStr;

namespace {

// Stands in the place of the count, so ending a quest overwrites how often it was done.
constexpr int over = -1;

const Start progress("quests", [](const Role&) { return make<Record>(); });

// A place where one can do something.
Value operationIn(World& world, const std::string& scene, const std::string& id) {
    if (const List* operations = world.land->places(scene)["os"].list())
        for (const Value& one : *operations)
            if (one["id"].view() == id) return one;
    return {};
}

}  // namespace

// A talk asks for 0 by default, so it is ready before anything is done. Once it is over, -1 is
// less than 0 and it is ready no more.
int Quest::count() const { return def->integer("count", kind() == "talk" ? 0 : 1); }
std::string Quest::what() const { return UtilsStr::split(text("what"), '|')[0]; }

std::vector<Quest> allQuests() {
    std::vector<Quest> quests;
    if (const Record* all = Defs::all->record("quest"))
        for (const Record::Entry& entry : *all)
            quests.push_back({std::string(entry.key.view()), Ref<Record>(entry.value.record())});
    return quests;
}

std::vector<Quest> openQuests(const Role& role) {
    constexpr int riddlesFrom = 30;  // a level
    std::vector<Quest> open = allQuests();
    std::erase_if(open, [&](const Quest& quest) {
        const std::string after = quest.text("after");
        // Riddles are closed at level 29 and open at 30. A quest with an `after` waits until that
        // one is over, so a chain opens link by link.
        return (quest.riddle() && role.level < riddlesFrom) || isOver(role, quest.id) ||
               (!after.empty() && !isOver(role, after));
    });
    return open;
}

bool isOver(const Role& role, const std::string& quest) { return progress.record(role).integer(quest) == over; }
void setOver(Role& role, const Quest& quest) { setDone(role, quest, over); }

bool takesItems(const Quest& quest) { return quest.kind() == "collect" || quest.kind() == "deliver"; }

// For items this is what the bag holds now, so it can fall again, and it doesn't show that the
// quest is over; isOver does.
int doneOf(Role& role, const Quest& quest) {
    if (!takesItems(quest)) return progress.record(role).integer(quest.id);
    const Record* item = findItem(role, quest.what());
    return item ? item->integer("count") : 0;
}

void setDone(Role& role, const Quest& quest, int times) { progress.record(role).set(quest.id, times); }

bool ready(Role& role, const Quest& quest) { return doneOf(role, quest) >= quest.count(); }

// The largest count, not the sum: quests that want 3 and 5 of an item give 5. Without any it is 0.
int neededOf(const Role& role, const std::string& item) {
    int most = 0;
    for (const Quest& quest : openQuests(role))
        if ((quest.kind() == "use" || takesItems(quest)) && counts(quest, item)) most = std::max(most, quest.count());
    return most;
}

bool counts(const Quest& quest, const std::string& what) {
    // What one touches can have a number at its end.
    const bool begins = quest.kind() == "do";
    return std::ranges::any_of(UtilsStr::split(quest.text("what"), '|'),
                               [&](const std::string& one) { return begins ? what.starts_with(one) : what == one; });
}

std::string nameOf(const std::string& id) {
    const char* table = id[0] == 'i' ? "item" : id[0] == 's' ? "scene" : "robot";
    return Defs::getString(table, id, "name");
}

std::string link(const std::string& command, const std::string& words) {
    return command.empty() ? words : "[url=event:" + command + "]" + words + "[/url]";
}

Value personIn(World& world, const std::string& scene, const std::string& id) {
    // Guests are found in the list of places, even before they have been summoned.
    for (const char* people : {"ns", "later"})
        if (const List* all = world.land->places(scene)[people].list())
            for (const Value& one : *all)
                if (UtilsStr::getIdFromRid(one["rid"].view()) == id) return one;
    return {};
}

std::string commandTo(World& world, const Role& role, const std::string& id) {
    const Record* scenes = Defs::all->record("scene");
    if (!scenes) return {};
    // An id that is a scene leads to its arrival, as in `move 12,30 s5`; only other ids are
    // searched for.
    if (scenes->has(id)) {
        const Value& arrival = world.land->places(id)["arrive"];
        return "move " + arrival[0].str() + "," + arrival[1].str() + " " + id;
    }
    std::vector<std::string> all;
    // The scene of the role comes first, so somebody close by wins over his like elsewhere. It
    // comes up again in the table, which changes nothing.
    if (const Visitor* visitor = world.land->visitor(role.id)) all.push_back(visitor->scene);
    for (const Record::Entry& entry : *scenes) all.emplace_back(entry.key.view());
    for (const std::string& scene : all) {
        const Value one = personIn(world, scene, id), place = one.isNothing() ? operationIn(world, scene, id) : one;
        if (place.isNothing()) continue;
        // Any monster of the kind will do: this one may have fallen.
        const std::string cell = place["x"].str() + "," + place["y"].str();
        const bool monster = one["flag"].integer() & Land::wild;
        // A monster or an operation is named by id and cell, as in `r18|12,30`; anybody else by
        // his own rid.
        return "move " + (monster || one.isNothing() ? id + "|" + cell : one["rid"].str()) + " " + scene;
    }
    return {};
}

std::string wayTo(World& world, const Role& role, const std::string& id) {
    return link(commandTo(world, role, id), nameOf(id));
}

}  // namespace practice
