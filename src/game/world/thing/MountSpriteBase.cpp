/*
 * Shows an animated picture behind its rider and keeps the two in step. onCreate() subscribes to
 * the rider's status events, and his DRAW then drives the rest: until the standing action has
 * loaded, each draw only checks for it; then the rider is seated once, and from there on each draw
 * picks the mount's action and the rider's height before drawing. What was changed on the rider is
 * put back in onDispose(). Seating can reach listeners that end this life, so version() is
 * compared afterwards.
 */
#include "game/world/thing/MountSpriteBase.h"

#include <utility>

#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/Shadow.h"
#include "game/world/thing/CritterBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

constexpr int heightWhileLoading = 50, airOverHead = 3;
constexpr int flyHeightWhileLoading = 40;
// Frames for riding are drawn for a mount of that height, whose back they float over by themselves.
constexpr int flyHeightOfRidingFrames = -30, backOfRidingFrames = 70;

}  // namespace

MountSpriteBase::MountSpriteBase() = default;
MountSpriteBase::~MountSpriteBase() = default;

void MountSpriteBase::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    iPlaySettings = make<PlaySettings>();
    iAnimation = make<JtBitmap>(iPlaySettings);
    // Walking may have more frames than standing: never a tick without a picture.
    iAnimation->setAllowEmpty(false);
    add(iAnimation);
}

// Sets anew what an earlier life may have left. iOwner must already be set and have an Env, as
// both are read here.
void MountSpriteBase::onCreate() {
    ready_ = false;
    dispatcher_.clear();
    inSky_ = iOwner->env()->isSky();
    shaking_ = inSky_ || hasWing_;
    bodyHeight_ = heightWhileLoading;
    flyHeight_ = flyHeightWhileLoading;
    setPosition(0, 0);
    standActionCode_ = AniDef::STAND;
    iPlaySettings->reset();

    iOwner->addEffect(this, EffectPlace::back);
    // Each listener added here has its match in onDispose(). One that is added but not removed
    // there would let a living rider go on calling a mount that has ended.
    iOwner->addStatusListener(StatusType::DIRECTION_CHANGED, {this, &MountSpriteBase::onOwnerDirectionChanged});
    iOwner->addStatusListener(StatusType::ENTER_VIEW, {this, &MountSpriteBase::onOwnerEnterView});
    iOwner->addStatusListener(StatusType::LEAVE_VIEW, {this, &MountSpriteBase::onOwnerLeaveView});
    iOwner->addStatusListener(StatusType::ENV_CHANGED, {this, &MountSpriteBase::onOwnerEnvChanged});
    iOwner->addStatusListener(StatusType::DRAW, {this, &MountSpriteBase::onDraw});
    iOwner->addStatusListener(StatusType::DISPOSED, {this, &MountSpriteBase::onOwnerDisposed});
    setAnimationSource(iDefId);
    // A rider out of view or iconized needs no pictures yet; onOwnerEnterView() loads them later.
    if (iOwner->inView() && !iOwner->iconized()) iAnimation->load();
    setDirection(iOwner->direction());
}

void MountSpriteBase::onDispose() {
    removeFromParent();
    iAnimation->unload();
    // When the rider's own end leads here, he is already marked as disposed, so his listeners and
    // his look are left alone. Only a rider who lives on gets them put back.
    if (!iOwner->disposed()) {
        iOwner->removeStatusListener(StatusType::DIRECTION_CHANGED, {this, &MountSpriteBase::onOwnerDirectionChanged});
        iOwner->removeStatusListener(StatusType::ENTER_VIEW, {this, &MountSpriteBase::onOwnerEnterView});
        iOwner->removeStatusListener(StatusType::LEAVE_VIEW, {this, &MountSpriteBase::onOwnerLeaveView});
        iOwner->removeStatusListener(StatusType::ENV_CHANGED, {this, &MountSpriteBase::onOwnerEnvChanged});
        iOwner->removeStatusListener(StatusType::DRAW, {this, &MountSpriteBase::onDraw});
        iOwner->removeStatusListener(StatusType::DISPOSED, {this, &MountSpriteBase::onOwnerDisposed});
        if (!iOwner->world()->cleaningUp()) restoreRider();
    }
    // Cleared before the dispatch, so masterThing() gives null to those who hear DISPOSED.
    iOwner = nullptr;
    dispatcher_.dispatch(*this, StatusType::DISPOSED);
    dispatcher_.clear();
}

// Undoes both ways of seating, whichever was used: the layer offsets of seatOnRidingPoints() and
// the height of seatOn(), besides the action codes and the shadow.
void MountSpriteBase::restoreRider() {
    iOwner->setExternalShadow(nullptr);
    for (const auto& layer : {iOwner->iAnimation, iOwner->iClothingAnimation, iOwner->iWeaponAnimation})
        layer->clearOffsets();
    iOwner->setStandActionCode(AniDef::STAND);
    iOwner->setWalkActionCode(AniDef::WALK);
    iOwner->setDistFromGround(0);
    iOwner->iPlaySettings->setRedrawFlag();
    iOwner->adjustOutline();
}

void MountSpriteBase::setAnimationSource(const std::string& id) {
    iAnimation->setSource(iOwner->world()->getResourcePath(id), iOwner->isPlayer());
}

int MountSpriteBase::direction() const { return iPlaySettings->direction; }

void MountSpriteBase::setDirection(int direction) {
    if (direction == iPlaySettings->direction) return;
    iPlaySettings->direction = direction;
    iPlaySettings->setRedrawFlag();
    dispatcher_.dispatch(*this, StatusType::DIRECTION_CHANGED);
}

void MountSpriteBase::playActionLoop(int action) {
    // Kept as well as played, because carryRider() returns to this action whenever the rider is
    // not walking.
    standActionCode_ = action < 0 ? AniDef::STAND : action;
    iPlaySettings->play(standActionCode_);
}

void MountSpriteBase::setAction(int action) {
    // carryRider() asks for an action at each draw, so only a change may start one.
    if (action == iPlaySettings->action) return;
    iPlaySettings->play(action);
    iPlaySettings->setRedrawFlag();
}

void MountSpriteBase::adjustRidingPosition() {
    const ActionData* stand = iAnimation->getAction(AniDef::STAND);
    // Not loaded yet: becomeReadyWhenLoaded() calls again once it is, and then uses the inSky_ of
    // that moment.
    if (!stand) return;
    if (ridingAction_ == AniDef::RIDE_STAND)
        seatOnRidingPoints(*stand);
    else
        seatOn(*stand);
    iOwner->iPlaySettings->setRedrawFlag();
    iOwner->adjustOutline();
}

// The rider has frames of his own for riding, which are moved onto the mount's back.
void MountSpriteBase::seatOnRidingPoints(const ActionData& stand) {
    iOwner->setStandActionCode(AniDef::RIDE_STAND);
    iOwner->setWalkActionCode(inSky_ ? AniDef::RIDE_STAND : AniDef::RIDE_WALK);
    flyHeight_ = flyHeightOfRidingFrames;
    for (int direction = 1; direction <= 8; ++direction) {
        Point seat = stand.getDir(direction)->ridingPoint;
        // A point of (0, 0) counts as not given, and the offset for that direction stays as it
        // was. A point of (3, -75) moves the layers by (3, -5).
        if (seat == Point{}) continue;
        for (const auto& layer : {iOwner->iAnimation, iOwner->iClothingAnimation, iOwner->iWeaponAnimation})
            layer->setOffset(direction, seat.x, seat.y + backOfRidingFrames);
    }
}

// The rider sits or stands as he would on the ground, so the mount is moved under him.
void MountSpriteBase::seatOn(const ActionData& stand) {
    iOwner->setStandActionCode(ridingAction_);
    iOwner->setWalkActionCode(ridingAction_);
    Point seat = stand.getDir(direction())->ridingPoint;
    // The mount moves by the opposite of the riding point for its present direction. A point of
    // (4, -60) puts it at (-4, 60), which makes flyHeight_ 60 on the ground; in the sky it is 0.
    setPosition(-seat.x, -seat.y);
    flyHeight_ = inSky_ ? 0 : whole(y());
    iOwner->setDistFromGround(flyHeight_);
}

void MountSpriteBase::onDraw() {
    const int32_t life = version();
    if (!ready_) becomeReadyWhenLoaded();
    // Seating may have disposed this mount, and then iOwner is null and there is nobody left to
    // carry or to draw for.
    if (version() != life) return;
    if (ready_) carryRider();
    dispatcher_.dispatch(*this, StatusType::DRAW);
    iAnimation->draw();
    iAnimation->nextFrame();
}

void MountSpriteBase::becomeReadyWhenLoaded() {
    const ActionData* stand = iAnimation->getAction(AniDef::STAND);
    if (!stand || !stand->ready) return;
    ready_ = true;
    const FrameData* first = stand->getFrame(5, 0);
    // The height is how far the frame reaches above the origin, plus some air. A top of -82 gives
    // 82 + 3 = 85, and without a frame only the 3 remain.
    bodyHeight_ = whole(first ? -first->rect.y : 0) + airOverHead;
    iPlaySettings->rewind();
    // Who hears that the rider's outline has changed may take him off.
    const int32_t life = version();
    adjustRidingPosition();
    if (version() != life) return;
    // Only a mount that brings a shadow action of its own replaces the rider's shadow.
    if (iAnimation->getAction(Shadow::STAND_ACTION)) iOwner->setExternalShadow(iAnimation.get());
    onAnimationReady();
}

void MountSpriteBase::carryRider() {
    if (shaking_ && !iOwner->fastMoving() && parent()) {
        size_t frame = iPlaySettings->curFrame;
        // Entries are negative, so subtracting them lifts: a flyHeight_ of -30 and an entry of -4
        // give -26. Frames beyond the end of the sequence stay at flyHeight_.
        iOwner->setDistFromGround(flyHeight_ - (frame < iShakingSequence.size() ? iShakingSequence[frame] : 0));
    }
    // In the sky the mount keeps its standing action even while the rider moves.
    if (inSky_ || !iOwner->walking()) return setAction(standActionCode_);
    setAction(AniDef::WALK);
    PlaySettings& rider = *iOwner->iPlaySettings;
    if (rider.action != AniDef::RIDE_WALK) return;
    // The mount's walk sets the pace, and the rider's frame and delay are copied from it so that
    // both move as one. A rider who plays another action keeps his own frames.
    rider.curFrame = iPlaySettings->curFrame;
    rider.curFrameDelay = iPlaySettings->curFrameDelay;
}

void MountSpriteBase::onOwnerDirectionChanged() { setDirection(iOwner->direction()); }
void MountSpriteBase::onOwnerLeaveView() { dispatcher_.dispatch(*this, StatusType::LEAVE_VIEW); }
void MountSpriteBase::onOwnerDisposed() { dispose(); }

void MountSpriteBase::onOwnerEnterView() {
    if (!iOwner->iconized()) iAnimation->load();
    dispatcher_.dispatch(*this, StatusType::ENTER_VIEW);
}

void MountSpriteBase::onOwnerEnvChanged() {
    // Going from one ground to another changes nothing about the seat; only a change between
    // ground and sky does.
    if (iOwner->env()->isSky() == inSky_) return;
    inSky_ = !inSky_;
    shaking_ = inSky_ || hasWing_;
    adjustRidingPosition();
}

Thing* MountSpriteBase::masterThing() { return iOwner; }

void MountSpriteBase::addEffect(const Ref<DisplayObject>& effect, EffectPlace place) {
    // Index 0 lies beneath the mount's own picture, count() above all that it has.
    addAt(effect, place == EffectPlace::front ? count() : 0);
}

void MountSpriteBase::addStatusListener(StatusType code, const StatusListener& listener) {
    dispatcher_.addListener(code, listener);
}

void MountSpriteBase::removeStatusListener(StatusType code, const DelegateId& listener) {
    dispatcher_.removeListener(code, listener);
}

}  // namespace game
