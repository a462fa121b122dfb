/*
 * Runs the player's fights, from the choice of an enemy to the server's answer. useSkill arms a
 * skill and attackTheNearest walks to an enemy; once he is reached, attackTimer sends a blow
 * whenever interval, pause and pending answer allow it. approach steps in when the target is out
 * of range, and handleAttackResult frees the loop for the next blow, a retry or giving up.
 * iAttackSkill, iLastAttack and the two tick counters are the state they share, and cancelTargets
 * resets the fight.
 */
#include <algorithm>
#include <utility>

#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "mv/Attack.h"
#include "mv/Bot.h"
#include "mv/PetLogic.h"
#include "mv/Player.h"
#include "mv/SkillCD.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"
#include "stage/loop/Clock.h"

namespace mv {

using core::CsKeys;
using core::Defs;
using core::GameLine;
using core::GamePort;
using game::CritterBase;

namespace {

constexpr int waitForResult = 48;  // ticks; then it counts as lost
// Both are upper limits for iAttackPaused: an answer to an attack, or reaching the target, clears
// it sooner.
constexpr int waitForWalk = 120, waitForOtherSkill = 12;
constexpr int mostAttempts = 15;  // to get near enough

Ref<Record> trickOf(const std::string& id) {
    const Record* tricks = Defs::all->record("trick");
    return tricks ? tricks->record(id) : nullptr;
}

bool canUse(const Ref<Record>& skill) { return skill && SkillCD::inst().canUse(skill->str("id")); }

}  // namespace

// Null and the player's own creature are refused. A pet counts as its owner does, and only while
// it fights, so the player's own pet is refused through its owner. Between players both must have
// the pk flag and not be team mates.
bool Player::canAttack(const CritterBase* target) const {
    auto* critter = dynamic_cast<const Critter*>(target);
    if (!critter || critter == iUser) return false;
    if (critter->iType == NPC) return critter->data()->flag("kill");
    if (auto* pet = dynamic_cast<const Pet*>(critter))
        return pet->data()->integer("status") == PetLogic::STATUS_FIGHT && canAttack(pet->owner());
    if (critter->teamMateWith(iUser)) return false;
    return iData->flag("pk") && critter->data()->flag("pk");
}

void Player::setEnemy(CritterBase* critter) {
    if (iUser) iUser->setEnemy(critter);
}

int Player::rangeOfNextAttack() const {
    return (iAttackSkill ? iAttackSkill : Defs::getDef("trick", ""))->integer("range");
}

// Needs a creature and a skill that is not null. The range is passed on so that the creature's
// walk fits the armed skill.
void Player::arm(const Ref<Record>& skill) {
    iAttackSkill = skill;
    iUser->setSkillRange(skill->integer("range"));
}

bool Player::useSkill(const std::string& id) {
    Ref<Record> skill = trickOf(id);
    if (!iUser || !canUse(skill)) return false;
    if (id == JUMP) {
        // Only armed here: walkOrLeap, cm_onMovingToBlock or the next tick of attackTimer does the
        // leaping.
        iJumpSkill = skill;
    } else if (id == "k1.dazuo") {
        if (iData->flag("da_zuo_inst")) return false;
        cancelTargets();
        // Has to follow cancelTargets, which sets this counter to zero.
        iSendingAttack = waitForResult;
        sendAttack(id, iUser);
    } else {
        // Armed while its answer is due, it would fire by itself once it has cooled down.
        if (iSendingAttack > 0 && id == iSentSkill) return false;
        arm(skill);
        if (skill->flag("attack")) attackTheNearest();
    }
    return true;
}

void Player::attackTheNearest() {
    if (!iUser || iAttackTarget.critter()) return;
    CritterBase* enemy = findEnemy();
    if (enemy && iUser->movingTarget().thing() != enemy) clickObject(enemy);
}

// The last one, who fights the player, whom the task asks for, or the nearest.
CritterBase* Player::findEnemy() const {
    // One that dies, or with whom there is peace by now, must not keep the player from all others.
    auto fights = [this](const CritterBase* critter) { return critter && !critter->dying() && canAttack(critter); };
    if (CritterBase* last = iMostRecentTarget.critter(); fights(last)) return last;
    if (CritterBase* enemy = iUser->getEnemy(true); fights(enemy)) return enemy;
    CritterBase* nearest = nullptr;
    game::Env& env = *iUser->env();
    for (int i = 0; i < env.count(); ++i) {
        auto* critter = dynamic_cast<Critter*>(env.at(i));
        if (!fights(critter) || critter->data()->flag("ts_lvl")) continue;
        // The creature the task asks for wins at once, even if a nearer one was found before it.
        if (!iCurrentTaskMoveTarget.empty() && critter->iDefId == iCurrentTaskMoveTarget) return critter;
        if (!nearest || critter->iDistToPlayer < nearest->iDistToPlayer) nearest = critter;
    }
    return nearest;
}

// The loop, once a tick.

void Player::attackTimer() {
    if (iSendingAttack > 0) --iSendingAttack;
    // A leap goes before pause, pending answer and interval. It is tried once and then disarmed,
    // whether or not a landing was found.
    if (canUse(iJumpSkill)) {
        tryJump(false);
        iJumpSkill = nullptr;
        return;
    }
    // Counted down before the test, so a pause of 12 holds back 11 ticks and the twelfth goes on.
    if (iAttackPaused > 0) --iAttackPaused;
    if (iAttackPaused > 0 || iSendingAttack > 0 || iUser->isDingShen()) return;

    constexpr int withoutInterval = 4;
    const double now = Clock::running();
    const bool armed = canUse(iAttackSkill), hurries = armed && iAttackSkill->integer("type") == withoutInterval;
    if (now - iLastAttack < iAttackInterval && !hurries) return;
    CritterBase* target = iAttackTarget.critter();
    if (target && target->dying()) return cancelTargets();
    // Without a target only an armed skill for oneself may go on; this also keeps the dereference
    // at approach valid.
    if (!target && !(armed && iAttackSkill->integer("target") == FOR_SELF)) return;

    // Taking the armed skill out makes it fire once; approach arms it again if the target is too
    // far. One that is still cooling is not taken, and the skill set picks the trick for this
    // blow.
    Ref<Record> skill = armed ? std::exchange(iAttackSkill, nullptr) : iSkillSet.getTrick();
    if (skill->integer("target") == FOR_SELF)
        target = iUser;
    else if (approach(*target, skill))
        return;
    iLastAttack = now;
    iSendingAttack = waitForResult;
    iSentSkill = skill->str("id");
    sendAttack(iSentSkill, target);
}

// Walks towards a target that the skill does not reach, or takes a skill that does.
bool Player::approach(const CritterBase& target, const Ref<Record>& skill) {
    if (iUser->getDistanceToTarget(&target) <= skill->integer("range")) return false;
    arm(skill);
    ++iAttackFailTimes;
    // In front of a river it keeps its way while the leap cools down.
    const bool stands = !iUser->moving(), waits = stands && !iUser->toWalkPath().empty();
    // Where no leap leads on it gives up at once. Waiting before a block it gives up at the
    // fifteenth attempt; counted from zero with pauses of 12 ticks, that is 14 * 12 = 168 ticks
    // after the first.
    if ((stands && iNoWay) || (waits && iAttackFailTimes >= mostAttempts)) {
        iAttackFailTimes = 0;
        giveUp();
        return true;
    }
    if (!waits) iUser->moveTo(iUser->placeOf(target, true), false);
    if (iUser->moving()) {
        iAttackPaused = waitForWalk;
    } else {
        // No walk has begun, so another trick takes the place of the one just armed and is tried
        // after the shorter pause.
        iAttackSkill = iSkillSet.getTrick(World::inst().cfg_skyPathHeight);
        iAttackPaused = waitForOtherSkill;
    }
    return true;
}

void Player::sendAttack(const std::string& skill, CritterBase* target) {
    if (!iUser || !target) return;
    core::SocketClient& client = GameLine::inst().client();
    // The server is asked once for the details of whom it has only shown so far.
    if (target->data()->integer("lvl") == 0) {
        // Just a mark that the request has gone out, so that the next blow does not ask again.
        target->data()->set("lvl", 1);
        client.sendRequest(CsKeys::QCMD_VIEW_FIGHTER, target->iType, target->name());
    }
    client.sendAttack(BY_PLAYER, iUser->iTypedIndex, target->iType, target->iTypedIndex, target->name(), skill);
}

void Player::sendAttack(const std::string& skill, game::Cell target) {
    if (iUser) GameLine::inst().client().sendAttack(BY_PLAYER, iUser->iTypedIndex, target, skill);
}

// Leaves iMostRecentTarget alone, so findEnemy can still come back to the last opponent.
void Player::cancelTargets() {
    iNoWay = false;
    if (!iUser) return;
    iAttackTarget.setCritter(nullptr);
    iUser->forgetEnemy();
    iSendingAttack = 0;
    iUser->cancelWalking(true);
    World::inst().hideTerminalSign();
}

// Auto-play leaves this one alone for a while.
void Player::giveUp() {
    // The target must be marked before cancelTargets forgets it.
    if (CritterBase* target = iAttackTarget.critter(); target && isGuaJiRunning())
        target->data()->set("lastFailedTime", game::Timers::time());
    cancelTargets();
}

// Its results.

void Player::handleAttackResult(const Value& result) {
    const std::string skill = result["kid"].str(), message = result["msg"].str();
    if (!trickOf(skill)) return;
    const int code = result["code"].integer();
    const double now = Clock::running();
    iAttackPaused = iSendingAttack = 0;
    switch (code) {
        case ATTACK_DONE:
            SkillCD::inst().coolDown(skill, iSkillSet.getCdOf(skill));
            // Dated back by the allowance, so the next blow is due that much sooner than a full
            // interval from now.
            iLastAttack = now - ATTACK_ALLOWANCE;
            iAttackFailTimes = 0;
            return;
        case ATTACK_AGAIN:
            // Dated back by a whole interval, so the next tick may strike again.
            iLastAttack = now - iAttackInterval;
            return;
        case ATTACK_TOO_FAR:
        case ATTACK_BLOCKED:
            return retry(skill, message);
        case ATTACK_COOLING:
            iLastAttack = now - iAttackInterval;
            // The server's own remaining time replaces the local one, and its message is not
            // shown.
            if (result["cool"].truthy()) return SkillCD::inst().coolDown(skill, result["cool"].num());
            break;
        case ATTACK_SKILL_REFUSED:
        case ATTACK_SKILL_REFUSED2:
            iSkillSet.markFailed(skill);
            break;
        default:
            giveUp();
            if (code == 1 || code == 5 || code == 6) return;  // the target is gone
    }
    if (!message.empty()) GamePort::inst().sysMessage(message);
}

// Goes nearer and tries again, ever more slowly.
void Player::retry(const std::string& skill, const std::string& message) {
    constexpr int atOnce = 6;
    ++iAttackFailTimes;
    // Failures 1 to 5 may strike again without waiting, 6 to 14 wait a full interval from now, and
    // the fifteenth gives up.
    iLastAttack = Clock::running() - (iAttackFailTimes < atOnce ? iAttackInterval : 0);
    if (iUser && iAttackFailTimes < mostAttempts && iUser->movingTarget()) {
        // A skill armed since the failed blow was sent is kept rather than overwritten.
        if (!iAttackSkill) arm(trickOf(skill));
        iUser->moveToMovingTarget();
        if (iUser->moving()) iAttackPaused = waitForWalk;
        return;
    }
    iAttackFailTimes = 0;
    giveUp();
    if (!message.empty()) GamePort::inst().sysMessage(message);
}

}  // namespace mv
