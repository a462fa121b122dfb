#pragma once
#include <map>
#include <string>

#include "Glow.h"

namespace drawing {

// By the kinds that files of effects name.
const std::map<std::string, Painter>& largePainters();

}  // namespace drawing
