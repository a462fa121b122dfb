/*
 * Paints a rectangle around a hole: strips of full width above and below it, and strips of its
 * height at both sides.
 */
#include "coe/fillAround.h"

namespace coe {

using stage::Rect;

void fillAround(stage::Graphics& graphics, const Rect& hole, const Rect& all, uint32_t color, double alpha) {
    Rect inner = hole.intersection(all);
    // Without an overlap, an empty hole in the corner lets the lower strip cover everything.
    if (inner.empty()) inner = {all.x, all.y, 0, 0};
    for (const Rect& side : {Rect{all.x, all.y, all.width, inner.y - all.y},
                             {all.x, inner.bottom(), all.width, all.bottom() - inner.bottom()},
                             {all.x, inner.y, inner.x - all.x, inner.height},
                             {inner.right(), inner.y, all.right() - inner.right(), inner.height}})
        if (!side.empty()) graphics.fill(color, alpha).rect(side.x, side.y, side.width, side.height);
}

}  // namespace coe
