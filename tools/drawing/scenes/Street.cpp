/*
 * Builds the things that people put along a street, from lamps to signposts. Each builder draws
 * into the model of its Making around the origin, with negative y towards the viewer, and returns
 * the half sides of the ground that it blocks. Lights are given back the same way, as a value in
 * the footprint. The table at the end makes the builders known by name to addScenery, which
 * applies turn and size around them.
 */
#include "Making.h"

namespace drawing {

namespace {

Footprint lamp(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 3}, {8, 0, 0}, {0, 8, 0}, {0, 0, 4}, rgb(0xb9b4a8));
    model.limb({{{0, 0, 4}, 3}, {{0, 0, 88}, 2.6f}}, wood);
    model.limb({{{-20, 0, 82}, 2}, {{0, 0, 85}, 2.2f}, {{20, 0, 82}, 2}, {{24, 0, 87}, 1.4f}}, wood);
    // Both lanterns hang under the cross beam, which lies at about 82 to 85.
    lantern(make, {17, 0, 64});
    lantern(make, {-17, 0, 64});
    // The last value is the light on the ground. addScenery scales the two sides but not this.
    return {8, 8, false, false, 150};
}

Footprint shrine(Making& make) {
    Model& model = make.model;
    Vec gray = rgb(0xb4b2a6);
    model.box({0, 0, 4}, {13, 0, 0}, {0, 13, 0}, {0, 0, 5}, gray * .9f);
    model.tube({{{0, 0, 8}, {6, 0, 0}, {0, 6, 0}, gray}, {{0, 0, 32}, {5, 0, 0}, {0, 5, 0}, gray}});
    model.box({0, 0, 42}, {11, 0, 0}, {0, 11, 0}, {0, 0, 10}, gray);
    // The two windows stand out 1 from the housing, whose sides lie at 11, on the near side and on
    // the right. lit is off for them alone and has to be on again for the roof.
    model.lit = false;
    model.box({0, -10, 42}, {5, 0, 0}, {0, 2, 0}, {0, 0, 6}, rgb(0xffcf70));
    model.box({10, 0, 42}, {2, 0, 0}, {0, 5, 0}, {0, 0, 6}, rgb(0xffcf70));
    model.lit = true;
    model.tube({{{0, 0, 52}, {20, 0, 0}, {0, 20, 0}, gray},
                {{0, 0, 55}, {19, 0, 0}, {0, 19, 0}, gray},
                {{0, 0, 66}, {5, 0, 0}, {0, 5, 0}, gray * .95f},
                {{0, 0, 72}, {2, 0, 0}, {0, 2, 0}, gray}},
               {4, .06f, pi});
    return {14, 14, true, false, 110};
}

Footprint stall(Making& make) {
    Model& model = make.model;
    // The back posts end at 90 and the front ones at 74, so the awning slopes down to the buyers.
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f})
            model.limb({{{x * 46, y * 26, 0}, 2.4f}, {{x * 46, y * 26, 82 + y * 8}, 2.4f}}, wood);
    model.box({0, -12, 26}, {46, 0, 0}, {0, 15, 0}, {0, 0, 3}, rgb(0xb98a58));
    model.box({0, -26, 14}, {46, 0, 0}, {0, 1, 0}, {0, 0, 10}, red);
    const Vec goods[] = {rgb(0xe08a3c), rgb(0xd05050), rgb(0x86b04c), rgb(0xf0d070), rgb(0xc890c0)};
    // Five heaps, one colour each. j / 4 is a whole number: the first four pieces lie at 32, the
    // last three on top at 36.
    for (int i = 0; i < 5; ++i)
        for (int j = 0; j < 7; ++j)
            model.ball({-36 + float(i) * 18 + make.chance.between(-5, 5), -12 + make.chance.between(-8, 8),
                        32 + float(j / 4) * 4},
                       3.6f, goods[i]);
    // All strips of the awning share one group; it is set back to 0 for whatever is drawn next.
    model.group = 9;
    for (int i = 0; i < 10; ++i) {
        // The strips are 10.9 apart and up to 12 wide, so they overlap and leave no gap. They run
        // from -49 to about 49.
        float x = -49 + float(i) * 10.9f;
        model.limb({{{x, 34, 92}, 6}, {{x, 4, 88}, 6}, {{x, -36, 74}, 6}, {{x, -39, 66}, 5}},
                   i % 2 ? plaster : rgb(0x3f9484), .35f);
    }
    model.group = 0;
    return {46, 28, false};
}

Footprint well(Making& make) {
    Model& model = make.model;
    Vec gray = rgb(0xaeb0a8);
    // One tube makes the whole wall: up the outside, inwards over the rim at 20 and 21, then down
    // the inside to 12, where the last ring has the colour of water.
    model.tube({{{0, 0, 0}, {24, 0, 0}, {0, 24, 0}, gray * .9f},
                {{0, 0, 20}, {23, 0, 0}, {0, 23, 0}, gray},
                {{0, 0, 21}, {17, 0, 0}, {0, 17, 0}, gray},
                {{0, 0, 12}, {16, 0, 0}, {0, 16, 0}, rgb(0x35606c)}},
               {8, .02f, 0});
    for (float x : {-1.f, 1.f}) model.limb({{{x * 26, 0, 0}, 2.6f}, {{x * 26, 0, 60}, 2.6f}}, wood);
    model.limb({{{-28, 0, 50}, 3.4f}, {{28, 0, 50}, 3.4f}}, rgb(0xb98a58));
    model.limb({{{4, 0, 48}, .8f}, {{4, 0, 32}, .8f}}, rgb(0xd8c090));
    // The bucket ends at 32, where the rope above it stops.
    model.tube({{{4, 0, 22}, {5, 0, 0}, {0, 5, 0}, wood}, {{4, 0, 32}, {6.5f, 0, 0}, {0, 6.5f, 0}, wood}});
    roof(make, 40, 26, 58, 20, 24, rgb(0x5d7f8c));
    return {27, 27, false};
}

Footprint banner(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 3}, {8, 0, 0}, {0, 8, 0}, {0, 0, 4}, granite);
    model.limb({{{0, 0, 2}, 2.8f}, {{0, 0, 132}, 2}}, wood);
    model.ball({0, 0, 135}, 4, gold);
    model.limb({{{-2, 0, 124}, 1.5f}, {{27, 0, 124}, 1.5f}}, wood);
    const Vec cloth = make.chance.next() & 1 ? red : rgb(0x2f7f86);
    // The small changes in y from hem to hem give the cloth its folds. It spans x 2.5 to 25.5,
    // free of the pole and within the rod that holds it.
    auto hem = [&](float z, float y) { return Model::Ring{{14, y, z}, {11.5f, 0, 0}, {0, 1.2f, 0}, cloth}; };
    model.tube({hem(123, 0), hem(95, -2), hem(68, 2), hem(44, -3)}, {3, .04f, 1});
    model.lined = false;
    // At y -4 the spots lie before the foremost fold, which reaches -3.
    for (float z : {106.f, 84.f, 62.f}) model.ball({14, -4, z}, {5, 1, 5.5f}, rgb(0xf6dc9c));
    model.lined = true;
    // Only the foot blocks the ground; one can walk beneath the cloth.
    return {8, 8};
}

Footprint sign(Making& make) {
    Model& model = make.model;
    model.limb({{{0, 0, 0}, 3}, {{0, 0, 58}, 2.8f}}, wood);
    // The boards are moved to opposite sides of the post: the upper one spans -11 to 31, the lower
    // one -27 to 11.
    model.box({10, -3, 49}, {21, 0, 0}, {0, 1.5f, 0}, {0, 0, 6}, paleWood);
    model.box({-8, -3, 34}, {19, 0, 0}, {0, 1.5f, 0}, {0, 0, 5.5f}, paleWood * .95f);
    model.lined = false;
    for (int i = 0; i < 3; ++i) {
        model.box({2 + float(i) * 8, -5, 49}, {2.2f, 0, 0}, {0, .4f, 0}, {0, 0, 2.6f}, darkWood);
        model.box({-15 + float(i) * 7, -5, 34}, {2, 0, 0}, {0, .4f, 0}, {0, 0, 2.4f}, darkWood);
    }
    model.lined = true;
    return {6, 6};
}

}  // namespace

// These are built things, so addScenery turns them by 45 degrees to one side or the other. A stall
// that is not turned gets its sides swapped, from 46 by 28 to 28 by 46.
const Kinds& street() {
    static const Kinds all = {{"lamp", {lamp, true}}, {"shrine", {shrine, true}}, {"stall", {stall, true}},
                              {"well", {well, true}}, {"banner", {banner, true}}, {"sign", {sign, true}}};
    return all;
}

}  // namespace drawing
