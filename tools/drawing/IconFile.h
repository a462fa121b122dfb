#pragma once
#include <string>

#include "stage/draw/Image.h"

namespace drawing {

// Icons are asset libraries with one picture each.
void saveIcon(const stage::Image& picture, const std::string& path);

}  // namespace drawing
