#pragma once
#include <algorithm>
#include <cmath>

#include "stage/display/Geometry.h"

// Where drawn things lie on the pixels of their target; all painters place alike.
namespace stage {

// Takes the coordinates of the part to those of the rectangle that it fills.
inline Matrix fitting(const Rect& part, const Rect& to) {
    double x = to.width / part.width, y = to.height / part.height;
    return {x, 0, 0, y, to.x - part.x * x, to.y - part.y * y};
}

// Rectangles stay upright rectangles, perhaps mirrored.
inline bool isUpright(const Matrix& matrix) { return std::abs(matrix.b) < 1e-9 && std::abs(matrix.c) < 1e-9; }

// The whole pixels nearest to the rectangle. Neighbours meet without a gap, and what has a size never
// disappears.
inline Rect onPixels(const Rect& rect) {
    // A little more than half, so that both ends of what is whole pixels long go the same way.
    auto edge = [](double value) { return std::floor(std::clamp(value, -1e8, 1e8) + 0.500001); };
    double left = edge(rect.x), top = edge(rect.y);
    double width = rect.width > 0 ? std::max(1.0, edge(rect.right()) - left) : 0;
    double height = rect.height > 0 ? std::max(1.0, edge(rect.bottom()) - top) : 0;
    return {left, top, width, height};
}

// The whole pixels that the rectangle touches.
inline Rect around(const Rect& rect) {
    double left = std::floor(rect.x + 1e-6), top = std::floor(rect.y + 1e-6);
    return {left, top, std::ceil(rect.right() - 1e-6) - left, std::ceil(rect.bottom() - 1e-6) - top};
}

}  // namespace stage
