#pragma once
#include "game/world/thing/SceneItemBase.h"

namespace mv {

using namespace stage;

// An item on the ground, or the marker of a treasure that somebody has buried (`is_tanbao` in its record).
class SceneItem : public game::SceneItemBase {
public:
    void pick() override;
};

}  // namespace mv
