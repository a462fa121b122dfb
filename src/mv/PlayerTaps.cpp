/*
 * Turns taps into walks, leaps, talks and fights, and decides what happens when the walk ends.
 * clickObject and clickPoint first drop the old targets, then set the creature moving with an
 * action. The creature answers through the cm_ methods: cm_onReachTarget starts the fight or opens
 * the talk, cm_onMovingEnd takes an exit or informs the routing, and cm_onMovingToBlock tries to
 * leap over what is in the way.
 */
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/mappath/UtilsDir.h"
#include "mv/Attack.h"
#include "mv/AutoRouting.h"
#include "mv/Bot.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/ports/GuidePort.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NpcPort.h"
#include "mv/thing/Corpse.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "mv/thing/SceneItem.h"
#include "mv/thing/SceneOp.h"

namespace mv {

using core::GamePort;
using game::Cell;
using game::Thing;

void Player::clickObject(Thing* thing, ActionType action) {
    if (!iUser || !thing || thing == iUser || thing == pet() || thing == mount()) return;
    cancelTargets();
    if (auto* item = dynamic_cast<SceneItem*>(thing)) {
        iAutoRouting->onReachObject(*item);
        return item->pick();
    }
    auto* critter = dynamic_cast<Critter*>(thing);
    const bool talks = !critter || thing->iType == NPC, follows = action == ActionType::FOLLOW;
    // A creature that can be neither talked to, followed nor fought only shows its status, and a
    // running route goes on.
    if (!talks && !follows && action != ActionType::KILL && !canAttack(critter))
        return MainPort::inst().showCritterStatus(thing);

    iAutoRouting->cancel();
    // The walk goes to the cell of the exit; cm_onMovingEnd then finds the exit there and travels.
    if (thing->iType == EXIT) return iUser->moveTo(iUser->placeOf(*thing));
    if (!critter) return iUser->moveToObject(thing, ActionType::VIEW);
    if (!follows) iUser->setSkillRange(rangeOfNextAttack());
    iUser->moveToObject(thing, thing->iType == NPC || follows ? action : ActionType::AUTO);
}

void Player::clickPoint(Cell cell, bool jump, bool showMarker) {
    if (!iUser) return;
    // During auto-play a tap only asks whether to stop; the walk itself is dropped.
    if (isGuaJiRunning()) return abortGuaJi();
    iUser->leaveFightingMode();
    cancelTargets();
    iAutoRouting->cancel();
    if (!iData->flag("diao_yu_inst")) return walkOrLeap(cell, jump, showMarker);
    GamePort::inst().confirm(core::Texts::text("diao_yu_text1"), [this, cell, jump] {
        // The answer comes later, when the creature may be gone or have new targets, so both are
        // dealt with again.
        if (!iUser) return;
        cancelTargets();
        walkOrLeap(cell, jump, true);
    });
}

void Player::walkOrLeap(Cell cell, bool jump, bool showMarker) {
    if (jump) useSkill(JUMP);
    if (iJumpSkill) {
        // If the cell is on no other layer, the leap stays armed and the walk begins, so
        // attackTimer can leap along the new way.
        if (leapAcross(cell)) return;
    } else if (iAttackSkill && iAttackSkill->integer("target") == FOR_CELL) {
        return sendAttack(iAttackSkill->str("id"), cell);
    }
    iUser->moveTo(cell, showMarker);
}

// When a walk ends.

void Player::cm_onMovingEnd() {
    // During auto-play exits are ignored unless the bot is on its way back, or a walk that ends on
    // one would leave the scene.
    if (!iBot->active() || iBot->routingBack())
        if (Thing* exit = World::inst().findExitOn(iUser->globalX(), iUser->globalY())) return go(exit->name());
    iAutoRouting->onReachPoint(iUser->pathPosition());
}

bool Player::cm_onMovingToBlock(Cell) {
    if (!useSkill(JUMP)) return true;  // it waits until the leap has cooled down
    // Takes the nearest landing, just past the block. Failing that, iNoWay lets approach give up
    // as soon as the creature stands. The leap is disarmed either way, or attackTimer would try it
    // again.
    iNoWay = !tryJump(true);
    iJumpSkill = nullptr;
    return !iNoWay;
}

void Player::cm_onSendPathRequest(const std::vector<Cell>& cells) {
    // A new way makes the old dead end meaningless.
    iNoWay = false;
    using Mover = core::SocketClient::Mover;
    core::GameLine::inst().client().sendMove(mount() ? Mover::mount : Mover::player, cells);
}

void Player::cm_onReachTarget(Thing* target, ActionType action) {
    if (!target) return;
    if (target->data()->flag("has_guide")) {
        GuidePort::inst().hideOn(target);
        target->data()->remove("has_guide");
    }
    switch (action) {
        case ActionType::LOOK:
            return clickObject(target);
        case ActionType::KILL:
            iAttackTarget.setCritter(target->critter());
            iMostRecentTarget.setCritter(target->critter());
            iAttackPaused = 0;
            // Called directly so that the first blow need not wait for the next tick; the interval
            // and a pending answer still hold it back.
            return attackTimer();
        case ActionType::VIEW:
            return lookAt(*target);
        default:
            return;
    }
}

void Player::lookAt(Thing& thing) {
    iUser->leaveFightingMode();
    iAutoRouting->onReachObject(thing);
    iUser->setMovingTarget(nullptr);
    if (dynamic_cast<Corpse*>(&thing)) return NpcPort::inst().openCorpse(thing.name());
    if (auto* item = dynamic_cast<SceneItem*>(&thing)) return item->pick();
    if (auto* place = dynamic_cast<SceneOp*>(&thing)) return place->fire();
    if (thing.iType == NPC) {
        // From the NPC's cell to the player's, so that it turns to face him.
        thing.setDirection(game::UtilsDir::getDirectionOfTwoCells(iUser->placeOf(thing), iUser->pathPosition()));
        NpcPort::inst().openNpc(thing.name());
        // An NPC that can be fought shows its status as well as its talk.
        if (!thing.data()->flag("kill")) return;
    }
    MainPort::inst().showCritterStatus(&thing);
}

}  // namespace mv
