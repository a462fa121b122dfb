/*
 * Builds walls, gates and a fence out of boxes and limbs, and hands them out by name through
 * walls(). Each builder draws around the origin, with x along the wall, z upwards and the
 * decorated face towards negative y, and returns a footprint. The plain wall and the moon gate
 * share wallPiece for the body and coping for the tiles on top. Both the coping and the moon gate
 * set model.group for some of their parts and put it back to 0 afterwards.
 */
#include "Making.h"

namespace drawing {

namespace {

Footprint gate(Making& make) {
    Model& model = make.model;
    for (float x : {-1.f, 1.f}) {
        model.box({x * 66, 0, 8}, {11, 0, 0}, {0, 13, 0}, {0, 0, 10}, rgb(0xb9b4a8));
        model.limb({{{x * 66, 0, 16}, 7}, {{x * 66, 0, 128}, 7}}, red);
        lantern(make, {x * 40, -8, 82});
    }
    model.box({0, 0, 106}, {78, 0, 0}, {0, 5, 0}, {0, 0, 5}, rgb(0x2f7f70));
    model.box({0, 0, 124}, {84, 0, 0}, {0, 5, 0}, {0, 0, 5}, rgb(0x2f7f70));
    model.box({0, -5, 115}, {26, 0, 0}, {0, 2, 0}, {0, 0, 9}, rgb(0x24424c));
    model.box({0, -7.4f, 115}, {21, 0, 0}, {0, .6f, 0}, {0, 0, 5}, gold);
    roof(make, 98, 24, 130, 28, 74, rgb(0x3a8c7a));
    return {1, 1};  // one walks through
}

// A wall around a yard, tiled on top.
void wallPiece(Making& make, float from, float to, float low, float high) {
    Model& model = make.model;
    const Vec middle{(from + to) / 2, 0, 0};
    const float half = (to - from) / 2;
    if (low < 1) model.box(middle + Vec{0, 0, 5}, {half, 0, 0}, {0, 6.5f, 0}, {0, 0, 6}, granite * .9f);
    model.box(middle + Vec{0, 0, (low + high) / 2}, {half, 0, 0}, {0, 5, 0}, {0, 0, (high - low) / 2}, plaster);
}

void coping(Making& make, float half, float high) {
    Model& model = make.model;
    const Vec tile = rgb(0x5d6f7c);
    model.group = 9;
    // Tiles slope from high + 8 at the middle down to high - 1 at 13 to either side. With half =
    // 62 they start at -59 and end at 61, every 7.5.
    for (float x = -half + 3; x < half; x += 7.5f)
        for (float side : {-1.f, 1.f})
            model.limb({{{x, 0, high + 8}, 3}, {{x, side * 13, high - 1}, 3}}, mix(tile, {1, 1, 1}, .12f), tile);
    model.box({0, 0, high + 2}, {half, 0, 0}, {0, 10, 0}, {0, 0, 2}, tile * .7f);
    model.group = 0;
    model.limb({{{-half - 2, 0, high + 11}, 4}, {{half + 2, 0, high + 11}, 4}}, tile * .75f);
}

Footprint wall(Making& make) {
    wallPiece(make, -62, 62, 0, 58);
    coping(make, 62, 58);
    // Windows of bamboo and flowers, as gardens have them.
    Model& model = make.model;
    for (float x : {-32.f, 32.f}) {
        model.box({x, -5, 36}, {11, 0, 0}, {0, 1, 0}, {0, 0, 10}, rgb(0x4c6a64));
        // The angles are about 0, 60 and 120 degrees. Each bar runs through the centre to both
        // sides, so three bars make a star of six rays.
        for (float turn : {0.f, 1.05f, 2.1f}) {
            const Vec out = Vec{std::cos(turn), 0, std::sin(turn)} * 10;
            model.limb({{Vec{x, -6.5f, 36} - out, 1.2f}, {Vec{x, -6.5f, 36} + out, 1.2f}}, plaster * .95f);
        }
    }
    return {62, 7, true};
}

// Round like the moon; one walks through.
Footprint moonGate(Making& make) {
    Model& model = make.model;
    constexpr float radius = 54, middle = 50, high = 122, half = 92, strip = 4;
    model.group = 8;
    // The round opening is cut from upright strips 4 wide, each measured at its middle line.
    for (float x = -half; x < half; x += strip) {
        const float off = std::abs(x + strip / 2);
        // From here outwards a strip misses the circle and stands at full height; it also keeps
        // the root below from going negative.
        if (off >= radius) {
            wallPiece(make, x, x + strip, 0, high);
            continue;
        }
        const float reach = std::sqrt(radius * radius - off * off);
        // Half the opening's height at this strip: 50 from the axis, reach is about 20.4, so the
        // wall is open from 29.6 to 70.4.
        wallPiece(make, x, x + strip, middle + reach, high);
        // Near the axis the circle comes down to the ground and slivers of 2 or less are left out:
        // at 22 from the axis only 0.7 would remain, at 26 a sill of 2.7 stands.
        if (middle - reach > 2) wallPiece(make, x, x + strip, 0, middle - reach);
    }
    model.group = 0;
    // Slightly wider than the opening, this ring runs along the stepped edge that the strips
    // leave.
    ring(model, {0, -5, middle}, {radius + 1, 0, 0}, {0, 0, radius + 1}, 4, granite * .85f);
    model.box({0, -6.5f, high - 9}, {30, 0, 0}, {0, 1, 0}, {0, 0, 6.5f}, rgb(0x2c4a54));
    model.box({0, -7.6f, high - 9}, {25, 0, 0}, {0, .6f, 0}, {0, 0, 3.4f}, gold);
    coping(make, half, high);
    for (float side : {-1.f, 1.f}) lantern(make, {side * 73, -14, 78}, 1.2f);
    return {1, 1};
}

Footprint fence(Making& make) {
    // Six posts from -50 to 50, in turn 29 and 32 high.
    for (int i = 0; i <= 5; ++i)
        make.model.limb({{{-50 + float(i) * 20, 0, 0}, 2.3f}, {{-50 + float(i) * 20, 0, 29 + float(i % 2) * 3}, 2.3f}},
                        rgb(0xb9a060), rgb(0xd8c684));
    for (float z : {11.f, 22.f}) make.model.limb({{{-54, -2, z}, 1.8f}, {{54, -2, z}, 1.8f}}, rgb(0xc4ac6c));
    return {50, 5, false};
}

}  // namespace

const Kinds& walls() {
    static const Kinds all = {
        {"gate", {gate, true}}, {"wall", {wall, true}}, {"moon-gate", {moonGate, true}}, {"fence", {fence, true}}};
    return all;
}

}  // namespace drawing
