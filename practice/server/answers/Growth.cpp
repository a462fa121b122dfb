#include "core/CsKeys.h"
#include "core/Defs.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Character.h"
#include "practice/server/Companions.h"
#include "practice/server/Purse.h"

// Who defeats monsters grows: `state["exp"]`. And from time to time the servers tell each player how he is.
namespace practice {

using core::CsKeys;

namespace {

void sync(World& world, Session& session, const Role& role) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    const Record* pet = companionOut(role, pets);
    session.sendJson(CsKeys::ACMD_SYNC_ROLE,
                     makeRecord({{"gt", Land::time()},
                                 {"wea", world.land->weather},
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

void rise(World& world, Role& role, Visitor& visitor) {
    constexpr int health = 40;
    visitor.level = ++role.level;
    visitor.hp = visitor.maxHp += health;
    world.land->change(visitor, {{mv::ATTR_MAX_HP, visitor.maxHp}, {mv::ATTR_HP, visitor.hp}});
    announce(world, visitor, mv::USER, role.level);
}

}  // namespace

void gainExperience(World& world, Session& session, Role& role, int amount) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    int experience = role.state->integer("exp") + amount;
    for (; experience >= experienceFor(role.level); rise(world, role, *visitor))
        experience -= experienceFor(role.level);
    role.state->set("exp", experience);
    sync(world, session, role);
}

static Answers growth([](World& world) {
    world.witnesses.emplace_back([&world](Session& session, Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::kills)
            gainExperience(world, session, role, 15 + 5 * core::Defs::getInt("robot", what, "lvl", 1));
    });
    world.beats.emplace_back([&world, beat = 0]() mutable {
        constexpr int every = 20;
        if (!world.land->lively || ++beat % every) return;
        for (const Role& role : world.roles)
            if (Session* session = world.sessionOf(role.id)) sync(world, *session, role);
    });
});

}  // namespace practice
