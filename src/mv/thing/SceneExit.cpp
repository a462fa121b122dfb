/*
 * Sets up a gate to another scene with its own label class, a fixed outline, the transfer
 * animation and the name from its record.
 */
#include "mv/thing/SceneExit.h"

#include "game/world/JtSprite.h"
#include "mv/addin/LabelImpl.h"

namespace mv {

Ref<game::Label> SceneExit::createLabel() { return make<LabelImpl>(); }

void SceneExit::onMade() {
    SceneExitBase::onMade();
    setOutline({-40, -64, 80, 80});
}

void SceneExit::onCreate() {
    SceneExitBase::onCreate();
    iAnimation->create("effect/transfer");
    iLabel->setText(data()->str("name"));
}

}  // namespace mv
