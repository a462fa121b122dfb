/*
 * Draws a ridden mount and, for m9 and m10, a cloud that is attached only in the sky. The cloud is
 * made once in onMade and disposed with the sprite. Whether it has a parent tells the other
 * methods if it is in use.
 */
#include "mv/thing/MountSprite.h"

#include "game/world/JtSprite.h"
#include "game/world/thing/CritterBase.h"

namespace mv {

using namespace game;

// Defined here, where JtSprite is a complete type; the header only declares it.
MountSprite::MountSprite() = default;
MountSprite::~MountSprite() = default;

void MountSprite::onMade() {
    MountSpriteBase::onMade();
    iShakingSequence = {-6, -4, -2, -2};
    cloud_ = make<JtSprite>();
}

void MountSprite::onDispose() {
    cloud_->removeFromParent();
    cloud_->dispose();
    MountSpriteBase::onDispose();
}

bool MountSprite::hasCloud() const { return iDefId == "m9" || iDefId == "m10"; }

void MountSprite::adjustRidingPosition() {
    MountSpriteBase::adjustRidingPosition();
    if (!hasCloud()) return;
    if (!inSky()) return cloud_->removeFromParent();
    // The picture is set up at the first flight and kept for later ones.
    if (!cloud_->iBitmap->defined()) cloud_->create("effect/mount_cloud");
    if (iOwner->inView()) cloud_->load();
    cloud_->setDirection(iOwner->direction());
    // Index 0 puts the cloud beneath the other children.
    if (!cloud_->parent()) addAt(cloud_, 0);
}

void MountSprite::setDirection(int direction) {
    MountSpriteBase::setDirection(direction);
    if (cloud_->parent()) cloud_->setDirection(direction);
}

void MountSprite::onOwnerEnterView() {
    MountSpriteBase::onOwnerEnterView();
    if (cloud_->parent()) cloud_->load();
}

void MountSprite::onDraw() {
    MountSpriteBase::onDraw();
    if (cloud_->parent()) cloud_->update();
}

}  // namespace mv
