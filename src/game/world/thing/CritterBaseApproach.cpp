/*
 * Brings a creature near enough to a target to act on it, and carries its goal across fast moves
 * and changes of layer. moveToObject() picks action and distances, and testReach() then either
 * calls onReachTarget() or walks on. While the target is a creature, its status events lead back
 * here: a move tests the reach again, and its end drops the target. Cells are first converted to
 * the grid of this creature's own env(), since a target may be on another layer.
 */
#include <utility>

#include "game/mappath/UtilsDir.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FastMoving.h"
#include "game/world/thing/WalkSupport.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

// How near is near enough, in cells.
constexpr int followDistance = 5, lookDistance = 7;

// Attacking goes before curing when both are possible; a thing that is no creature is just viewed.
ActionType usualAction(WorldBase& world, const CritterBase* target) {
    if (!target) return ActionType::VIEW;
    return world.canAttack(target) ? ActionType::KILL : world.canCure(target) ? ActionType::CURE : ActionType::VIEW;
}

}  // namespace

void CritterBase::moveToObject(Thing* thing, ActionType action) {
    if (isDingShen() || disposed()) return;
    iActionType = action == ActionType::AUTO ? usualAction(*world(), thing->critter()) : action;
    switch (iActionType) {
        case ActionType::KILL:
        case ActionType::CURE:
            iActionDistance = iSkillRange;
            break;
        case ActionType::FOLLOW:
            iActionDistance = followDistance;
            break;
        case ActionType::LOOK:
            iActionDistance = lookDistance;
            break;
        default:
            iActionDistance = world()->cfg_viewActionDist;
    }
    iActionDistanceV = heightTo(thing);
    if (isPlayer()) world()->hideTerminalSign();
    // Must be read before the target is set. For the same target again, testReach() only checks
    // the reach and starts no second walk.
    const bool already = iMovingTarget == thing;
    setMovingTarget(thing);
    testReach(!already);
}

int CritterBase::heightTo(const Thing* thing) const {
    return env()->sameLevelWith(thing->env()) ? 0 : world()->cfg_skyPathHeight;
}

void CritterBase::moveToMovingTarget() {
    if (iMovingTarget) moveTo(targetCell());
}

Cell CritterBase::targetCell() const {
    // The target can be a bare place without a thing, in which case no env is passed along.
    const Thing* thing = iMovingTarget.thing();
    return env()->cellFrom(thing ? thing->env() : nullptr, iMovingTarget.position());
}

Cell CritterBase::placeOf(const Thing& thing, bool onServer) const {
    return env()->cellFrom(thing.env(), onServer ? thing.serverPosition() : thing.pathPosition());
}

void CritterBase::testReach(bool walking) {
    const Cell here = pathPosition(), there = targetCell();
    if (here == there || env()->pathInfo()->isSkillReachable(here, there, iActionDistance, iActionDistanceV)) {
        setDirection(UtilsDir::getDirectionOfTwoCells(here, there));
        onReachTarget();
    } else if (walking) {
        moveTo(there);
    }
}

void CritterBase::setMovingTarget(const MovingTarget& target) {
    // Leaving early for an equal target keeps the three listeners from being added twice. Each one
    // added below has its counterpart in the removals above.
    if (target == iMovingTarget) return;
    if (CritterBase* old = iMovingTarget.critter()) {
        old->removeStatusListener(StatusType::PATH_POS_CHANGED, {this, &CritterBase::onTargetMoved});
        old->removeStatusListener(StatusType::DISPOSED, {this, &CritterBase::onTargetGone});
        old->removeStatusListener(StatusType::DYING, {this, &CritterBase::onTargetGone});
    }
    iMovingTarget = target;
    if (CritterBase* followed = iMovingTarget.critter()) {
        followed->addStatusListener(StatusType::PATH_POS_CHANGED, {this, &CritterBase::onTargetMoved});
        followed->addStatusListener(StatusType::DISPOSED, {this, &CritterBase::onTargetGone});
        followed->addStatusListener(StatusType::DYING, {this, &CritterBase::onTargetGone});
    }
}

void CritterBase::onTargetMoved() {
    // For LOOK the walk goes to where the target was; its later moves are not followed.
    if (iMovingTarget && iActionType != ActionType::LOOK) testReach(true);
}

void CritterBase::onTargetGone(CritterBase& target) {
    if (disposed()) return;
    // Dropping the target removes the listeners too, so the DISPOSED that comes after DYING does
    // not lead here again.
    setMovingTarget(nullptr);
    if (iActionType == ActionType::FOLLOW || iActionType == ActionType::LOOK)
        moveTo(placeOf(target, true));
    else
        cancelWalking(true);
}

void CritterBase::onReachTarget() {
    // A follower keeps its target and listeners, so the next move of the target has it tested
    // again.
    if (iActionType == ActionType::FOLLOW) return;
    Thing* thing = iMovingTarget.thing();
    setMovingTarget(nullptr);
    // From here on it may have to go nearer, for which the target must be a new one.
    if (thing && iActionType == ActionType::LOOK) moveToObject(thing);
}

bool CritterBase::onMovingStep(Cell cell) {
    iIdleTimer = 0;
    if (!iMovingTarget) return true;
    const Cell* goal = iWalkSupport->lastToWalkPoint();
    if (!goal) return false;
    // The reach is measured to the end of the planned path, not to the target itself. Once a step
    // is near enough, the rest of the plan is dropped.
    if (!env()->pathInfo()->isSkillReachable(cell, *goal, iActionDistance, iActionDistanceV)) return true;
    iWalkSupport->clearPlan();
    return false;
}

bool CritterBase::onMovingToBlock(Cell) {
    setMovingTarget(nullptr);
    return false;
}

bool CritterBase::idle() const { return !iMoving && !iMovingTarget && !iFastMoving; }

int CritterBase::getDistanceToTarget(const Thing* thing, bool serverPositions) const {
    const Cell here = serverPositions ? serverPosition() : pathPosition();
    // Both places come from the same source, server or path, so the distance does not mix a
    // reported position with a walked one.
    return PathInfo::getPathDistance(here, placeOf(*thing, serverPositions), heightTo(thing));
}

void CritterBase::setSkillRange(int cells) {
    iSkillRange = cells;
    // A new range counts at once for an attack under way, from the next step or reach test.
    if (iMovingTarget && iActionType == ActionType::KILL) iActionDistance = cells;
}

void CritterBase::startFastMoving(FastMoving* move) {
    // Ending an earlier fast move can resume its walk, so the goal is saved only after that. The
    // test at the end does not walk; it just acts if the target is in reach already.
    terminateFastMoving();
    saveWalkTarget();
    iWalkSupport->freeze();
    iFastMoving = move;
    if (iMovingTarget) testReach(false);
}

void CritterBase::terminateFastMoving(bool silent) {
    // The field is emptied before dispose(), so a nested call finds no move and returns.
    FastMoving* move = std::exchange(iFastMoving, nullptr);
    if (!move || silent) return;
    move->dispose();
    continueWalkTarget();
}

void CritterBase::saveWalkTarget() {
    const Cell* goal = iWalkSupport->lastToWalkPoint();
    if (!goal) return;
    iSavedWalkTarget = *goal;
    // The goal is a cell of this env's grid, so the env is kept with it for the conversion on
    // resuming.
    iSavedWalkTargetEnv = env();
    iWalkSupport->clearPlan();
    iMoving = false;
}

void CritterBase::continueWalkTarget() {
    if (!iSavedWalkTarget) return;
    // A goal is resumed once only. If there is a target, its present place counts instead of the
    // saved cell.
    const Cell saved = *std::exchange(iSavedWalkTarget, std::nullopt);
    if (iMovingTarget)
        testReach(true);
    else
        moveTo(env()->cellFrom(iSavedWalkTargetEnv, saved));
}

void CritterBase::shiftTo(Env* env, std::optional<Cell> cell) {
    if (Env* last = this->env(); env != last) {
        terminateFastMoving();
        // The sky has the same cells as the ground below.
        if (!last->isMain() || !env->isSky()) cancelWalking();
        // A floating scene numbers its cells by itself.
        if (!cell && last->isFloating()) cell = env->cellFrom(last, pathPosition());
        const bool wasInSky = last->inSky();
        setEnv(env);
        if (env->inSky() != wasInSky) onAirChanged(!wasInSky);
    }
    if (cell) setPathPosition(*cell);
}

void CritterBase::onAirChanged(bool inSky) {
    const ActionData* stand = iAnimation->getAction(AniDef::STAND);
    if (!inSky)
        setDistFromGround(0);
    else if (stand)
        setDistFromGround(whole(stand->getDir(1)->ridingPoint.y));
    refreshPosition();
}

}  // namespace game
