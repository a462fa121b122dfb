#pragma once
#include <cstdint>

namespace stage {

struct Point {
    double x = 0, y = 0;
    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend bool operator==(const Point&, const Point&) = default;
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(Point point) const { return point.x >= x && point.y >= y && point.x < right() && point.y < bottom(); }
    Rect intersection(const Rect& other) const;  // empty when they do not meet
    Rect united(const Rect& other) const;        // an empty one adds nothing
    Rect grown(double by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point apply(Point point) const { return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty}; }
    // The box around the transformed rectangle.
    Rect apply(const Rect& rect) const;
    // First this one, then `outer`.
    Matrix then(const Matrix& outer) const;
    // A matrix that squeezes everything flat has none; it then gives one that maps to (0, 0).
    Matrix inverse() const;
    bool straight() const { return b == 0 && c == 0; }
    bool flat() const { return a * d == b * c; }
    // How much larger things are drawn along the two axes.
    double scaleX() const;
    double scaleY() const;
    friend bool operator==(const Matrix&, const Matrix&) = default;
};

}  // namespace stage
