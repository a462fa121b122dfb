/*
 * Builds a creature's figure, puts it back to its starting state and takes it apart again.
 * onMade() makes the display objects and the walker, while onCreate() resets the fields, so that
 * nothing of an earlier life is left, and ends by naming the animation to load. Once
 * startFrameScript() has added the timer, frameScript() counts iDying down and calls dispose().
 * onDispose() then lets go of walker, listeners, timer and animations, in an order that matters
 * because creatures listen to each other.
 */
#include "game/world/thing/CritterBase.h"

#include "game/Timers.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/HpBar.h"
#include "game/world/addin/IconizedSprite.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/WalkSupport.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"

namespace game {

namespace {

// The figure of a creature whose animation is not there yet.
const Rect outlineWhileLoading{-17, -85, 34, 80};
constexpr int heightWhileLoading = 86, labelHeightWhileLoading = 100;

// How long one lives on whose last hit is still to land, and once it has landed.
constexpr int dyingDelayed = 48, dyingHit = 4, dyingNow = 2;

}  // namespace

CritterBase::CritterBase() = default;
CritterBase::~CritterBase() = default;

void CritterBase::onMade() {
    iWalkSupport = make<WalkSupport>(this);
    iWalkSupport->stepCallback = {this, &CritterBase::onMovingStep};
    iWalkSupport->errorCallback = {this, &CritterBase::onMovingToBlock};
    iWalkSupport->sendPathCallback = {this, &CritterBase::onSendPathRequest};

    setTakesPointer(false);
    iSprite = make<Container>();
    iSprite->setTakesPointer(false);
    add(iSprite);
    iBodySprite = make<Container>();
    listenForHover(*iBodySprite);
    iSprite->add(iBodySprite);

    iPlaySettings = make<PlaySettings>();
    iAnimation = make<JtBitmap>(iPlaySettings);
    iAnimation->setAllowEmpty(false);
    iBodySprite->add(iAnimation);
    iClothingAnimation = make<JtBitmap>(iPlaySettings);
    iWeaponAnimation = make<JtBitmap>(iPlaySettings);

    // The create functions are virtual and reach the overrides of a derived class only because
    // this runs after construction. Called from the constructor, they would end in the plain
    // versions below.
    iShadow = createShadow();
    iShadow->iOwner = this;
    iHeadSigns = createSignContainer();
    iSprite->add(iHeadSigns);
    iLabel = createLabel();
    iLabel->iOwner = this;
    iSprite->add(iLabel);
    iHpBar = createHpBar();
    iHpBar->iOwner = this;
    iIconizedSprite = createIconizedSprite();
    iIconizedSprite->iOwner = this;
}

Ref<Shadow> CritterBase::createShadow() { return make<Shadow>(); }
Ref<Label> CritterBase::createLabel() { return make<Label>(); }
Ref<HpBar> CritterBase::createHpBar() { return make<HpBar>(); }
Ref<SignContainer> CritterBase::createSignContainer() { return make<SignContainer>(); }
Ref<IconizedSprite> CritterBase::createIconizedSprite() { return make<IconizedSprite>(); }

void CritterBase::onCreate() {
    iReady = iHurted = iWarrior = false;
    iDying = iIdleTimer = 0;
    iStatusDispatcher.clear();
    iDingShen.clear();
    // Both settings become ticks here, as the counters go down by one a tick: at 24 ticks a
    // second, a setting of 5 gives 120.
    iHpBarVisibleDuration = world()->cfg_hpBarVisibleDuration * Frames::rate;
    iFightingDuration = world()->cfg_fightingDuration * Frames::rate;
    iWalking = iWalkingLock = iBodyHeightChanged = iNotifyFireFrame = iTimerAdded = iExternalShadow = false;
    iHpBarVisibleCounter = iAttackingMeCounter = iFighting = iSpeakInterval = 0;
    iMoving = iEnemyGroupAttacking = false;
    iSavedWalkTarget.reset();
    iSavedWalkTargetEnv = nullptr;
    iSkillRange = 4;
    iKiller.clear();
    iWalkSupport->create();

    setOutline(outlineWhileLoading);
    iBodyHeight = heightWhileLoading;
    iBodyHeightByDir.fill(labelHeightWhileLoading);
    // The qualified call goes to the version of Thing and passes by the override of this class.
    // The playback gets the direction separately below, after its reset().
    Thing::setDirection(Chance::between(4, 6));
    iStandActionCode = AniDef::STAND;
    iWalkActionCode = AniDef::WALK;
    iAttackActionCode = AniDef::ATTACK;
    iLoopingActionCode = -1;

    setAlpha(1);
    setVisible(true);
    iShadow->create();
    iLabel->create();
    iIconizedSprite->create();
    iBodySprite->setScaleX(1);
    iBodySprite->setScaleY(1);
    iSprite->setFilters({});
    iSprite->setAlpha(1);
    iSprite->setVisible(true);
    iSprite->setPosition(0, 0);
    iHeadSigns->setY(-iBodyHeight);
    if (iHpBarVisibleDuration == 0) showHpBar(true);

    iPlaySettings->reset();
    iPlaySettings->action = iStandActionCode;
    iPlaySettings->direction = direction();
    for (const auto& layer : {iAnimation, iClothingAnimation, iWeaponAnimation}) layer->clearOffsets();
    // This comes last, so an override finds all fields reset. The outline and heights set above
    // hold until becomeReadyWhenLoaded() finds the stand action loaded.
    setAnimationSource(iDefId);
}

void CritterBase::onDispose() {
    iSavedWalkTarget.reset();  // nothing to go on with
    // Ending a fast move calls continueWalkTarget(), which would set the creature walking again if
    // the saved goal were still there.
    terminateFastMoving();
    // The walker has to be asked for its last cell before it is disposed.
    if (const Cell* last = iWalkSupport->lastWalkingPoint()) leaveCellAt(*last);
    iWalkSupport->dispose();
    // Listeners are told before the list is cleared and before leaveWorld(), because
    // onTargetGone() of a follower still asks this creature for its env() and server position.
    iStatusDispatcher.dispatch(*this, StatusType::DISPOSED);
    iStatusDispatcher.clear();
    Timers::inst().remove({this, &CritterBase::frameScript});
    iTimerAdded = false;

    iHeadSigns->clear();
    iShadow->dispose();
    iLabel->dispose();
    iIconizedSprite->dispose();
    disableAvatar();
    showHpBar(false);
    showLoadingSign(false);

    // This takes the creature's listeners off its target. While the world is cleaning up they are
    // left alone, and the plain assignment further down just empties the field.
    if (!world()->cleaningUp()) setMovingTarget(nullptr);
    leaveWorld();
    for (const auto& layer : {iAnimation, iClothingAnimation, iWeaponAnimation}) layer->unload();
    iEnemy.setCritter(nullptr);
    const MovingTarget none;
    iMovingTarget = none;
}

void CritterBase::die(bool delayed) {
    // Nothing would count down.
    if (!iTimerAdded) return dispose();
    // A second call sends no second DYING. If it is not delayed, it sets the count to 4 whatever
    // was left, which cuts a long wait for the last hit short.
    if (dying()) {
        if (!delayed) iDying = dyingHit;
        return;
    }
    // frameScript() disposes as soon as the lowered count is 1 or less. So 2 ends on the next
    // tick, 4 on the third and 48 on the 47th, not counting ticks spent in a fast move.
    iDying = delayed ? dyingDelayed : dyingNow;
    clearWalkSteps();
    // Sent after iDying is set, so that listeners already find dying() true.
    iStatusDispatcher.dispatch(*this, StatusType::DYING);
}

void CritterBase::startFrameScript() {
    if (iTimerAdded) return;
    iTimerAdded = true;
    Timers::inst().add(1, 0, {this, &CritterBase::frameScript});
}

bool CritterBase::isPlayer() const { return world()->isPlayer(this); }

// Code 1 is the one kept here, with any value but 0 meaning hurt; other codes are ignored.
void CritterBase::setAttrValue(int code, int value) {
    constexpr int hurted = 1;
    if (code == hurted) iHurted = value != 0;
}

void CritterBase::setAnimationSource(const std::string& id) {
    iAnimation->setSource(world()->getResourcePath(id), isPlayer());
}

// A listener lasts for one life at most: onDispose() and onCreate() both clear the list, so it
// must be added again after that.
void CritterBase::addStatusListener(StatusType code, const StatusListener& listener) {
    iStatusDispatcher.addListener(code, listener);
}

void CritterBase::removeStatusListener(StatusType code, const DelegateId& listener) {
    iStatusDispatcher.removeListener(code, listener);
}

}  // namespace game
