/*
 * Moves a creature from cell to cell and tells others where it is. Planning and steps are left to
 * iWalkSupport; a fast move overrides them while it lasts, and its final point then counts as the
 * creature's place. iSavedWalkTarget keeps the goal of an interrupted walk, which
 * setPathPosition() takes up again. Changes of cell, position and env go out through
 * iStatusDispatcher.
 */
#include <utility>

#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/IconizedSprite.h"
#include "game/world/addin/Shadow.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FastMoving.h"
#include "game/world/thing/WalkSupport.h"
#include "stage/base/Numbers.h"

namespace game {

void CritterBase::moveTo(Cell cell, bool showMarker) {
    if (isDingShen() || disposed()) return;
    iSavedWalkTarget.reset();  // this is where it wants to go now, also after a fast move
    // During a fast move the path is sought from where the move will end, not from the cell it is
    // passing.
    bool found = iWalkSupport->moveTo(iFastMoving ? iFastMoving->finalPoint() : pathPosition(), cell);
    if (found) {
        startFrameScript();
        iMoving = true;
    }
    if (!isPlayer()) return;
    // A failed search, or a walk after a moving target, also removes the marker of an earlier
    // goal.
    if (found && showMarker && !iMovingTarget)
        world()->showTerminalSign(cell);
    else
        world()->hideTerminalSign();
}

const std::vector<Cell>& CritterBase::toWalkPath() const { return iWalkSupport->toWalkPath(); }

void CritterBase::addWalkSteps(const std::vector<Cell>& cells) {
    if (cells.empty() || disposed()) return;
    startFrameScript();
    iWalkSupport->addWalkSteps(cells);
}

size_t CritterBase::stepsLeft() const { return iWalkSupport->walkingPath().size(); }
void CritterBase::clearWalkSteps(bool commit) { iWalkSupport->clearWalkSteps(commit); }
void CritterBase::clearPendingWalkPath() { iWalkSupport->clearPlan(); }

void CritterBase::cancelWalking(bool keepSteps) {
    iWalkSupport->cancelWalking(keepSteps);
    iMoving = false;
    setMovingTarget(nullptr);
    if (isPlayer()) world()->hideTerminalSign();
}

void CritterBase::setWalkSpeedRatio(double ratio) {
    iWalkSupport->setWalkSpeedRatio(ratio);
    // The ratio applies to the walking animation; other actions keep their own pace.
    if (iPlaySettings->action == AniDef::WALK) iPlaySettings->speedRatio = ratio;
}

void CritterBase::fixErrorPosition(Cell cell, bool force) {
    if (!force && cell == serverPosition()) return;
    std::optional<Cell> goal;
    // Read before cancelWalking() gives up the plan, so that the walk can be planned again from
    // the corrected cell. A forced fix drops the goal.
    if (const Cell* last = iWalkSupport->lastToWalkPoint()) goal = *last;
    cancelWalking();
    iSavedWalkTarget.reset();
    setPathPosition(cell);
    if (!force && goal) moveTo(*goal);
}

void CritterBase::setEnv(Env* env) {
    if (env == this->env()) return;
    Thing::setEnv(env);
    if (!disposed()) iStatusDispatcher.dispatch(*this, StatusType::ENV_CHANGED);
}

void CritterBase::setPathPosition(Cell cell, bool place) {
    if (place) iWalkSupport->endStep();
    // A walk that a fast move has interrupted goes on from the new place, not from where the move would end.
    std::optional<Cell> goal;
    if (iFastMoving) {
        // Taken out before the move ends, so terminateFastMoving() finds no saved goal. It is put
        // back once the new position is set and announced.
        goal = std::exchange(iSavedWalkTarget, std::nullopt);
        terminateFastMoving();
    }
    Thing::setPathPosition(cell, place);
    if (isPlayer()) {
        if (place) world()->walkOnByKeys();
        world()->onPlayerPositionChanged();
    }
    iStatusDispatcher.dispatch(*this, StatusType::PATH_POS_CHANGED);
    if (!goal) return;
    iSavedWalkTarget = goal;
    continueWalkTarget();
}

void CritterBase::setXY(double x, double y) {
    Thing::setXY(x, y);
    if (env()->isFloating())
        iShadow->setPosition(x, y);
    else
        iShadow->setPosition(globalX(), globalY());
    if (iconized()) iIconizedSprite->setPosition(x, y);
    iStatusDispatcher.dispatch(*this, StatusType::REAL_POS_CHANGED);
}

// The most advanced place wins: the end of a fast move, then the last cell of the steps being
// walked, then the present cell.
Cell CritterBase::serverPosition() const {
    if (iFastMoving) return iFastMoving->finalPoint();
    const Cell* last = iWalkSupport->lastWalkingPoint();
    return last ? *last : pathPosition();
}

// The sprite's y is negative in the air: a creature at y 300 and 40 above the ground gives 260.
int CritterBase::envY() const { return whole(y() + iSprite->y()); }

}  // namespace game
