#pragma once
#include "game/world/addin/IconizedSprite.h"

namespace mv {

// Stands for a creature that is not shown in full: only a shadow.
class IconizedSpriteImpl : public game::IconizedSprite {};

}  // namespace mv
