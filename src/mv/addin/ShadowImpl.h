#pragma once
#include "game/world/addin/Shadow.h"

namespace mv {

// A creature's shadow, as the game draws it.
class ShadowImpl : public game::Shadow {};

}  // namespace mv
