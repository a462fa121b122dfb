#pragma once
#include "game/world/addin/HpBar.h"

namespace mv {

// The health bar.
class HpBarImpl : public game::HpBar {};

}  // namespace mv
