#pragma once
#include <vector>

#include "stage/draw/Image.h"

// PNG files that are as small as they can be while nobody sees a difference.
namespace content {

stage::Bytes encodePng(const stage::Image& picture);

// What belongs together, such as the frames of a movement, gets the same colours: they don't flicker, and a pack holds
// their table only once.
std::vector<stage::Bytes> encodePngs(const std::vector<const stage::Image*>& pictures);

}  // namespace content
