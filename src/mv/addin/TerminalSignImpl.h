#pragma once
#include "game/world/addin/TerminalSign.h"

namespace mv {

// The marker of the player's walk, by the player's sex.
class TerminalSignImpl : public game::TerminalSign {};

}  // namespace mv
