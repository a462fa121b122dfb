#pragma once
#include <array>
#include <variant>
#include <vector>

#include "stage/display/Geometry.h"

namespace stage {

// Each channel becomes channel × factor + offset (0 to 255).
struct ColorTransform {
    double red = 1, green = 1, blue = 1, alpha = 1;
    double redOffset = 0, greenOffset = 0, blueOffset = 0, alphaOffset = 0;

    ColorTransform then(const ColorTransform& outer) const;
    bool plain() const { return *this == ColorTransform(); }
    friend bool operator==(const ColorTransform&, const ColorTransform&) = default;
};

enum class Blend { normal, add, multiply, screen };

// Rows for red, green, blue and alpha; columns for red, green, blue, alpha and a constant (0 to 255).
struct ColorMatrix {
    std::array<double, 20> values = {1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

    // Each from -100 to 100, hue from -180 to 180; they add to what the matrix does already.
    ColorMatrix& brightness(double amount);
    ColorMatrix& contrast(double amount);
    ColorMatrix& saturation(double amount);
    ColorMatrix& hue(double degrees);
    friend bool operator==(const ColorMatrix&, const ColorMatrix&) = default;
};

struct Glow {
    uint32_t color = 0xFF0000;
    double alpha = 1, blurX = 6, blurY = 6, strength = 2;
    bool inner = false, knockout = false;
    friend bool operator==(const Glow&, const Glow&) = default;
};

struct DropShadow {
    double distance = 4, angle = 45;
    uint32_t color = 0;
    double alpha = 1, blurX = 4, blurY = 4, strength = 1;
    friend bool operator==(const DropShadow&, const DropShadow&) = default;
};

using Filter = std::variant<ColorMatrix, Glow, DropShadow>;
using Filters = std::vector<Filter>;

}  // namespace stage
