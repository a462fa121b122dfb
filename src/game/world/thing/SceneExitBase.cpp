/*
 * Shows an animation with a label beneath it, which is refreshed on entering view; the animation
 * plays only between entering and leaving.
 */
#include "game/world/thing/SceneExitBase.h"

#include "game/world/Env.h"
#include "game/world/JtSprite.h"
#include "game/world/addin/Label.h"

namespace game {

SceneExitBase::SceneExitBase() = default;
SceneExitBase::~SceneExitBase() = default;

void SceneExitBase::onMade() {
    setTakesPointer(false);
    setOutline({-44, -25, 88, 50});
    iAnimation = make<JtSprite>();
    add(iAnimation);
    iLabel = createLabel();
    iLabel->iOwner = this;
    iLabel->setY(20);
    add(iLabel);
}

Ref<Label> SceneExitBase::createLabel() { return make<Label>(); }

void SceneExitBase::onDispose() {
    leaveWorld();
    iAnimation->dispose();
}

void SceneExitBase::onEnterView() {
    iLabel->update();
    iAnimation->setPlaying(true);
}

void SceneExitBase::onLeaveView() { iAnimation->setPlaying(false); }

void SceneExitBase::addToEnv() {
    // Asks for no sorting by depth, unlike Thing::addToEnv(). It is called again at each update
    // while in view, hence the check.
    if (!parent()) env()->addToBottomLayer(this, Env::Bottom::LOWEST);
}

}  // namespace game
