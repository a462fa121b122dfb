#pragma once
#include "game/world/addin/IconizedSprite.h"
#include "mv/addin/CommonArt.h"

namespace mv {

// Stands for a creature that is not shown in full: only a shadow.
class IconizedSpriteImpl : public game::IconizedSprite {
protected:
    stage::Ref<stage::DisplayObject> createShadow() override { return commonArt("影子"); }
    stage::Ref<stage::Bitmap> createLabel() override { return {}; }
};

}  // namespace mv
