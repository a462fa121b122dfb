#pragma once
#include <string>

#include "stage/draw/Image.h"

namespace drawing {

// For layouts: PATH.svg, which holds the picture.
void saveSkin(const stage::Image& picture, const std::string& path);

}  // namespace drawing
