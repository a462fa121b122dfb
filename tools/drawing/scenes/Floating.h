#pragma once
#include <string>

#include "stage/base/Value.h"

namespace drawing {

// A floating scene, as written in practice/content/floating: "maps/floating/NAME.jta" is its picture,
// "maps/NAME.dat" where one can stand on it.
void drawFloating(const stage::Record& source, const std::string& maps, const std::string& name);

}  // namespace drawing
