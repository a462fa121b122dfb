/*
 * Works out health, attack and defence afresh at each call, so nothing has to be updated when a
 * level or a piece of equipment changes. For a role, strengthOf() adds what level and realm give,
 * what is worn with its gems, and the gains kept in the state. Monsters get theirs from the level
 * in their definition, and blowOf() turns the attack of one side and the defence of the other into
 * damage.
 */
#include "practice/server/Strength.h"

#include <algorithm>

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "stage/loop/Clock.h"

namespace practice {

using core::Defs;

namespace {

// What a piece adds by itself, by its quality and by its stars, as its tip says.
int worthOf(Record& item, const std::string& field) {
    // A value in the item's own details replaces that of its definition; the `p_` and `x_` parts
    // come on top. With 50 in the definition, none of its own, and parts of 10 and 5, the piece is
    // worth 65.
    const Record& details = detailsOf(item);
    const int plain = Defs::getInt("item", game::UtilsStr::getIdFromRid(item.str("rid")), field);
    return details.integer(field, plain) + details.integer("p_" + field) + details.integer("x_" + field);
}

}  // namespace

Strength bareStrength(const Role& role) {
    // Level 10 and realm 2 give 520 health, 52 attack and 22 defence.
    const int level = role.level, realm = characterOf(role).integer("jj_lvl");
    return {100 + 40 * level + 10 * realm, 10 + 4 * level + realm, 2 * level + realm};
}

Strength wornStrength(const Role& role) {
    Strength all;
    for (const Value& item : wornBy(role)) all = all + strengthOfItem(*item.record());
    return all;
}

Strength strengthOfItem(Record& item) {
    Strength all{worthOf(item, "hp"), worthOf(item, "at"), worthOf(item, "re")};
    if (const List* gems = detailsOf(item).list("ems"))
        for (const Value& gem : *gems) {
            const auto gives = [&](const char* field) { return Defs::getInt("item", gem.str(), field); };
            // Empty entries among the gems add nothing and are not used as item ids.
            if (!gem.view().empty()) all = all + Strength{gives("hp"), gives("at"), gives("re")};
        }
    return all;
}

Strength strengthOf(const Role& role) {
    const Record& achieved = *role.state;
    return bareStrength(role) + wornStrength(role) +
           Strength{achieved.integer("cj_hp"), achieved.integer("cj_at"), achieved.integer("cj_re")};
}

Strength strengthOfMonster(const std::string& definition) {
    constexpr int ofBosses = 5, ofBeginners = 4;
    // At level 10 a boss has 2550 health and 68 attack, an ordinary monster 560 and 68 + 7 * 6 =
    // 110; both have 30 defence.
    const int level = Defs::getInt("robot", definition, "lvl", 1), attack = 8 + 6 * level, defence = 3 * level;
    if (isBoss(definition)) return {ofBosses * (60 + 45 * level), attack, defence};
    // Foxes are for beginners; what comes later bites harder than it grows, for its fights are short.
    return {60 + 50 * level, attack + 7 * std::max(0, level - ofBeginners), defence};
}

bool isBoss(const std::string& definition) { return Defs::getDef("robot", definition)->has("cry"); }

int blowOf(int attack, int defence) {
    // Defence weakens a blow but never cancels it: 100 against 100 makes 50, which chance then
    // varies by about a tenth. The inner limit keeps the divisor above zero, the outer one lets
    // even the weakest blow take 1.
    const int fair = attack * attack / std::max(1, attack + defence);
    return std::max(1, fair * Chance::between(90, 110) / 100);
}

int strongBlowsOf(const Role& role) { return 8 + role.level / 4; }

// The limit is reached at level 40.
int dodgesOf(const Role& role) { return std::min(role.level / 2, 20); }

int powerOf(const Strength& strength) { return 3 * strength.health + 30 * (strength.attack + strength.defence); }

}  // namespace practice
