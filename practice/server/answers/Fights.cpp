#include "core/CsKeys.h"
#include "core/Defs.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Land.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"

// Attacks of players and their companions.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

enum Result { GONE = 1, COOLING = 53, TOO_FAR = 59 };

void answerAttack(Session& session, int origin, const std::string& skill, int code, const std::string& message = {},
                  double cool = 0) {
    auto result = makeRecord(
        {{"rcmd", int(CsKeys::QCMD_ATTACK)}, {"st", origin}, {"kid", skill}, {"code", code}, {"msg", message}});
    if (cool > 0) result->set("cool", cool);
    session.sendJson(CsKeys::ACMD_RET_EXT, result);
}

void useOnSelf(World& world, Session& session, Visitor& visitor, int origin, const std::string& skill) {
    constexpr int health = 80;
    if (skill != "k1.dazuo") return world.land->heal(visitor, skill, health);
    visitor.meditates = true;
    world.land->change(visitor, {{mv::ATTR_DA_ZUO, 1}});
    answerAttack(session, origin, skill, 0);
}

void attack(World& world, Session& session, Role& role, Packet& request) {
    constexpr int slack = 3;  // everybody walks on while messages travel
    constexpr int ofPlayer = 1, place = 5, companionReach = 20;
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || !visitor->alive()) return;
    const int origin = request.readUnsignedByte();
    if (request.readUnsignedByte() == place) return;
    const std::string name = request.readString(), skill = request.readString();
    if (name == role.id) return useOnSelf(world, session, *visitor, origin, skill);

    Monster* monster = world.land->monster(name);
    if (!monster || !monster->alive() || monster->scene != visitor->scene)
        return answerAttack(session, origin, skill, GONE);
    const double now = Clock::running();
    if (double& until = visitor->coolsUntil[skill]; until > now)
        return answerAttack(session, origin, skill, COOLING, "", (until - now) / 1000);
    Ref<Record> trick = Defs::getDef("trick", skill);
    const int range = origin == ofPlayer ? trick->integer("range", 4) : companionReach;
    if (game::PathInfo::getPathDistance(visitor->cell, monster->cell) > range + slack)
        return answerAttack(session, origin, skill, TOO_FAR, "目标太远了");

    visitor->coolsUntil[skill] = now + trick->num("cool_time") * 1000;
    if (monster->enemy.empty()) monster->enemy = role.id;
    Figure companion = *visitor;
    if (origin != ofPlayer) companion.kind = origin;  // pets and gods have their owner's number
    const int strength = origin == ofPlayer ? 12 : 5;
    world.land->strike(companion, *monster, skill, strength + 2 * role.level + Chance::between(0, 5));
}

void describe(World& world, Session& session, Packet& request) {
    const int kind = request.readUnsignedByte();
    const std::string name = request.readString();
    const Figure* figure = world.land->monster(name);
    if (!figure) figure = world.land->figureOf(name);
    // A companion is named after its owner.
    if (!figure) figure = world.land->visitor(name.substr(name.find('@') + 1));
    if (!figure) return;
    Packet body;
    body.writeByte(kind);
    body.writeString(name);
    body.writeShort(figure->level);
    for (int value : {figure->maxHp, figure->maxHp, figure->hp, 100, 100}) body.writeInt(value);
    session.send(CsKeys::ACMD_VIEW_FIGHTER, body);
}

}  // namespace

static Answers fights([](World& world) {
    world.on(CsKeys::QCMD_ATTACK,
             [&world](Session& session, Role& role, Packet& request) { attack(world, session, role, request); });
    world.on(CsKeys::QCMD_VIEW_FIGHTER,
             [&world](Session& session, Role&, Packet& request) { describe(world, session, request); });
});

}  // namespace practice
