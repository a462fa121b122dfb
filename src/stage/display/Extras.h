#pragma once
#include "stage/display/DisplayObject.h"
#include "stage/draw/Picture.h"

namespace stage {

class Picture;

struct DisplayObject::Extras {
    std::optional<Rect> mask;
    Filters filters;
    ColorTransform colors;
    Blend blend = Blend::normal;
    bool cached = false;
    // What painting keeps for filters and the cache, and the stamp of the changes that it shows.
    Picture picture;
    uint64_t picturedAt = 0;
};

}  // namespace stage
