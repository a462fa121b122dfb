/*
 * Shows an icon with a label and keeps an animation ready that may take the icon's place. Each
 * life starts with the icon, whose source comes from iDefId, so that must be set before create().
 */
#include "game/world/thing/SceneItemBase.h"

#include "game/world/JtSprite.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/ItemIcon.h"
#include "game/world/addin/Label.h"

namespace game {

SceneItemBase::SceneItemBase() = default;
SceneItemBase::~SceneItemBase() = default;

void SceneItemBase::onMade() {
    setOutline({-16, -32, 32, 32});
    // Through sortWeight() a negative depth puts it beneath things of depth 0 that stand nearby.
    iDepth = DEFAULT_DEPTH;
    iIcon = createItemIcon();
    iIcon->setPosition(-16, -32);
    iIcon->setFilters(
        {Glow{.color = 0xFFFF00}, DropShadow{.distance = 2, .alpha = 0.8, .blurX = 5, .blurY = 5, .strength = 2}});
    iAnimation = make<JtSprite>();
    iLabel = createLabel();
    iLabel->iOwner = this;
    add(iLabel);
    listenForHover(*this);
}

Ref<Label> SceneItemBase::createLabel() { return make<Label>(); }
Ref<ItemIcon> SceneItemBase::createItemIcon() { return make<ItemIcon>(); }

void SceneItemBase::onCreate() {
    // Added for each life, since onDispose() takes it out; index 0 keeps it beneath the label.
    addAt(iIcon, 0);
    iIcon->setSrc(world()->getResourcePath(iDefId));
}

void SceneItemBase::onDispose() {
    iIcon->setSrc({});
    iIcon->removeFromParent();
    iAnimation->dispose();
    iAnimation->removeFromParent();
    leaveWorld();
}

void SceneItemBase::onEnterView() {
    iLabel->update();
    iAnimation->setPlaying(true);
}

void SceneItemBase::onLeaveView() { iAnimation->setPlaying(false); }

bool SceneItemBase::hoverTest() {
    if (!clickable()) return false;
    // The icon counts with its whole box, the animation only near its visible pixels.
    if (iIcon->parent() == this) return iIcon->bounds().contains(iIcon->pointer());
    return hoversPixels(*iAnimation->iBitmap);
}

void SceneItemBase::rollOverHandler() { setFilters(HOVER_FILTERS_NORMAL); }
void SceneItemBase::rollOutHandler() { setFilters({}); }

}  // namespace game
