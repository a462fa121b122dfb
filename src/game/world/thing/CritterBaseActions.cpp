/*
 * Runs a creature tick by tick and decides which action its layers play. frameScript() first
 * handles dying and the counters, then looks whether the animation has loaded, reports a fired
 * action, walks and at last draws. Walking and actions meet in iPlaySettings: walk() switches
 * between walk and stand action, and iWalkingLock holds the walker while a single action plays.
 * When the playback reaches its end, endAction() lifts that lock and picks what follows.
 */
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/WalkSupport.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

// Counts down to 0; true on the tick that gets there.
bool runsOut(int& ticks) { return ticks > 0 && --ticks == 0; }

}  // namespace

void CritterBase::frameScript() {
    // The count is lowered only when no fast move is under way, so a dying creature finishes its
    // flight first.
    if (!iFastMoving && dying() && --iDying <= 1) return dispose();
    // These counters stand still out of view, while those for the health bar and idling go on.
    if (inView()) {
        updateLabel();
        if (iBodyHeightChanged) onBodyHeightChanged();
        if (runsOut(iFighting) && iStandActionCode == AniDef::PREPARE) setStandActionCode(AniDef::STAND);
        if (runsOut(iSpeakInterval)) speakSomething();
        if (runsOut(iAttackingMeCounter)) forgetEnemy();
    }
    if (runsOut(iHpBarVisibleCounter)) showHpBar(false);
    ++iIdleTimer;
    if (!iReady) becomeReadyWhenLoaded();
    notifyFire();
    if (disposed()) return;  // by the skill that it fired
    walk();
    if (inView() && !disposed()) draw();
}

void CritterBase::becomeReadyWhenLoaded() {
    const ActionData* stand = iAnimation->getAction(AniDef::STAND);
    // The stand action now in use may be another than STAND, so both must be there before outline
    // and height are taken over.
    if (!stand || !stand->ready || !iAnimation->getAction(iStandActionCode)) {
        if (inView()) showLoadingSign(true);
        return;
    }
    iReady = true;
    iPlaySettings->rewind();
    adjustOutline();
    if (env()->isSky()) setDistFromGround(whole(stand->getDir(1)->ridingPoint.y));
    showLoadingSign(false);
    if (!iExternalShadow) useOwnShadow();
    onAnimationReady();
}

void CritterBase::notifyFire() {
    if (!iNotifyFireFrame) return;
    const ActionData* shown = iAnimation->getAction(iPlaySettings->action);
    // With a fireFrame of 5 in an action of 8 frames it fires at curFrame 4. A fireFrame of 12 is
    // capped to 8 and fires at 7, so the report is not missed. Out of view, or with no such
    // action, it fires at once.
    if (inView() && shown && iPlaySettings->curFrame < std::min(shown->fireFrame, shown->frameCount) - 1) return;
    // Cleared before the dispatch, so that a listener can ask for the next action with a report
    // and not have that request wiped.
    iNotifyFireFrame = false;
    iStatusDispatcher.dispatch(*this, StatusType::ACTION_FIRE);
}

void CritterBase::walk() {
    if (iFastMoving || iWalkingLock || isDingShen()) {
        // With iWalking false, the first step after the hold counts as a new start and shows the
        // walk action again. iMoving is kept, so the move is not taken as ended.
        iWalking = false;
        return iWalkSupport->freeze();
    }
    bool walked = iWalking;
    iWalking = iWalkSupport->run();
    if (iWalking && !walked) {
        bool strides = iWalkActionCode == AniDef::WALK && iAnimation->hasWalkAction();
        iPlaySettings->speedRatio = strides ? iWalkSupport->walkSpeedRatio() : 1;
        iLoopingActionCode = -1;
        showAction(iWalkActionCode);
    } else if (!iWalking && walked && iLoopingActionCode < 0) {
        iPlaySettings->speedRatio = 1;
        showAction(iStandActionCode);
    }
    if (iMoving && !iWalking) endMove();
}

void CritterBase::endMove() {
    // Cleared first, because onReachTarget() may begin a new move, whose flag would otherwise be
    // lost.
    iMoving = false;
    if (isPlayer()) world()->hideTerminalSign();
    if (iMovingTarget)
        onReachTarget();
    else
        onMovingEnd();
}

void CritterBase::draw() {
    iStatusDispatcher.dispatch(*this, StatusType::DRAW);
    if (!iconized()) {
        iAnimation->draw();
        if (iClothingAnimation->defined()) iClothingAnimation->draw();
        if (iWeaponAnimation->defined()) iWeaponAnimation->draw();
    }
    // Only the body steps on, as the playback is shared by the layers. It does so even when
    // iconized, so actions still end and the walking lock is lifted.
    iAnimation->nextFrame();
    if (iPlaySettings->reachEnding) endAction();
}

void CritterBase::endAction() {
    iPlaySettings->play(iLoopingActionCode < 0 ? defaultAction() : iLoopingActionCode);
    iWalkingLock = false;
}

void CritterBase::showAction(int action) {
    iPlaySettings->action = action;
    iPlaySettings->rewind();
}

void CritterBase::playActionLoop(int action) {
    iLoopingActionCode = action;
    if (action < 0) {
        // With the loop code at -1 already, endAction() goes over to the default action once the
        // attack is through.
        if (iNotifyFireFrame) return;  // the attack plays on
        action = defaultAction();
    }
    iPlaySettings->play(action);
}

void CritterBase::playActionOnce(int action, bool notifyFireFrame) {
    if (disposed()) return;
    if (notifyFireFrame) {
        iNotifyFireFrame = true;  // one that waits already goes on waiting
        startFrameScript();
    }
    // Out of view nothing plays, and who waits for the action is told on the next tick.
    if (!inView()) return;
    showAction(action);
    iWalkingLock = true;
    iWalkSupport->freeze();
}

void CritterBase::setStandActionCode(int action) {
    // The picture changes only if the old stand action is showing, so the comparison must come
    // before the assignment.
    if (iPlaySettings->action == iStandActionCode) showAction(action);
    iStandActionCode = action;
}

}  // namespace game
