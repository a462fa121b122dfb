#pragma once
#include <map>
#include <string>

#include "Glow.h"

namespace drawing {

// What crosses the way from one who strikes to those who are hit. By the kinds that files of effects name.
const std::map<std::string, Painter>& missilePainters();

}  // namespace drawing
