/*
 * Builds a substitute figure from a shadow and a bitmap. Both are made in init(), but the bitmap
 * stays without an image until create() takes that of the owner's label, so iOwner must be set by
 * then.
 */
#include "game/world/addin/IconizedSprite.h"

#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/thing/CritterBase.h"

namespace game {

void IconizedSprite::onMade() {
    setTakesPointer(false);
    init();
}

void IconizedSprite::init() {
    if (Ref<DisplayObject> shadow = createShadow()) add(shadow);
    label_ = createLabel();
    if (label_) add(label_);
}

Ref<DisplayObject> IconizedSprite::createShadow() { return Shadow::ellipse(); }

Ref<Bitmap> IconizedSprite::createLabel() {
    constexpr int heightAboveGround = 30;
    auto label = make<Bitmap>();
    // With a label of 200 by 50 this gives (-100, -80): centered, with its lower edge 30 above the
    // ground point.
    label->setPosition(-Label::cfg_labelWidth / 2.0, -Label::cfg_labelHeight - heightAboveGround);
    return label;
}

void IconizedSprite::create() {
    if (label_) label_->setImage(iOwner->label()->bitmapData());
}

void IconizedSprite::dispose() { removeFromParent(); }

}  // namespace game
