#pragma once
#include "game/world/addin/ItemIcon.h"

namespace mv {

// The icon of an item on the ground.
class ItemIconImpl : public game::ItemIcon {};

}  // namespace mv
