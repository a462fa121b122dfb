#include "stage/display/Look.h"

#include <cmath>
#include <numbers>

namespace stage {

namespace {
// How bright the eye finds red, green and blue.
constexpr double redWeight = 0.3, greenWeight = 0.59, blueWeight = 0.11;

using Values = std::array<double, 20>;

// What the matrix does, followed by what `next` does.
void append(Values& values, const Values& next) {
    Values result;
    for (size_t row = 0; row < 20; row += 5) {
        for (size_t column = 0; column < 5; ++column) {
            double sum = column == 4 ? next[row + 4] : 0;
            for (size_t i = 0; i < 4; ++i) sum += next[row + i] * values[i * 5 + column];
            result[row + column] = sum;
        }
    }
    values = result;
}

// A matrix for colours alone, made of a 3 × 3 one.
Values colorsOnly(const std::array<double, 9>& m) {
    return {m[0], m[1], m[2], 0, 0, m[3], m[4], m[5], 0, 0, m[6], m[7], m[8], 0, 0, 0, 0, 0, 1, 0};
}
}  // namespace

ColorTransform ColorTransform::then(const ColorTransform& outer) const {
    return {red * outer.red,
            green * outer.green,
            blue * outer.blue,
            alpha * outer.alpha,
            redOffset * outer.red + outer.redOffset,
            greenOffset * outer.green + outer.greenOffset,
            blueOffset * outer.blue + outer.blueOffset,
            alphaOffset * outer.alpha + outer.alphaOffset};
}

ColorMatrix& ColorMatrix::brightness(double amount) {
    double add = amount * 2.55;
    append(values, {1, 0, 0, 0, add, 0, 1, 0, 0, add, 0, 0, 1, 0, add, 0, 0, 0, 1, 0});
    return *this;
}

// -100 leaves middle grey, 100 pulls colours apart four times as far.
ColorMatrix& ColorMatrix::contrast(double amount) {
    double factor = amount < 0 ? 1 + amount / 100 : 1 + amount * 3 / 100;
    double add = 127.5 * (1 - factor);
    append(values, {factor, 0, 0, 0, add, 0, factor, 0, 0, add, 0, 0, factor, 0, add, 0, 0, 0, 1, 0});
    return *this;
}

// -100 leaves greys, 100 makes colours three times as strong.
ColorMatrix& ColorMatrix::saturation(double amount) {
    double s = amount < 0 ? 1 + amount / 100 : 1 + amount * 2 / 100;
    double r = redWeight * (1 - s), g = greenWeight * (1 - s), b = blueWeight * (1 - s);
    append(values, colorsOnly({r + s, g, b, r, g + s, b, r, g, b + s}));
    return *this;
}

// Turns colours around the axis of greys, red towards green, then gives each its brightness back.
ColorMatrix& ColorMatrix::hue(double degrees) {
    double angle = degrees * std::numbers::pi / 180;
    double cosine = std::cos(angle), sine = std::sin(angle) / std::numbers::sqrt3;
    constexpr std::array<double, 3> weights = {redWeight, greenWeight, blueWeight};
    std::array<double, 9> turn;
    for (size_t from = 0; from < 3; ++from) {
        std::array<double, 3> turned;
        double brightness = 0;
        for (size_t to = 0; to < 3; ++to) {
            double across = to == from ? 0 : to == (from + 1) % 3 ? sine : -sine;
            turned[to] = cosine * ((to == from) - 1 / 3.0) + across;
            brightness += weights[to] * turned[to];
        }
        for (size_t to = 0; to < 3; ++to) turn[to * 3 + from] = turned[to] - brightness + weights[from];
    }
    append(values, colorsOnly(turn));
    return *this;
}

}  // namespace stage
