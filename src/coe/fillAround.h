#pragma once
#include "stage/display/Graphics.h"

namespace coe {

// Draws all but a hole, as up to four plain rectangles: a shape with a hole would need a picture of the size of the
// whole.
void fillAround(stage::Graphics& graphics, const stage::Rect& hole, const stage::Rect& all, uint32_t color,
                double alpha);

}  // namespace coe
