#pragma once
#include <cmath>
#include <cstdint>

namespace drawing {

// A place or direction in a model, in pixels: x to the figure's right, y forward, z up. Also a colour.
struct Vec {
    float x = 0, y = 0, z = 0;

    Vec operator+(const Vec& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec operator-(const Vec& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec operator*(float f) const { return {x * f, y * f, z * f}; }
    Vec operator*(const Vec& o) const { return {x * o.x, y * o.y, z * o.z}; }
    Vec operator-() const { return {-x, -y, -z}; }
    Vec& operator+=(const Vec& o) { return *this = *this + o; }
    float dot(const Vec& o) const { return x * o.x + y * o.y + z * o.z; }
    Vec cross(const Vec& o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    float length() const { return std::sqrt(dot(*this)); }
    Vec unit() const {
        float size = length();
        return size > 1e-6f ? *this * (1 / size) : Vec{0, 0, 1};
    }
};

inline Vec mix(const Vec& a, const Vec& b, float part) { return a + (b - a) * part; }
inline float mix(float a, float b, float part) { return a + (b - a) * part; }

inline Vec rgb(uint32_t color) {
    return {float(color >> 16 & 255) / 255, float(color >> 8 & 255) / 255, float(color & 255) / 255};
}

// Turns about the vertical axis, clockwise as seen from above.
class Turn {
public:
    explicit Turn(float radians) : c_(std::cos(radians)), s_(std::sin(radians)) {}
    Vec operator()(const Vec& v) const { return {v.x * c_ + v.y * s_, v.y * c_ - v.x * s_, v.z}; }

private:
    float c_, s_;
};
inline Vec turned(const Vec& v, float radians) { return Turn(radians)(v); }

constexpr float pi = 3.14159265f;

// 0 below `from`, 1 above `to`, smooth between.
inline float smooth(float from, float to, float value) {
    float t = (value - from) / (to - from);
    t = t < 0 ? 0 : t > 1 ? 1 : t;
    return t * t * (3 - 2 * t);
}

}  // namespace drawing
