#pragma once
#include "stage/display/DisplayObject.h"

namespace stage {

class Picture;

struct DisplayObject::Extras {
    std::optional<Rect> mask;
    Filters filters;
    ColorTransform colors;
    Blend blend = Blend::normal;
    bool cached = false;
    std::shared_ptr<Picture> picture;  // what painting keeps for filters and the cache
};

}  // namespace stage
