/*
 * Settles the attacks of a player, his pet and his god on monsters, and describes a fighter on
 * request. An attack first passes checks of target, distance and line of sight; the cooldown comes
 * last, because asking for it also starts it. Only then are costs taken and the blow reckoned from
 * forceOf and the monster's defence, and the land strikes. Cooldowns are kept on the visitor by
 * skill name, whoever of the three uses the skill.
 */
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/Attack.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Companions.h"
#include "practice/server/Gods.h"
#include "practice/server/Land.h"
#include "practice/server/Messages.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Strength.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"

// Attacks of players and their companions.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int gone = 1;

// The answer repeats origin and skill, so that it can be matched to its attack. "cool" is in
// seconds and is sent only if something is left.
void answerAttack(Session& session, int origin, const std::string& skill, int code, const std::string& message = {},
                  double cool = 0) {
    auto result = makeRecord(
        {{"rcmd", int(CsKeys::QCMD_ATTACK)}, {"st", origin}, {"kid", skill}, {"code", code}, {"msg", message}});
    if (cool > 0) result->set("cool", cool);
    session.sendJson(CsKeys::ACMD_RET_EXT, result);
}

// Whether the skill has cooled down; from now on it is used again. Who is too early hears how long it takes.
bool isReady(Session& session, Visitor& visitor, int origin, const std::string& skill) {
    // Checks and books in one step: on true the skill is already cooling, so call this after all
    // other reasons to refuse. With `until` at 5000 and `now` at 3500 the answer says 1.5 seconds.
    const double now = Clock::running();
    double& until = visitor.coolsUntil[skill];
    if (until > now) answerAttack(session, origin, skill, mv::ATTACK_COOLING, "", (until - now) / 1000);
    if (until > now) return false;
    until = now + Defs::getDef("trick", skill)->num("cool_time") * 1000;
    return true;
}

void useOnSelf(World& world, Session& session, Visitor& visitor, int origin, const std::string& skill) {
    constexpr int part = 5;  // of all his health
    if (!isReady(session, visitor, origin, skill)) return;
    // Every skill but this one heals a fifth of full health when aimed at oneself: 100 of 500.
    if (skill != "k1.dazuo") return world.land->heal(visitor, skill, visitor.maxHp / part);
    visitor.meditates = true;
    world.land->change(visitor, {{mv::ATTR_DA_ZUO, 1}});
    answerAttack(session, origin, skill, 0);
}

// What the blow starts from: companions help, and do not win alone.
int forceOf(const Role& role, int origin, const std::string& skill) {
    constexpr int ofGods = 3;
    const int own = strengthOf(role).attack;
    if (origin == mv::GOD) return own / ofGods;
    if (origin == mv::PET) {
        const Record* pet = companionOut(role, pets);
        return pet ? attackOf(*pet) : 0;
    }
    const Record* learnt = findSkill(role, skill.substr(0, skill.find('.')));
    return own + (learnt ? learnt->integer("hurt") : 0);
}

// What floats has cells of its own.
bool isWalledOff(Land& land, const Figure& attacker, const Figure& target) {
    // If either side has `env` set, the grid is not asked and nothing stands between them.
    return !attacker.env && !target.env && !land.grid(target.scene).isSkillThroughLine(attacker.cell, target.cell);
}

void attack(World& world, Session& session, Role& role, Packet& request) {
    constexpr int slack = 3;  // everybody walks on while messages travel
    constexpr int ofPlayer = 1, place = 5, companionReach = 20, petsMana = 10;
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || !visitor->alive()) return;
    const int origin = request.readUnsignedByte();
    // Attacks of a pet or a god leave the player's talk open.
    if (origin == ofPlayer) world.land->endTalk(*visitor);
    // An attack on a place ends here, without an answer and before the names are read.
    if (request.readUnsignedByte() == place) return;
    const std::string name = request.readString(), skill = request.readString();
    // The role's own name is no monster's, so this has to come before the look-up below.
    if (name == role.id) return useOnSelf(world, session, *visitor, origin, skill);

    Monster* monster = world.land->monster(name);
    if (!monster || !monster->alive() || monster->scene != visitor->scene)
        return answerAttack(session, origin, skill, gone);
    // A skill without a range reaches 4 cells, which with the slack makes 7; companions reach 20 +
    // 3 = 23.
    const int range = origin == ofPlayer ? Defs::getInt("trick", skill, "range", 4) : companionReach;
    if (game::PathInfo::getPathDistance(visitor->cell, monster->cell) > range + slack)
        return answerAttack(session, origin, skill, mv::ATTACK_TOO_FAR, "目标太远了");
    // Only the player needs a clear line; his companions strike past walls.
    if (origin == ofPlayer && isWalledOff(*world.land, *visitor, *monster))
        return answerAttack(session, origin, skill, mv::ATTACK_BLOCKED, "目标被挡住了");

    // The last check on purpose: further up, an attack refused for distance or a wall would use up
    // the cooldown.
    if (!isReady(session, *visitor, origin, skill)) return;
    if (origin == ofPlayer) world.land->standUp(*visitor);
    if (origin == ofPlayer) world.land->change(*visitor, Vital::mp, -manaFor(Defs::getDef("trick", skill)));
    if (origin == mv::PET) world.land->change(*visitor, Vital::petMp, -petsMana);
    // The first to strike becomes the enemy, and later attackers do not replace him while one is
    // set.
    if (monster->enemy.empty()) monster->enemy = role.id;
    Figure companion = *visitor;
    if (origin != ofPlayer) companion.kind = origin;  // pets and gods have their owner's number
    const Strength other = strengthOfMonster(game::UtilsStr::getIdFromRid(name));
    const int blow = blowOf(forceOf(role, origin, skill), other.defence);
    // The chance is in percent: with 15, a roll of 1 to 15 out of 100 doubles the blow and throws
    // the monster back. Companions never get it.
    const bool strong = origin == ofPlayer && Chance::between(1, 100) <= strongBlowsOf(role);
    if (strong) world.land->throwBack(*monster, visitor->cell);
    // The client leaves it to a god and to a pet what they do.
    constexpr const char* ofPets = "k7";
    // This is only the skill that is shown; cooldown and force went by the one that was sent.
    const std::string seen = origin == mv::GOD   ? Defs::getString("god", companionsOf(role).str(gods.name), "kid")
                             : origin == mv::PET ? ofPets
                                                 : skill;
    world.land->strike(companion, *monster, seen, strong ? 2 * blow : blow);
}

// Looks for a monster, then another figure, then a visitor by what follows the '@'. A name without
// '@' is searched whole, because the position past the end plus 1 wraps round to 0. For a
// companion found this way, level and health are those of its owner.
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
    world.on(CsKeys::QCMD_ATTACK, attack);
    world.on(CsKeys::QCMD_VIEW_FIGHTER,
             [&world](Session& session, Role&, Packet& request) { describe(world, session, request); });
});

}  // namespace practice
