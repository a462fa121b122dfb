/*
 * Runs a companion on the events of its owner: onCreate() subscribes to them, and each DRAW of the
 * owner leads to one onDraw(), which draws the current frame and then steps on. attack() starts
 * the action and sets notifyFireFrame_; ACTION_FIRE reaches the elf's own listeners when the fire
 * frame comes or the owner leaves the view. iOwner has to be set before creation, and onDispose()
 * empties it.
 */
#include "game/world/thing/ElfSpriteBase.h"

#include <utility>

#include "game/mappath/UtilsDir.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {
// The first height is assumed until the stand action is ready; the second is added to the height
// measured then.
constexpr int heightWhileLoading = 50, airOverHead = 3;
}

ElfSpriteBase::ElfSpriteBase() = default;
ElfSpriteBase::~ElfSpriteBase() = default;

void ElfSpriteBase::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    iPlaySettings = make<PlaySettings>();
    // The animation is built on the same settings object, so an action or direction set there
    // changes what is drawn.
    iAnimation = make<JtBitmap>(iPlaySettings);
    add(iAnimation);
}

void ElfSpriteBase::onCreate() {
    dispatcher_.clear();
    iOwner->addStatusListener(StatusType::DIRECTION_CHANGED, {this, &ElfSpriteBase::onOwnerDirectionChanged});
    iOwner->addStatusListener(StatusType::OUTLINE_CHANGED, {this, &ElfSpriteBase::onOwnerOutlineChanged});
    iOwner->addStatusListener(StatusType::ENTER_VIEW, {this, &ElfSpriteBase::onOwnerEnterView});
    iOwner->addStatusListener(StatusType::LEAVE_VIEW, {this, &ElfSpriteBase::onOwnerLeaveView});
    iOwner->addStatusListener(StatusType::DRAW, {this, &ElfSpriteBase::onDraw});
    iOwner->addStatusListener(StatusType::DISPOSED, {this, &ElfSpriteBase::onOwnerDisposed});
    // Set back at every creation, so that no readiness or pending shot is carried over from an
    // earlier life.
    ready_ = notifyFireFrame_ = false;
    iPlaySettings->reset();
    bodyHeight_ = heightWhileLoading;
    adjustFloatingPos();
    setAnimationSource(iDefId);
    // Otherwise loading waits for onOwnerEnterView().
    if (iOwner->inView() && !iOwner->iconized()) iAnimation->load();
}

void ElfSpriteBase::onDispose() {
    removeFromParent();
    iAnimation->unload();
    CritterBase* owner = std::exchange(iOwner, nullptr);
    // Mirrors the list in onCreate(): a listener added there needs its removal here, or a living
    // owner would go on calling an elf that is gone.
    if (!owner->disposed()) {
        owner->removeStatusListener(StatusType::DIRECTION_CHANGED, {this, &ElfSpriteBase::onOwnerDirectionChanged});
        owner->removeStatusListener(StatusType::OUTLINE_CHANGED, {this, &ElfSpriteBase::onOwnerOutlineChanged});
        owner->removeStatusListener(StatusType::ENTER_VIEW, {this, &ElfSpriteBase::onOwnerEnterView});
        owner->removeStatusListener(StatusType::LEAVE_VIEW, {this, &ElfSpriteBase::onOwnerLeaveView});
        owner->removeStatusListener(StatusType::DRAW, {this, &ElfSpriteBase::onDraw});
        owner->removeStatusListener(StatusType::DISPOSED, {this, &ElfSpriteBase::onOwnerDisposed});
    }
    dispatcher_.dispatch(*this, StatusType::DISPOSED);
    dispatcher_.clear();
}

void ElfSpriteBase::setAnimationSource(const std::string& id) {
    iAnimation->setSource(iOwner->world()->getResourcePath(id), iOwner->isPlayer());
}

void ElfSpriteBase::adjustFloatingPos() {
    constexpr int beside = -55, belowTop = 10;
    // An owner 83 high puts the elf at (-55, -73), a little below the top of the head. This is
    // reckoned again whenever the owner's outline changes.
    setPosition(beside, belowTop - iOwner->bodyHeight());
}

int ElfSpriteBase::direction() const { return iPlaySettings->direction; }

void ElfSpriteBase::setDirection(int direction) {
    // No change means no redraw and no event, so the owner's direction can be passed on freely.
    if (direction == iPlaySettings->direction) return;
    iPlaySettings->direction = direction;
    iPlaySettings->setRedrawFlag();
    dispatcher_.dispatch(*this, StatusType::DIRECTION_CHANGED);
}

Point ElfSpriteBase::firePoint() const {
    const ActionData* shown = iAnimation->getAction(iPlaySettings->action);
    const DirData* drawn = shown ? shown->getDir(iPlaySettings->direction) : nullptr;
    if (drawn && drawn->firePoint != Point{}) return drawn->firePoint;
    // Without a drawn point, half the height serves: while loading, 50 gives (0, -25).
    return {0, -double(bodyHeight_ / 2)};
}

int ElfSpriteBase::envX() const { return whole(iOwner->x() + x()); }
// The elf's own y is relative to the lifted owner: owner at y 300, 40 above the ground, elf at -73
// gives 187.
int ElfSpriteBase::envY() const { return whole(iOwner->y() - iOwner->distFromGround() + y()); }
Thing* ElfSpriteBase::masterThing() { return iOwner; }

bool ElfSpriteBase::attack(ISkillPartner* target, const Value&, const Value&, CritterRef& enemy) {
    // Out of view the owner sends no fire frame to wait for, so the attack is refused and the
    // caller learns it from false.
    if (!iOwner->inView()) return false;
    Point goal{double(target->envX()), double(target->envY())};
    setDirection(UtilsDir::getDirectionOfTwoPoints({iOwner->x(), iOwner->y()}, goal));
    iPlaySettings->action = AniDef::ATTACK;
    iPlaySettings->rewind();
    notifyFireFrame_ = true;
    // The owner is named as the enemy, not the elf, so the victim turns on the creature.
    enemy.setCritter(iOwner);
    return true;
}

void ElfSpriteBase::onDraw() {
    const ActionData* stand = iAnimation->getAction(AniDef::STAND);
    if (!ready_ && stand && stand->ready) {
        ready_ = true;
        const FrameData* first = stand->getFrame(5, 0);
        bodyHeight_ = whole(first ? -first->rect.y : 0) + airOverHead;
        // setDirection() and onAnimationReady() may reach code that disposes of the elf. A changed
        // version() shows that this life is over, and going on would use an iOwner that
        // onDispose() has emptied.
        const int32_t life = version();
        setDirection(iOwner->direction());
        iPlaySettings->rewind();
        if (version() == life) onAnimationReady();
        if (version() != life) return;  // sent away by who heard of it
    }
    const ActionData* shown = iAnimation->getAction(iPlaySettings->action);
    // A fireFrame of 5 fires from curFrame 4 on. With no such action in the animation it fires at
    // once, so that a skill does not wait for a picture that may not come.
    if (notifyFireFrame_ && (!shown || iPlaySettings->curFrame >= shown->fireFrame - 1)) {
        notifyFireFrame_ = false;
        dispatcher_.dispatch(*this, StatusType::ACTION_FIRE);
    }
    dispatcher_.dispatch(*this, StatusType::DRAW);
    iAnimation->draw();
    iAnimation->nextFrame();
    // Any action that has played to its end gives way to standing, so an attack is shown once.
    if (iPlaySettings->reachEnding) iPlaySettings->play(AniDef::STAND);
}

void ElfSpriteBase::onOwnerDirectionChanged() { setDirection(iOwner->direction()); }
void ElfSpriteBase::onOwnerOutlineChanged() { adjustFloatingPos(); }
void ElfSpriteBase::onOwnerDisposed() { dispose(); }

void ElfSpriteBase::onOwnerEnterView() {
    if (!iOwner->iconized()) iAnimation->load();
    dispatcher_.dispatch(*this, StatusType::ENTER_VIEW);
}

void ElfSpriteBase::onOwnerLeaveView() {
    // No skill waits for somebody who is not seen.
    if (std::exchange(notifyFireFrame_, false)) dispatcher_.dispatch(*this, StatusType::ACTION_FIRE);
    dispatcher_.dispatch(*this, StatusType::LEAVE_VIEW);
}

void ElfSpriteBase::addEffect(const Ref<DisplayObject>& effect, EffectPlace place) {
    // Front goes above all children; the other places share index 0, behind the picture.
    addAt(effect, place == EffectPlace::front ? count() : 0);
}

void ElfSpriteBase::addStatusListener(StatusType code, const StatusListener& listener) {
    dispatcher_.addListener(code, listener);
}

void ElfSpriteBase::removeStatusListener(StatusType code, const DelegateId& listener) {
    dispatcher_.removeListener(code, listener);
}

}  // namespace game
