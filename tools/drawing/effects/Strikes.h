#pragma once
#include <map>
#include <string>

#include "Glow.h"

namespace drawing {

// What skills look like, from the gathering of force to its blow. By the kinds that files of effects name.
const std::map<std::string, Painter>& strikePainters();

}  // namespace drawing
