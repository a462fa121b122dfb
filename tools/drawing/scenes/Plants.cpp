/*
 * Builds the models of small plants and fields from simple shapes placed by make.chance. The draws
 * come in a fixed order, so one more or one fewer changes what is drawn after it. lined, lit and
 * group are switches on the shared model, set around the parts they are meant for; a builder that
 * changes them puts them back before it returns. Builders that return two sizes take up ground,
 * and plants() links each builder to its name.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

namespace {

Footprint bush(Making& make) {
    crown(make, {0, 0, 15}, {27, 22, 17}, rgb(0x4c8c58), rgb(0xa4d07c), 10, 3.4f);
    if (make.chance.next() & 1)
        for (int i = 0; i < 14; ++i) {
            // A point on a half globe of radius 1: high = .6 gives out = .8. It is then stretched
            // to 28, 23 and 18, one more than the crown's radii, so blossoms sit on the leaves and
            // not inside them.
            float turn = make.chance.upTo(2 * pi), high = make.chance.between(.1f, .9f),
                  out = std::sqrt(1 - high * high);
            make.model.ball({std::cos(turn) * out * 28, std::sin(turn) * out * 23, 15 + high * 18}, 2.8f,
                            mix(rgb(0xf7b7c4), rgb(0xfff2d8), make.chance.upTo(1)));
        }
    // About half the crown's radii, so only the middle stands in the way and the leaves hang over
    // free ground.
    return {14, 14};
}

Footprint flowers(Making& make) {
    const Vec colors[] = {rgb(0xf2a0b4), rgb(0xf8e08a), rgb(0xffffff), rgb(0xb9a4e4), rgb(0xf08a6a)};
    Vec color = colors[make.chance.next() % 5];
    make.model.lined = false;
    for (int i = 0; i < 26; ++i) {
        Vec root{make.chance.between(-26, 26), make.chance.between(-20, 20), 0};
        Vec top = root + Vec{make.chance.between(-3, 3), 0, make.chance.between(5, 13)};
        make.model.limb({{root, .9f}, {top, .7f}}, mix(rgb(0x4c8a4c), rgb(0xa8cc70), make.chance.upTo(1)));
        // Every third stem, from the first on, bears a flower: nine of the 26.
        if (i % 3) continue;
        make.model.ball(top, {2.5f, 2.5f, 1.6f}, color);
        // -y is toward the viewer, so the yellow heart shows in front of the petals.
        make.model.ball(top + Vec{0, -.6f, 1.2f}, 1, rgb(0xffd860));
    }
    make.model.lined = true;
    return {};
}

Footprint grass(Making& make) {
    make.model.lined = false;
    for (int i = 0; i < 24; ++i) {
        Vec root{make.chance.between(-15, 15), make.chance.between(-9, 9), 0};
        // Scaling the root by 1.35 makes the tuft spread: a blade rooted at x = 10 ends at 13.5,
        // give or take 4.
        Vec top = root * 1.35f + Vec{make.chance.between(-4, 4), 0, make.chance.between(9, 19)};
        make.model.limb({{root, 1.3f}, {mix(root, top, .6f), 1.1f}, {top, .3f}}, rgb(0x55904c),
                        mix(rgb(0x84b45c), rgb(0xd2e08c), make.chance.upTo(1)));
    }
    make.model.lined = true;
    return {};
}

Footprint lotus(Making& make) {
    for (int i = 0; i < 9; ++i) {
        Vec at{make.chance.between(-58, 58), make.chance.between(-44, 44), 1};
        float wide = make.chance.between(10, 19);
        Vec green = mix(rgb(0x3f8a68), rgb(0x93c47a), make.chance.upTo(1));
        // Three rings make a leaf: the lower edge at z = 1, the upper edge at 2.5 and a smaller
        // ring at 1.9, which leaves a hollow in the middle.
        make.model.tube({{at, {wide, 0, 0}, {0, wide, 0}, green * .85f},
                         {at + Vec{0, 0, 1.5f}, {wide, 0, 0}, {0, wide, 0}, green},
                         {at + Vec{0, 0, .9f}, {wide * .4f, 0, 0}, {0, wide * .4f, 0}, mix(green, {1, 1, .8f}, .25f)}},
                        {7, .05f, float(i)});
    }
    for (int i = 0; i < 4; ++i) {
        Vec at{make.chance.between(-46, 46), make.chance.between(-34, 34), 0};
        float high = make.chance.between(12, 24);
        make.model.limb({{at, 1.2f}, {at + Vec{0, 0, high}, 1.2f}}, rgb(0x5a9a60));
        for (int row = 0; row < 2; ++row)
            for (int petal = 0; petal < 7; ++petal) {
                // The second row is turned by half a petal to fill the gaps of the first. It opens
                // only 4 wide instead of 9, so it stands steeper.
                float turn = 2 * pi * (float(petal) + float(row) * .5f) / 7, open = row ? 4 : 9;
                Vec out{std::cos(turn), std::sin(turn), 0}, from = at + Vec{0, 0, high};
                make.model.limb({{from, 1.5f},
                                 {from + out * open + Vec{0, 0, 4}, 3},
                                 {from + out * (open * 1.15f) + Vec{0, 0, 11}, .4f}},
                                rgb(0xfff0f0), rgb(0xee7f9c), .45f, out);
            }
        make.model.ball(at + Vec{0, 0, high + 5}, {3, 3, 2.4f}, rgb(0xf4d66c));
    }
    return {};
}

// At the water's edge.
Footprint reeds(Making& make) {
    make.model.lined = false;
    for (int i = 0; i < 34; ++i) {
        const Vec root{make.chance.between(-22, 22), make.chance.between(-9, 9), 0};
        const float high = make.chance.between(22, 50), lean = make.chance.between(-9, 13);
        const Vec top = root + Vec{lean, 0, high};
        // Pulling the middle knot back by a fifth of the lean keeps the stem upright low down and
        // bends it toward the tip: with a lean of 10 it is 4 to the side at 60% of the height, not
        // 6.
        make.model.limb({{root, 1.5f}, {mix(root, top, .6f) + Vec{-lean * .2f, 0, 0}, 1.2f}, {top, .3f}}, rgb(0x5d8a4e),
                        make.shade(rgb(0x8ab462), rgb(0xdadf98)));
        if (i % 9 == 0) make.model.limb({{top + Vec{0, 0, -6}, 2.1f}, {top + Vec{0, 0, 5}, 2.1f}}, rgb(0x8a5a3a));
    }
    make.model.lined = true;
    return {};
}

Footprint fern(Making& make) {
    make.model.group = 5;
    for (int i = 0; i < 13; ++i) {
        // 2.4 radians is close to the golden angle, about 137.5 degrees, so the fronds spread
        // evenly without lining up.
        const float turn = float(i) * 2.4f, length = make.chance.between(17, 29);
        const Vec out{std::cos(turn), std::sin(turn), 0}, color = make.shade(rgb(0x3c7c50), rgb(0x8fc070));
        make.model.limb(
            {{out * 2, 1}, {out * (length * .5f) + Vec{0, 0, 13}, 3.6f}, {out * length + Vec{0, 0, 5}, .5f}},
            color * .85f, color, .3f);
    }
    make.model.group = 0;
    return {};
}

// A low cushion that is all blossom.
Footprint azalea(Making& make) {
    const Vec colors[][2] = {
        {rgb(0xc84a78), rgb(0xffa8c2)}, {rgb(0xd9563c), rgb(0xffb08a)}, {rgb(0xa874c4), rgb(0xe8ccf8)}};
    const Vec* color = colors[make.chance.next() % 3];
    crown(make, {0, 0, 11}, {30, 24, 14}, rgb(0x4c8c58), rgb(0x88b868), 8, 3.2f);
    make.model.lined = false;
    for (int i = 0; i < 110; ++i) {
        const float turn = make.chance.upTo(2 * pi), high = make.chance.between(.05f, 1),
                    out = std::sqrt(1 - high * high);
        // Higher blossoms are brighter: at the top the share of the bright colour is .5 to 1,
        // while near the foot it starts close to 0.
        make.model.ball({std::cos(turn) * out * 31, std::sin(turn) * out * 25, 11 + high * 15}, 2.5f,
                        mix(color[0], color[1], make.chance.upTo(.5f) + high * .5f));
    }
    make.model.lined = true;
    return {15, 13};
}

// Opens at night and shines.
Footprint moonflower(Making& make) {
    for (int i = 0; i < 7; ++i) {
        const Vec root{make.chance.between(-22, 22), make.chance.between(-14, 14), 0};
        const Vec top = root + Vec{make.chance.between(-5, 5), 0, make.chance.between(12, 30)};
        make.model.limb({{root, 1.1f}, {top, .9f}}, rgb(0x3f7f78));
        make.model.lined = make.model.lit = false;
        for (int petal = 0; petal < 5; ++petal) {
            const float turn = 2 * pi / 5 * float(petal);
            // Light::dusk() knows shining flowers by colour alone: strong green, well above red.
            // These petals have green 1 and red .66, which is just enough for the full glow; with
            // more red they would darken at night.
            make.model.ball(top + Vec{std::cos(turn) * 3.4f, std::sin(turn) * 3.4f, 1}, {2.4f, 2.4f, 1.4f},
                            rgb(0xa8fff0));
        }
        make.model.ball(top + Vec{0, -1, 2.4f}, 1.7f, rgb(0xffffe4));
        make.model.lined = make.model.lit = true;
    }
    return {};
}

Footprint mushrooms(Making& make) {
    for (int i = 0; i < 6; ++i) {
        const Vec at{make.chance.between(-17, 17), make.chance.between(-11, 11), 0};
        // The cap grows with the stem: at a height of 10 its radius is 6.2.
        const float high = make.chance.between(6, 15), wide = high * .62f;
        make.model.limb({{at, 2}, {at + Vec{0, 0, high}, 1.7f}}, rgb(0xf0e4d0));
        make.model.ball(at + Vec{0, 0, high}, {wide, wide, wide * .6f}, make.shade(rgb(0xc8503c), rgb(0xe89a50)));
    }
    return {};
}

// Rows of greens on dark earth.
Footprint plot(Making& make) {
    make.model.box({0, 0, 1}, {60, 0, 0}, {0, 42, 0}, {0, 0, 2}, rgb(0x8a6a4c));
    make.model.group = 4;
    // Drawn once, so a plot holds cabbages throughout or none at all.
    const bool cabbages = make.chance.next() & 1;
    for (int row = -2; row <= 2; ++row) {
        make.model.limb({{{-56, float(row) * 16, 2}, 5}, {{56, float(row) * 16, 2}, 5}}, rgb(0x9c7a58), .6f);
        for (int i = -4; i <= 4; ++i) {
            const Vec at{float(i) * 12.5f + make.chance.between(-2, 2), float(row) * 16, 5};
            const Vec green = make.shade(rgb(0x5a9a4c), rgb(0xb4d878));
            if (cabbages) {
                make.model.ball(at, {5.2f, 5.2f, 4.4f}, green);
                make.model.ball(at + Vec{0, -1, 2.6f}, {3, 3, 2.6f}, mix(green, {1, 1, .8f}, .35f));
            } else {
                for (float lean : {-4.f, 0.f, 4.f})
                    make.model.limb({{at, 1.2f}, {at + Vec{lean, 0, 12}, 1.6f}, {at + Vec{lean * 2, 0, 14}, .4f}},
                                    green);
            }
        }
    }
    make.model.group = 0;
    return {60, 42};
}

// A field under water between low dams, the seedlings in rows.
Footprint paddy(Making& make) {
    Model& model = make.model;
    constexpr float wide = 118, deep = 74;
    model.lit = model.lined = false;
    model.box({0, 0, 1}, {wide, 0, 0}, {0, deep, 0}, {0, 0, 1}, rgb(0x8cc0bc));
    // The glints lie just above the water, whose top is at z = 2. Their farthest end is at 90 + 26
    // = 116, inside the 118 of the field.
    for (int i = 0; i < 16; ++i)
        model.box({make.chance.between(-90, 90), make.chance.between(-deep + 8, deep - 8), 2.1f},
                  {make.chance.between(8, 26), 0, 0}, {0, .8f, 0}, {0, 0, .1f}, rgb(0xd4ece0));
    model.lit = true;
    for (int row = -4; row <= 4; ++row)
        for (int i = -9; i <= 9; ++i) {
            const Vec at{float(i) * 12 + make.chance.between(-2, 2), float(row) * 15.5f, 2};
            const Vec green = make.shade(rgb(0x5c9c44), rgb(0xb8dc70));
            for (float lean : {-3.f, .5f, 3.5f})
                model.limb({{at, .9f}, {at + Vec{lean, 0, make.chance.between(9, 14)}, .5f}}, green);
        }
    model.lined = true;
    for (float side : {-1.f, 1.f}) {
        model.limb({{{-wide, side * deep, 2}, 6}, {{wide, side * deep, 2}, 6}}, rgb(0x8fa45e), .7f);
        model.limb({{{side * wide, -deep, 2}, 6}, {{side * wide, deep, 2}, 6}}, rgb(0x8fa45e), .7f);
    }
    // The dams run along the edge of the water and bulge past it, so the footprint is 4 larger
    // than the field on each side.
    return {wide + 4, deep + 4};
}

}  // namespace

// The table is made on the first call and kept. plot and paddy alone are marked as built, being
// rectangles that have to follow the grid's axes.
const Kinds& plants() {
    static const Kinds all = {
        {"bush", {bush}},       {"flowers", {flowers}},   {"grass", {grass}},         {"lotus", {lotus}},
        {"reeds", {reeds}},     {"fern", {fern}},         {"azalea", {azalea}},       {"moonflower", {moonflower}},
        {"plot", {plot, true}}, {"paddy", {paddy, true}}, {"mushrooms", {mushrooms}},
    };
    return all;
}

}  // namespace drawing
