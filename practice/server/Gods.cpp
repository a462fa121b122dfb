/*
 * Keeps the list of gods in a role's state and the one who fights beside him in the scene in step
 * with each other. The list is made on first use by the Start below; after that gods are called,
 * dismissed, taught and given a status in place. Whoever changes a status goes through
 * setStatus(), since it also tells the land who comes along.
 */
#include "practice/server/Gods.h"

#include <algorithm>

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Start.h"

namespace practice {

using core::Defs;

namespace {

constexpr int refused = 1, firstSkill = 41;

// Number and stars settle the skills, so the same god comes out the same each time. Number 1 with
// 3 stars knows 2 + 1 skills: k41 at level 2, k42 at level 3 and k43 at level 1.
Ref<Record> godOf(const std::string& definition, int number, int level = 1, int stars = 0) {
    auto skills = make<List>();
    // Neighbours know the same at levels that follow each other.
    for (int i = 0; i < 2 + stars / 3; ++i)
        skills->add(makeRecord({{"id", "k" + std::to_string(firstSkill + (number / 3 + i) % mostSkillsOfGod)},
                                {"lvl", 1 + (number + i) % 3}}));
    return makeRecord({{"rid", definition + "@" + std::to_string(number)},
                       {"lvl", level},
                       {"star", stars},
                       {"exp", 0},
                       {"luck", 0},
                       {"sks", skills}});
}

const Start start("gods", [](const Role& role) {
    struct First {
        const char* definition;
        int level, stars;
    };
    // Who comes alone has none yet.
    const std::string out = companionsOf(role).str(gods.name);
    if (out.empty()) return make<List>();
    // Of all colours, with all kinds of stars, and two of one kind.
    constexpr First first[] = {{"g1", 12, 3},   {"g2", 5, 0},    {"g3", 6, 1},    {"g4", 8, 4},    {"g4", 2, 0},
                               {"g5", 9, 5},    {"g6", 10, 9},   {"g7", 11, 10},  {"g8", 11, 6},   {"g16", 14, 2},
                               {"g17", 18, 7},  {"g19", 16, 0},  {"g21", 20, 12}, {"g22", 21, 0},  {"g25", 22, 14},
                               {"g28", 30, 15}, {"g29", 24, 0},  {"g30", 26, 6},  {"g32", 27, 8},  {"g40", 45, 20},
                               {"g41", 40, 18}, {"g44", 38, 11}, {"g46", 42, 19}, {"g49", 50, 20}, {"g52", 48, 16},
                               {"g53", 20, 0}};
    auto all = make<List>();
    int number = 0;
    for (const First& one : first) {
        Ref<Record> god = godOf(one.definition, ++number, one.level, one.stars);
        // The role's companions name the fighter already, so his record has to say the same from
        // the start.
        if (out == one.definition) god->set("status", fighting);
        all->add(god);
    }
    return all;
});

}  // namespace

List& godsOf(const Role& role) { return start.list(role); }

Record* findGod(const Role& role, const std::string& definition) {
    // A role can have two of one definition; this finds the first in the list, while godIn() tells
    // them apart by rid.
    for (const Value& god : godsOf(role))
        if (definitionOf(*god.record()) == definition) return god.record();
    return nullptr;
}

Record* godIn(Session& session, const Role& role, int command, const std::string& rid) {
    for (const Value& god : godsOf(role))
        if (god["rid"].view() == rid) return god.record();
    session.result(command, refused, "这位天神已经离开，请另选一位");
    return nullptr;
}

std::string definitionOf(const Record& god) { return game::UtilsStr::getIdFromRid(god.str("rid")); }
std::string nameOf(const Record& god) { return Defs::getString(gods.name, definitionOf(god), "name"); }

int rarityOf(const std::string& definition) {
    const int number = Value(definition.substr(1)).integer();
    // Counts the thresholds that the number has reached: g15 gives 0, g28 passes 16 and 28 and
    // gives 2, g49 gives 4.
    int rarity = 0;
    for (int from : {16, 28, 40, 49}) rarity += number >= from;
    return rarity;
}

void setStatus(World& world, const Role& role, Record& god, int status) {
    // Fighting and possessing each have one holder, so the former one loses the status first.
    // Status 0 is shared by all who rest and clears nobody else.
    for (const Value& other : godsOf(role))
        if (status != 0 && other["status"].integer() == status) other.record()->set("status", 0);
    god.set("status", status);
    // The fighter is looked up afresh, because a god who goes from fighting to possessing leaves
    // that place empty too. The land hears of it only when the definition differs.
    std::string out;
    for (const Value& one : godsOf(role))
        if (one["status"].integer() == fighting) out = definitionOf(*one.record());
    if (companionsOf(role).str(gods.name) != out) world.land->accompany(role, gods, out);
}

void dismissGod(World& world, const Role& role, Record& god) {
    // He has to rest while he is still in the list, so that the scene loses him too. After the
    // erasure the reference may be dead.
    setStatus(world, role, god, 0);
    std::erase_if(godsOf(role).items, [&](const Value& one) { return one.record() == &god; });
}

void callGod(World& world, const Role& role, const std::string& definition) {
    int number = 0;
    // Reads the number behind the definition and the sign after it: g4@5 gives 5. One more than
    // the highest can't clash with a rid in the list.
    for (const Value& god : godsOf(role))
        number = std::max(number, Value(god["rid"].str().substr(definitionOf(*god.record()).size() + 1)).integer());
    const Ref<Record> god = godOf(definition, number + 1);
    godsOf(role).add(god);
    if (companionsOf(role).str(gods.name).empty()) setStatus(world, role, *god, fighting);
}

int experienceFor(const Record& god) { return experienceFor(god.integer("lvl")) * 5; }

void teach(Record& god, int experience) {
    god.set("exp", god.integer("exp") + experience);
    while (god.integer("exp") >= experienceFor(god)) {
        // The price is that of the old level, so it is paid before the level rises. What is left
        // over counts towards the next one, and a large gift can raise several levels.
        god.set("exp", god.integer("exp") - experienceFor(god));
        god.set("lvl", god.integer("lvl") + 1);
    }
}

}  // namespace practice
