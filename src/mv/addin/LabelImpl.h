#pragma once
#include "game/world/addin/Label.h"

namespace mv {

// Names and titles in the game's font.
class LabelImpl : public game::Label {};

}  // namespace mv
