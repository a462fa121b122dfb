#pragma once
#include "game/world/thing/Thing.h"

namespace game {
class JtSprite;
}
namespace stage {
class Sprite;
}

namespace mv {

using namespace stage;

// A place where the player can do something that the server describes, such as fishing.
class SceneOp : public game::Thing {
public:
    static constexpr int DEFAULT_DEPTH = -8;

    SceneOp();
    ~SceneOp() override;

    // Sends the operation, after its question or form.
    void fire();

    void processFlags() override;
    bool hoverTest() override;

protected:
    void onMade() override;
    void onDispose() override;
    void onEnterView() override;
    void onLeaveView() override;

private:
    Ref<Sprite> area_;  // takes the pointer
    Ref<game::JtSprite> effect_;
    bool hasEffect_ = false;
};

}  // namespace mv
