#pragma once
#include "game/world/addin/Shadow.h"
#include "mv/addin/CommonArt.h"

namespace mv {

// A creature's shadow, as the game draws it.
class ShadowImpl : public game::Shadow {
protected:
    stage::Ref<stage::DisplayObject> createSimpleImage() override { return commonArt("影子"); }
};

}  // namespace mv
