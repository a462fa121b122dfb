#pragma once
#include "game/world/thing/ElfSpriteBase.h"

namespace mv {

// The god that accompanies a player.
class TianShenSprite : public game::ElfSpriteBase {};

}  // namespace mv
