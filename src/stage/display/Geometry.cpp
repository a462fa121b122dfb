/*
 * Combines boxes and maps them through matrices, as plain values without shared state. Chaining
 * with then() and going back with inverse() carry coordinates between objects.
 */
#include "stage/display/Geometry.h"

#include <algorithm>
#include <cmath>

namespace stage {

Rect Rect::intersection(const Rect& other) const {
    double left = std::max(x, other.x), top = std::max(y, other.y);
    Rect common{left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
    // Boxes that merely touch give a side of 0, separate ones a negative side; both become a plain
    // Rect().
    return common.empty() ? Rect() : common;
}

Rect Rect::united(const Rect& other) const {
    if (other.empty()) return *this;
    if (empty()) return other;
    double left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

Rect Matrix::apply(const Rect& rect) const {
    double across = a * rect.width, slantX = c * rect.height, slantY = b * rect.width, down = d * rect.height;
    Point corner = apply(Point{rect.x, rect.y});
    // Negative terms shift the corner: with a = -2 and a width of 10, across is -20, so the box
    // starts 20 further left and is 20 wide.
    return {corner.x + std::min(across, 0.0) + std::min(slantX, 0.0),
            corner.y + std::min(slantY, 0.0) + std::min(down, 0.0), std::abs(across) + std::abs(slantX),
            std::abs(slantY) + std::abs(down)};
}

Matrix Matrix::then(const Matrix& outer) const {
    Point origin = outer.apply(Point{tx, ty});
    return {outer.a * a + outer.c * b,
            outer.b * a + outer.d * b,
            outer.a * c + outer.c * d,
            outer.b * c + outer.d * d,
            origin.x,
            origin.y};
}

Matrix Matrix::inverse() const {
    double size = a * d - b * c;
    // An overflowing or NaN determinant is treated like a flat matrix.
    if (size == 0 || !std::isfinite(size)) return {0, 0, 0, 0, 0, 0};
    return {d / size, -b / size, -c / size, a / size, (c * ty - d * tx) / size, (b * tx - a * ty) / size};
}

double Matrix::scaleX() const { return std::hypot(a, b); }
double Matrix::scaleY() const { return std::hypot(c, d); }

}  // namespace stage
