#pragma once
#include "game/world/thing/MountSpriteBase.h"

namespace game {
class JtSprite;
}

namespace mv {

using namespace stage;

// A mount of this game. Two of them walk on a cloud in the sky.
class MountSprite : public game::MountSpriteBase {
public:
    MountSprite();
    ~MountSprite() override;
    void setDirection(int direction) override;

protected:
    void onMade() override;
    void onDispose() override;
    void adjustRidingPosition() override;
    void onOwnerEnterView() override;
    void onDraw() override;

private:
    bool hasCloud() const;

    Ref<game::JtSprite> cloud_;
};

}  // namespace mv
