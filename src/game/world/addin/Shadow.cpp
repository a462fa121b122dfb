/*
 * Switches a creature's shadow between a plain picture and the shadow actions of an animation.
 * init() makes both, and create() shows the plain one. setUseAnimation() swaps in the other and
 * listens to the owner's DRAW status, on which onOwnerDraw() draws the fitting action; iOwner must
 * be set before that.
 */
#include "game/world/addin/Shadow.h"

#include "game/world/JtBitmap.h"
#include "game/world/thing/CritterBase.h"

namespace game {

Shadow::Shadow() = default;
Shadow::~Shadow() = default;

void Shadow::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    init();
}

void Shadow::init() {
    simpleImage_ = createSimpleImage();
    simpleImage_->setCached(true);
    animation_ = make<JtBitmap>();
}

Ref<DisplayObject> Shadow::ellipse() {
    auto shape = make<Shape>();
    shape->graphics().fill(0, 0.3).ellipse(0, 0, 20, 10);
    return shape;
}

void Shadow::create() {
    animation_->removeFromParent();
    add(simpleImage_);
}

void Shadow::dispose() {
    removeFromParent();
    animation_->unload();
}

void Shadow::setUseAnimation(const JtBitmap* animation) {
    if (!animation) {
        animation_->unload();
        // The listener goes first, or the owner would keep drawing an animation that has been
        // unloaded.
        iOwner->removeStatusListener(StatusType::DRAW, {this, &Shadow::onOwnerDraw});
        return create();
    }
    animation_->setDef(animation->def());
    animation_->setSettings(animation->settings());
    animation_->settings()->setRedrawFlag();
    // An animation may lack the walking shadow; its standing one then serves for walking too.
    hasWalkShadow_ = animation_->getAction(WALK_ACTION);
    simpleImage_->removeFromParent();
    add(animation_);
    iOwner->addStatusListener(StatusType::DRAW, {this, &Shadow::onOwnerDraw});
}

void Shadow::onOwnerDraw() {
    bool walks = hasWalkShadow_ && animation_->settings()->action == AniDef::WALK;
    animation_->draw(walks ? WALK_ACTION : STAND_ACTION);
}

}  // namespace game
