/*
 * Rewards kills with experience and money, counts kills and deaths, and gives advice after a
 * death. A kill reaches the witness at the end, passes through reward and gainExperience, and
 * raises the role by as many levels as the experience pays for. The level is kept both in the role
 * and in its visitor on the land, and rise changes the two together. Clients learn of the outcome
 * through sync, which also runs from time to time for all who are connected.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Companions.h"
#include "practice/server/Company.h"
#include "practice/server/Messages.h"
#include "practice/server/Purse.h"
#include "practice/server/Strength.h"
#include "stage/loop/Clock.h"

// Who defeats monsters grows: `state["exp"]`, and until `state["doubled"]` twice as much. And from time to time the
// servers tell each player how he is.
namespace practice {

using core::CsKeys;

namespace {

// Health comes from the visitor on the land, level and experience from the role, so a role without
// a visitor is skipped. "p" is an empty value while no pet is out.
void sync(World& world, Session& session, const Role& role) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    const Record* pet = companionOut(role, pets);
    session.sendJson(CsKeys::ACMD_SYNC_ROLE,
                     makeRecord({{"gt", Land::time()},
                                 {"wea", world.land->weatherIn(visitor->scene)},
                                 {"hp", visitor->hp},
                                 {"mhp", visitor->maxHp},
                                 {"lv", role.level},
                                 {"ex", role.state->integer("exp")},
                                 {"uex", experienceFor(role.level)},
                                 {"mny", balanceOf(role, Currency::money)},
                                 {"p", pet ? Value(makeRecord({{"lv", pet->get("lvl")}})) : Value()}}));
}

void announce(World& world, const Visitor& visitor, int kind, int level) {
    Packet body;
    body.writeJSON(makeRecord({{"tp", kind}, {"obj", visitor.index}, {"lvl", level}}));
    world.land->tell(visitor.scene, CsKeys::ACMD_UPGRADE, body);
}

// He sees what has grown.
void rise(World& world, Role& role, Visitor& visitor) {
    constexpr int mana = 10;
    // Measured before the level goes up, so that the gains sent below are the growth of this one
    // level.
    const Strength before = strengthOf(role);
    visitor.level = ++role.level;
    const Strength now = strengthOf(role);
    Record& character = characterOf(role);
    character.set("mmp", character.integer("mmp") + mana);
    // A new level also heals: health and mana are set to their new maximum.
    visitor.hp = visitor.maxHp = now.health;
    visitor.mp = {character.integer("mmp"), character.integer("mmp")};
    world.land->change(visitor, {{mv::ATTR_MAX_HP, now.health},
                                 {mv::ATTR_HP, now.health},
                                 {mv::ATTR_MAX_MP, character.integer("mmp")},
                                 {mv::ATTR_MP, character.integer("mmp")},
                                 {mv::ATTR_GAIN_MAX_HP, now.health - before.health},
                                 {mv::ATTR_GAIN_MAX_MP, mana},
                                 {mv::ATTR_GAIN_ATTACK, now.attack - before.attack},
                                 {mv::ATTR_GAIN_DEFENCE, now.defence - before.defence}});
    announce(world, visitor, mv::USER, role.level);
}

void count(const Role& role, const char* deeds) {
    Record& character = characterOf(role);
    character.set(deeds, character.integer(deeds) + 1);
}

// Better means a higher "use_lvl" than the highest one worn, yet within the role's level. With 20
// worn at level 30, an item of 25 counts, while one of 20 or 35 doesn't. With nothing worn the bar
// is 0.
bool hasBetterClothes(Role& role) {
    const auto levelOf = [](const Value& item) {
        return core::Defs::getInt("item", game::Utils::getIdFromRid(item["rid"].str()), "use_lvl");
    };
    int worn = 0;
    for (const Value& item : wornBy(role)) worn = std::max(worn, levelOf(item));
    return std::ranges::any_of(itemsOf(role), [&](const Value& item) {
        const std::string rid = item["rid"].str();
        return isWearable(rid) && !isForPets(rid) && levelOf(item) > worn && levelOf(item) <= role.level;
    });
}

// What would have helped.
void advise(Session& session, Role& role) {
    // The most useful advice wins: first the missing "i31", then better clothes. Otherwise an even
    // "advised" count gives the hint on the quick slot and an odd one leaves this default, so the
    // two take turns. The count goes up with each advice, whichever was given.
    const char* advice = "先退开打坐，生命很快恢复";
    if (!findItem(role, "i31"))
        advice = "带上回春丹，药娘铺里就有";
    else if (hasBetterClothes(role))
        advice = "打开人物，换上更好的装备";
    else if (role.state->integer("advised") % 2 == 0)
        advice = "受了伤，点快捷栏上的回春丹";
    role.state->set("advised", role.state->integer("advised") + 1);
    session.send(CsKeys::ACMD_ALERT, alertMessage(Alert::news, advice));
}

}  // namespace

// "doubled" holds the wall time in milliseconds at which the doubling ends, not a duration.
bool learnsDouble(const Role& role) { return role.state->num("doubled") > Clock::wall(); }

void gainExperience(World& world, Session& session, Role& role, int amount) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    int experience = role.state->integer("exp") + amount;
    // The body subtracts the price of the old level before rise moves on to the next, and what is
    // left over carries on. If level 3 needs 100 and level 4 needs 150, then 340 becomes 240 and
    // then 90, at level 5. experienceFor has to be above zero, or the loop wouldn't end.
    for (; experience >= experienceFor(role.level); rise(world, role, *visitor))
        experience -= experienceFor(role.level);
    role.state->set("exp", experience);
    sync(world, session, role);
}

// Gives all three gains and returns the sentence about them, leaving out those that are zero; the
// caller shows it. Experience comes last because gainExperience ends with sync, which then already
// reports the new money.
std::string reward(World& world, Session& session, Role& role, const Reward& gain) {
    receiveMoney(session, role, gain.money);
    earn(role, Currency::energy, gain.energy);
    std::string words;
    for (auto [name, amount] : {std::pair("经验", gain.experience), {"银两", gain.money}, {"仙气", gain.energy}})
        if (amount > 0) words += (words.empty() ? "获得" : "、") + std::to_string(amount) + name;
    gainExperience(world, session, role, gain.experience);
    return words;
}

static Answers growth([](World& world) {
    world.witnesses.emplace_back([&world](Session& session, Role& role, World::Deed deed, const std::string& what) {
        constexpr double halfAnHour = 1800000;
        if (deed == World::Deed::kills) {
            // A monster of level 10 gives 15 + 50 = 65 experience, or 130 while doubled, and 3 +
            // 20 = 23 money, which is never doubled. A monster without "lvl" counts as level 1.
            const int level = core::Defs::getInt("robot", what, "lvl", 1), times = learnsDouble(role) ? 2 : 1;
            count(role, "knc");
            notify(session, "击败" + core::Defs::getString("robot", what, "name") + "，" +
                                reward(world, session, role, {times * (15 + 5 * level), 3 + 2 * level}));
        } else if (deed == World::Deed::dies) {
            count(role, "ddc");
            advise(session, role);
        } else if (deed == World::Deed::uses && what == experienceCard) {
            // Counted from now, so a second card starts the half hour anew and doesn't add to what
            // was left.
            role.state->set("doubled", Clock::wall() + halfAnHour);
            notify(session, "半小时内，击败怪物的经验翻倍");
        }
    });
    world.beats.emplace_back([&world, beat = 0]() mutable {
        constexpr int every = 20;
        // The counter lives in the lambda and lets each twentieth beat through. While the land
        // isn't lively the test stops before the increment, so those beats don't count.
        if (!world.land->lively || ++beat % every) return;
        for (const Role& role : world.roles)
            if (const Ref<Session> session = world.sessionOf(role.id)) sync(world, *session, role);
    });
});

}  // namespace practice
