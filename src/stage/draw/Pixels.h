/*
 * Splits and joins pixels and does the rounded arithmetic for alpha blending and colour
 * transforms. Mixing by weight needs premultiplied() colours and straight() takes them back, while
 * blended() and transformed() work on straight ones. Fully transparent pixels lose their colour in
 * either conversion.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

#include "stage/display/Look.h"

// Arithmetic on single pixels, 0xAARRGGBB.
namespace stage::pixels {

constexpr uint32_t alphaOf(uint32_t pixel) { return pixel >> 24; }
constexpr uint32_t redOf(uint32_t pixel) { return pixel >> 16 & 255; }
constexpr uint32_t greenOf(uint32_t pixel) { return pixel >> 8 & 255; }
constexpr uint32_t blueOf(uint32_t pixel) { return pixel & 255; }
constexpr uint32_t pack(uint32_t alpha, uint32_t red, uint32_t green, uint32_t blue) {
    return alpha << 24 | red << 16 | green << 8 | blue;
}

// x / 255, rounded, for products of two channels.
constexpr uint32_t over255(uint32_t x) {
    // 25600 becomes 25728, then (25728 + 100) >> 8 = 100, which is what 25600 / 255 = 100.4 rounds
    // to.
    x += 128;
    return (x + (x >> 8)) >> 8;
}

constexpr uint32_t premultiplied(uint32_t pixel) {
    uint32_t a = alphaOf(pixel);
    if (a == 255) return pixel;
    if (a == 0) return 0;
    return pack(a, over255(redOf(pixel) * a), over255(greenOf(pixel) * a), over255(blueOf(pixel) * a));
}

constexpr uint32_t straight(uint32_t premultiplied) {
    uint32_t a = alphaOf(premultiplied);
    if (a == 255 || a == 0) return a ? premultiplied : 0;
    // Not an exact inverse: 200 at alpha 128 is premultiplied to 100 and comes back as 25564 / 128
    // = 199. The minimum catches colours larger than their alpha.
    auto channel = [a](uint32_t c) { return std::min(255u, (c * 255 + a / 2) / a); };
    return pack(a, channel(redOf(premultiplied)), channel(greenOf(premultiplied)), channel(blueOf(premultiplied)));
}

// `top` blended over `bottom` by its alpha; neither is premultiplied.
constexpr uint32_t blended(uint32_t bottom, uint32_t top) {
    uint32_t a = alphaOf(top), under = alphaOf(bottom) * (255 - a);
    // This return and the next also keep sum, by which the channels are divided, from being 0.
    if (a == 255 || alphaOf(bottom) == 0) return a ? top : bottom;
    if (a == 0) return bottom;
    uint32_t sum = a * 255 + under;  // the new alpha times 255
    // White with alpha 128 over opaque black: under = 255 * 127 = 32385, sum = 65025, and the
    // channel becomes 8355712 / 65025 = 128.
    auto channel = [&](uint32_t t, uint32_t b) { return (t * a * 255 + b * under + sum / 2) / sum; };
    return pack(over255(sum), channel(redOf(top), redOf(bottom)), channel(greenOf(top), greenOf(bottom)),
                channel(blueOf(top), blueOf(bottom)));
}

inline uint32_t toChannel(double value) { return static_cast<uint32_t>(std::lround(std::clamp(value, 0.0, 255.0))); }

inline uint32_t transformed(uint32_t pixel, const ColorTransform& colors) {
    return pack(toChannel(alphaOf(pixel) * colors.alpha + colors.alphaOffset),
                toChannel(redOf(pixel) * colors.red + colors.redOffset),
                toChannel(greenOf(pixel) * colors.green + colors.greenOffset),
                toChannel(blueOf(pixel) * colors.blue + colors.blueOffset));
}

}  // namespace stage::pixels
