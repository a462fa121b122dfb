/*
 * Keeps the picture of a creature in step with its state: body, clothing and weapon layers, label,
 * health bar, head signs and shadow. What changes the height of the stack over the head sets
 * iBodyHeightChanged; onBodyHeightChanged() clears it and lays the stack out again from the
 * heights that adjustOutline() has measured for each direction. The setters for clothing and
 * weapon load a picture only for a creature that is in view and not iconized, otherwise
 * onEnterView() does it later. An iconized creature is represented in the env by its icon alone,
 * without body or shadow.
 */
#include <utility>

#include "game/Timers.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/HpBar.h"
#include "game/world/addin/IconizedSprite.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/thing/CritterBase.h"
#include "stage/base/Numbers.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Clock.h"

namespace game {

void CritterBase::setDirection(int direction) {
    if (direction == this->direction()) return;
    Thing::setDirection(direction);
    iPlaySettings->direction = direction;
    iPlaySettings->setRedrawFlag();
    // Heights are kept per direction, so a mere turn can move the bar, the label and the signs.
    iBodyHeightChanged = true;
    iStatusDispatcher.dispatch(*this, StatusType::DIRECTION_CHANGED);
}

// A height above the ground is a negative y of the sprite: setDistFromGround(40) puts it at -40,
// and this gives 40 back.
int CritterBase::distFromGround() const { return whole(-iSprite->y()); }
void CritterBase::setDistFromGround(int height) { iSprite->setY(-height); }

void CritterBase::enableAvatar() {
    int above = iSprite->indexOf(iBodySprite.get()) + 1;
    // Both layers go in at the same index, so the clothing, added second, pushes the weapon up:
    // with the body at 2, clothing ends at 3 and weapon at 4.
    iSprite->addAt(iWeaponAnimation, above);
    if (cfg_hasClothingLayer) iSprite->addAt(iClothingAnimation, above);
}

void CritterBase::disableAvatar() {
    iClothingAnimation->removeFromParent();
    iWeaponAnimation->removeFromParent();
}

void CritterBase::setClothing(const std::string& path) {
    // Without a clothing layer the clothes are a picture of the whole body and replace the source
    // of iAnimation. An empty path then brings back the body of iDefId, since unloading would
    // leave no body at all.
    if (cfg_hasClothingLayer) return wear(*iClothingAnimation, path);
    if (!path.empty()) return wear(*iAnimation, path);
    setAnimationSource(iDefId);
    if (inView() && !iconized()) iAnimation->load();
}

void CritterBase::setWeapon(const std::string& path) { wear(*iWeaponAnimation, path); }

void CritterBase::wear(JtBitmap& layer, const std::string& path) {
    if (path.empty()) return layer.unload();
    layer.setSource(path, isPlayer());
    if (inView() && !iconized()) layer.load();
}

void CritterBase::setLabelColor(const std::string& name, const std::string& title) {
    iLabel->setColor(name);
    iLabel->setTitleColor(title.empty() ? name : title);
}

void CritterBase::showHpBar(bool show) {
    bool shown = iHpBar->parent();
    // The label sits 12 higher when the bar is there, so showing or hiding it calls for a new
    // layout.
    if (show != shown) iBodyHeightChanged = true;
    if (show) {
        if (!shown) iSprite->addAt(iHpBar, iSprite->indexOf(iHeadSigns.get()));
        return updateHpBar();
    }
    iHpBar->removeFromParent();
    iHpBarVisibleCounter = 0;
}

void CritterBase::updateHpBar() {
    if (!iHpBar->parent()) return;
    // Each update refills the counter, so the time the bar stays is counted from the last change.
    iHpBarVisibleCounter = iHpBarVisibleDuration;
    iHpBar->update();
}

void CritterBase::showLoadingSign(bool show) {
    // getLoadingSign() may give null. The field then stays null, so a later call with true passes
    // this check and asks again, while a call with false ends here and never touches a null sign.
    if (show == (iLoadingSign != nullptr)) return;
    if (show) {
        iLoadingSign = getLoadingSign();
        if (iLoadingSign) iBodySprite->add(iLoadingSign);
        return;
    }
    iLoadingSign->removeFromParent();
    returnLoadingSign(std::exchange(iLoadingSign, nullptr));
}

void CritterBase::decodeFirst() {
    for (const auto& layer : {iAnimation, iClothingAnimation, iWeaponAnimation})
        if (layer->defined()) layer->def()->decodeFirst();
}

// Measures the standing body from the first frame of each of the eight directions. A frame with
// rect.y -80 and an offset of 0 gives a height of 80 + 3 = 83; a missing frame counts as 0.
// Without a stand action nothing is changed.
void CritterBase::adjustOutline() {
    // From the feet that are drawn to the air above the head.
    constexpr int air = 3;
    const ActionData* stand = iAnimation->getAction(iStandActionCode);
    if (!stand) return;
    setOutline(stand->boundsRect);
    for (int direction = 1; direction <= 8; ++direction) {
        const FrameData* first = stand->getFrame(direction, 0);
        double top = first ? first->rect.y : 0;
        iBodyHeightByDir[direction] = whole(-top - iAnimation->getOffset(direction).y + air);
    }
    // Direction 5 gives the one height used where no direction is asked for, as in firePoint().
    iBodyHeight = iBodyHeightByDir[5];
    // Before others are told, since they stand on the label.
    onBodyHeightChanged();
    iStatusDispatcher.dispatch(*this, StatusType::OUTLINE_CHANGED);
}

// Stacks upwards from the head. With a height of 83 and a label 20 high, the bar lies at -90, the
// label at -120 and the signs at -130; without the bar the label comes down to -108 and the signs
// to -118.
void CritterBase::onBodyHeightChanged() {
    constexpr int heightWithoutLabel = 35;
    iBodyHeightChanged = false;
    int top = -iBodyHeightByDir[direction()];
    // A hidden label still counts as 35 high, so the head signs keep a sensible place.
    int labelHeight = iLabel->visible() ? iLabel->contentHeight() : heightWithoutLabel;
    if (iHpBar->parent()) {
        iHpBar->setY(top - 7);
        iLabel->setY(top - 17 - labelHeight);
    } else {
        iLabel->setY(top - 5 - labelHeight);
    }
    iHeadSigns->setY(iLabel->y() - 10);
}

void CritterBase::setExternalShadow(const JtBitmap* animation) {
    if (!animation && !iExternalShadow) return;
    // While this is set the shadow follows a foreign animation. When that is taken away, the own
    // shadow returns here only if the creature is ready.
    iExternalShadow = animation != nullptr;
    if (animation)
        iShadow->setUseAnimation(animation);
    else if (iReady)
        useOwnShadow();
}

void CritterBase::useOwnShadow() {
    iShadow->setUseAnimation(iAnimation->getAction(Shadow::STAND_ACTION) ? iAnimation.get() : nullptr);
}

// Text takes time: when a crowd comes into view, its names appear over some frames.
void CritterBase::updateLabel() {
    // The statics are shared by all creatures. The first outdated label at a new Timers::time()
    // refills the budget to 6; a seventh in the same tick returns before update() and so stays
    // outdated for a later call.
    constexpr int drawnInATick = 6;
    static double tick = 0;
    static int left = 0;
    if (!iLabel->outdated()) return;
    if (std::exchange(tick, Timers::time()) != Timers::time()) left = drawnInATick;
    if (left == 0) return;
    --left;
    iBodyHeightChanged = iLabel->update();
}

void CritterBase::onEnterView() {
    startFrameScript();
    iFighting = 1;
    iSpeakInterval = iWarrior ? Chance::between(120, 1559) : Chance::between(48, 95);
    if (!iconized())
        for (const auto& layer : {iAnimation, iClothingAnimation, iWeaponAnimation}) layer->load();
    iStatusDispatcher.dispatch(*this, StatusType::ENTER_VIEW);
}

void CritterBase::onLeaveView() {
    // No skill waits for somebody who is not seen, nor does anything play.
    if (iWalkingLock) endAction();
    // The flag is cleared before the dispatch, so listeners hear of this action's fire frame once
    // at most.
    if (std::exchange(iNotifyFireFrame, false)) iStatusDispatcher.dispatch(*this, StatusType::ACTION_FIRE);
    iStatusDispatcher.dispatch(*this, StatusType::LEAVE_VIEW);
}

void CritterBase::addToEnv() {
    if (iconized()) {
        if (iIconizedSprite->parent()) return;
        iIconizedSprite->setPosition(x(), y());
        return env()->add(iIconizedSprite);
    }
    if (parent()) return;
    Thing::addToEnv();
    // The shadow lies in the floating env itself or else in the main one. setXY() makes the same
    // distinction when it picks local or global coordinates, so the two must agree.
    Env* ground = env()->isFloating() ? env() : world()->mainEnv();
    ground->addToBottomLayer(iShadow, Env::Bottom::TOP);
}

void CritterBase::removeFromEnv() {
    // Comes before the parent check, because an iconized creature can have its icon in the env and
    // no parent of its own.
    iIconizedSprite->removeFromParent();
    if (!parent()) return;
    Thing::removeFromEnv();
    iShadow->removeFromParent();
}

bool CritterBase::hoverTest() {
    if (!clickable()) return false;
    // Pixels can be tested only once there is an image; until then the area of the body sprite
    // decides.
    if (iAnimation->image()) return hoversPixels(*iAnimation);
    return stage() && iBodySprite->hits(stage()->pointerInput().position());
}

void CritterBase::rollOverHandler() {
    // Attack is asked first, so a creature that could be both attacked and cured glows red.
    iBodySprite->setFilters(world()->canAttack(this) ? HOVER_FILTERS_RED
                            : world()->canCure(this) ? HOVER_FILTERS_BLUE
                                                     : HOVER_FILTERS_NORMAL);
}

void CritterBase::rollOutHandler() { iBodySprite->setFilters({}); }

}  // namespace game
