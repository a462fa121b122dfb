#pragma once
#include <map>
#include <string>

#include "Glow.h"

namespace drawing {

// What heals, guards and lifts up. By the kinds that files of effects name.
const std::map<std::string, Painter>& blessingPainters();

}  // namespace drawing
