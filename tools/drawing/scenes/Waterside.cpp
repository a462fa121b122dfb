/*
 * Builds what stands in or by water: an arched bridge, a boat, a jetty, stepping stones and a mill
 * with its wheel. Each builder draws around the origin and returns a footprint, and waterside()
 * lists them by name. What one walks on runs along y. Plank shades and small shifts come from
 * make.chance and make.shade, so the number and order of those calls decide how a piece looks.
 * millWheel stands outside the unnamed namespace and takes an angle, so a wheel can also be drawn
 * by itself at another turn.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

// At the right side of its mill.
void millWheel(Model& model, float turn) {
    constexpr float radius = 46;
    // The paddles reach 8 to either side of the hub, from x = 66 to 82, which clears the mill's
    // footing at 62. With a radius of 46 around a height of 34, the rim dips 12 below the ground
    // line.
    const Vec hub{74, 0, 34};
    for (float x : {-6.f, 6.f}) ring(model, hub + Vec{x, 0, 0}, {0, radius, 0}, {0, 0, radius}, 2.6f, paleWood);
    for (int i = 0; i < 12; ++i) {
        const float spoke = turn + pi / 6 * float(i);
        const Vec out{0, std::cos(spoke), std::sin(spoke)};
        model.limb({{hub, 2}, {hub + out * radius, 2}}, wood);
        // A paddle has its long sides along the axle and the spoke, and its thin one along the
        // tangent, which is the spoke turned by a quarter: out = (0, 1, 0) gives (0, 0, 1).
        model.box(hub + out * radius, {8, 0, 0}, out * 7, Vec{0, -out.z, out.y} * 1.2f, paleWood);
    }
    // The axle starts at x = 56, just inside the mill's wall at 57.
    model.limb({{hub + Vec{-18, 0, 0}, 5}, {hub + Vec{12, 0, 0}, 5}}, darkWood);
}

namespace {

// An arched bridge, walked along y.
Footprint bridge(Making& make) {
    Model& model = make.model;
    constexpr float half = 170, wide = 46;
    // The arch is 22 high in the middle and 5 at both ends; the clamp keeps it at 5 for a y beyond
    // them.
    auto high = [](float y) { return 5 + 17 * std::cos(std::clamp(y / half, -1.f, 1.f) * pi / 2); };
    model.group = 9;
    for (int i = 0; i < 34; ++i) {
        float y = mix(-half, half, (float(i) + .5f) / 34);
        Vec plank = mix(rgb(0xc0a07c), rgb(0xd8bc94), make.chance.upTo(1));
        // 34 planks share a length of 340, so they lie 10 apart, and a half length of 4.5 leaves a
        // gap of 1 between them.
        model.box({0, y, high(y)}, {wide, 0, 0}, {0, half / 34 - .5f, 0}, {0, 0, 3.5f}, plank);
    }
    model.group = 0;
    for (float x : {-1.f, 1.f}) {
        // The knots are collected along the whole side and drawn after the loop, so that each rail
        // is one limb that follows the arch.
        std::vector<Knot> rail, foot;
        for (int i = 0; i <= 12; ++i) {
            float y = mix(-half, half, float(i) / 12);
            rail.push_back({{x * wide, y, high(y) + 21}, 2.8f});
            foot.push_back({{x * (wide + 1), y, high(y) - 1}, 4});
            model.limb({{{x * wide, y, high(y)}, 2.8f}, {{x * wide, y, high(y) + 25}, 2.8f}}, red);
            model.ball({x * wide, y, high(y) + 29}, 3.4f, gold);
            // Of the 13 posts on a side, numbers 2, 6 and 10 also get a pile that goes down to
            // -10.
            if (i % 4 == 2) model.limb({{{x * (wide - 4), y, -10}, 5}, {{x * (wide - 4), y, high(y)}, 5}}, darkWood);
        }
        model.limb(rail, red);
        model.limb(foot, red * .8f);
    }
    return {wide - 4, half + 12, false, true};
}

Footprint boat(Making& make) {
    Model& model = make.model;
    // Hides the free function ring, which draws the mill wheel's rims, within this builder.
    auto ring = [](float x, float wide, float high, Vec color) {
        return Model::Ring{{x, 0, high}, {0, wide, 0}, {0, 0, 9}, color};
    };
    // The hull is narrow and high at the ends, 3 wide at height 15, and broad and low in the
    // middle, 21 at height 5.
    model.tube({ring(-62, 3, 15, wood), ring(-46, 14, 8, wood), ring(0, 21, 5, wood), ring(46, 14, 8, wood),
                ring(62, 3, 15, wood)});
    model.tube(
        {{{0, 0, 9}, {40, 0, 0}, {0, 16, 0}, rgb(0xb98a58)}, {{0, 0, 14}, {41, 0, 0}, {0, 16, 0}, rgb(0xcfa06c)}});
    // Seven short tubes form the awning. Each is 5.6 long and they stand 6 apart, which leaves
    // narrow grooves between the hoops.
    for (int i = -3; i <= 3; ++i)
        model.tube({{{float(i) * 6 - 2.8f, 0, 14}, {0, 17, 0}, {0, 0, 23}, rgb(0xc9ae72)},
                    {{float(i) * 6 + 2.8f, 0, 14}, {0, 17, 0}, {0, 0, 23}, rgb(0xb89a5e)}});
    lantern(make, {50, 0, 34}, .8f);
    return {};
}

// Planks on posts over the water, walked along y.
Footprint jetty(Making& make) {
    Model& model = make.model;
    constexpr float half = 88, wide = 26;
    for (float x : {-1.f, 1.f})
        for (int i = 0; i <= 4; ++i) {
            const float y = mix(-half + 5, half - 5, float(i) / 4);
            // The posts at both ends rise to 24, well above the deck; those between stop at 11,
            // just over the planks, whose tops are at 10.
            model.limb({{{x * (wide - 1), y, -14}, 3.4f}, {{x * (wide - 1), y, i % 4 ? 11.f : 24.f}, 3.4f}}, darkWood);
        }
    model.group = 9;
    for (int i = 0; i < 22; ++i)
        model.box({make.chance.between(-1.5f, 1.5f), mix(-half, half, (float(i) + .5f) / 22), 8}, {wide, 0, 0},
                  {0, half / 22 - .6f, 0}, {0, 0, 2}, make.shade(rgb(0xa88a6c), rgb(0xcfb08a)));
    model.group = 0;
    return {wide, half, false, true};
}

// Steps from stone to stone through the water.
Footprint steppingStones(Making& make) {
    for (int i = -3; i <= 3; ++i)
        stone(make, {make.chance.between(-7, 7), float(i) * 26, -7}, {17, 13, 15},
              make.shade(rgb(0x98a09a), rgb(0xb4ac9c)));
    // The 24 is the largest sideways shift of 7 plus the 17 given for the stone.
    return {24, 96, false, true};
}

// A mill that the stream drives; its wheel is at its right side.
Footprint mill(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 9}, {62, 0, 0}, {0, 48, 0}, {0, 0, 10}, granite * .88f);
    model.box({0, 0, 48}, {57, 0, 0}, {0, 43, 0}, {0, 0, 34}, plaster);
    // Timbers go on two sides only, the front at negative y and the right one, where the wheel is.
    for (float x : {-1.f, 0.f, 1.f}) model.limb({{{x * 57, -44, 18}, 3.6f}, {{x * 57, -44, 82}, 3.6f}}, darkWood);
    for (float y : {-1.f, 0.f, 1.f}) model.limb({{{58, y * 42, 18}, 3.6f}, {{58, y * 42, 82}, 3.6f}}, darkWood);
    model.box({-28, -45, 42}, {13, 0, 0}, {0, 2, 0}, {0, 0, 25}, rgb(0x8a5a40));
    window(make, {28, -44, 50}, 13, 13, false);
    roof(make, 82, 66, 82, 46, 46, rgb(0x6a7a80));
    millWheel(model);
    // The width of 84 takes in the wheel, whose paddles end at 82.
    return {84, 50, true};
}

}  // namespace

const Kinds& waterside() {
    static const Kinds all = {
        {"bridge", {bridge, true}},
        {"boat", {boat, true}},
        {"jetty", {jetty, true}},
        {"mill", {mill, true}},
        {"stepping-stones", {steppingStones, true}},
    };
    return all;
}

}  // namespace drawing
