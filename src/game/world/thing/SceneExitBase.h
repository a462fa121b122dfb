#pragma once
#include "game/world/thing/Thing.h"

namespace game {

class JtSprite;
class Label;

// A way out of the scene. It lies flat beneath everything and is never under the pointer: a tap on it is
// one on the ground.
class SceneExitBase : public Thing {
public:
    SceneExitBase();
    ~SceneExitBase() override;
    void addToEnv() override;

    Ref<JtSprite> iAnimation;  // without a source of its own

protected:
    void onMade() override;
    void onDispose() override;
    void onEnterView() override;
    void onLeaveView() override;

    virtual Ref<Label> createLabel();

    Ref<Label> iLabel;
};

}  // namespace game
