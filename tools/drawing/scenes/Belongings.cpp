/*
 * Builds small things that people leave standing about, from jars to a campfire, out of tubes,
 * boxes, balls and limbs added to the model in a Making. Each builder works around the origin with
 * z upward and returns a Footprint for the ground it takes. Chance varies colours, sizes and
 * places in sequence, so one draw more or fewer changes what the later ones give. Switches such as
 * lined, lit and group stay on the model, so a builder that changes one sets it back. The table at
 * the end is the only way in from outside.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

namespace {

// Three jars in a shallow zigzag: i of 0, 1 and 2 gives x of -19, 0 and 19 and y of 0, 10 and 0.
Footprint jars(Making& make) {
    for (int i = 0; i < 3; ++i) {
        Vec at{float(i) * 19 - 19, float(i % 2) * 10, 0}, clay = mix(rgb(0x9a6248), rgb(0x5a7a7c), make.chance.upTo(1));
        float size = make.chance.between(.8f, 1.1f);
        // Heights and radii both take the size, so a jar keeps its proportions. Its top ring at 29
        // ends up between 23.2 and 31.9.
        auto ring = [&](float z, float r, Vec color) {
            return Model::Ring{at + Vec{0, 0, z * size}, {r * size, 0, 0}, {0, r * size, 0}, color};
        };
        make.model.tube({ring(0, 7, clay), ring(8, 11, clay), ring(17, 10, clay), ring(23, 5.5f, clay),
                         ring(26, 6.5f, red), ring(29, 5, red)});
    }
    return {20, 12, false};
}

// Two stools at a game that somebody will go on with.
Footprint chess(Making& make) {
    Model& model = make.model;
    auto girth = [&](Vec at, float z, float r) {
        return Model::Ring{at + Vec{0, 0, z}, {r, 0, 0}, {0, r, 0}, granite};
    };
    model.tube({girth({}, 0, 11), girth({}, 18, 8), girth({}, 20, 21), girth({}, 24, 21)});
    model.box({0, 0, 25}, {14, 0, 0}, {0, 14, 0}, {0, 0, 1}, rgb(0xe0c48c));
    model.lined = false;
    for (int i = -2; i <= 2; ++i) {
        // The board's top is at 26, and these bars reach from 26.1 to 26.3, so they lie just clear
        // of it.
        model.box({float(i) * 5, 0, 26.2f}, {.5f, 0, 0}, {0, 12, 0}, {0, 0, .1f}, darkWood);
        model.box({0, float(i) * 5, 26.2f}, {12, 0, 0}, {0, .5f, 0}, {0, 0, .1f}, darkWood);
    }
    // The remainder becomes an int before 2 is taken off, so it can go below zero: 0 to 4 turns
    // into -2 to 2, and times 5 into the crossings from -10 to 10. Two pieces may draw the same
    // crossing.
    for (int i = 0; i < 9; ++i)
        model.ball({float(int(make.chance.next() % 5) - 2) * 5, float(int(make.chance.next() % 5) - 2) * 5, 27.3f},
                   {2.1f, 2.1f, 1.2f}, i % 2 ? rgb(0x28242c) : rgb(0xfffaf0));
    model.lined = true;
    for (float side : {-1.f, 1.f}) {
        const Vec at{side * 35, 0, 0};
        model.tube({girth(at, 0, 8), girth(at, 8, 10.5f), girth(at, 16, 8.5f)});
    }
    return {42, 20};
}

Footprint cart(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 24}, {38, 0, 0}, {0, 19, 0}, {0, 0, 2.5f}, paleWood);
    for (float side : {-1.f, 1.f}) {
        model.box({0, side * 19, 31}, {38, 0, 0}, {0, 1.2f, 0}, {0, 0, 5}, wood);
        model.limb({{{36, side * 14, 23}, 2.2f}, {{80, side * 11, 9}, 1.8f}}, wood);
        ring(model, {-3, side * 24, 19}, {18, 0, 0}, {0, 0, 18}, 2.6f, darkWood);
        // Each limb runs through the hub from side to side, so four turns of 45 degrees make eight
        // spokes. Their reach of 17 ends within the ring of 18.
        for (int i = 0; i < 4; ++i) {
            const float turn = pi / 4 * float(i);
            const Vec out = Vec{std::cos(turn), 0, std::sin(turn)} * 17;
            model.limb({{Vec{-3, side * 24, 19} - out, 1.4f}, {Vec{-3, side * 24, 19} + out, 1.4f}}, paleWood);
        }
    }
    // Three sacks lie on the bed and two on top of them: i of 4 has a remainder of 1, so its x is
    // -3, above the second sack.
    for (int i = 0; i < 5; ++i) {
        const Vec at{-26 + float(i % 3) * 23, i < 3 ? -5.f : 6.f, i < 3 ? 34.f : 45.f};
        model.ball(at, {13, 10, 9}, make.shade(rgb(0xd8c090), rgb(0xe8d8b4)));
        model.ball(at + Vec{0, 0, 8}, {4, 4, 3}, rgb(0xa88a5c));
    }
    return {46, 24};
}

Footprint washing(Making& make) {
    Model& model = make.model;
    for (float x : {-1.f, 1.f}) {
        model.limb({{{x * 58, 0, 0}, 2.6f}, {{x * 58, 0, 70}, 2.2f}}, rgb(0xb9a060));
        model.limb({{{x * 58 - 8, 0, 77}, 1.6f}, {{x * 58, 0, 67}, 2}, {{x * 58 + 8, 0, 77}, 1.6f}}, rgb(0xb9a060));
    }
    model.limb({{{-60, 0, 70}, 1.3f}, {{0, 0, 66}, 1.3f}, {{60, 0, 70}, 1.3f}}, rgb(0xd8c684));
    const Vec cloths[] = {rgb(0x5c84b0), rgb(0xf4ecdc), rgb(0xd06858), rgb(0xe8c46c)};
    for (int i = 0; i < 4; ++i) {
        const float x = -40 + float(i) * 26.5f, low = make.chance.between(20, 34), blow = make.chance.between(-5, 5);
        // The upper edge stays on the line, the middle moves by blow and the low edge by 1.8 times
        // as much: a blow of 5 puts them at y of 0, 5 and 9.
        auto hem = [&](float z, float y, float wide) {
            return Model::Ring{{x, y, z}, {wide, 0, 0}, {0, 1.3f, 0}, cloths[i]};
        };
        model.tube({hem(68, 0, 10.5f), hem((low + 68) / 2, blow, 11), hem(low, blow * 1.8f, 11.5f)},
                   {5, .07f, float(i)});
    }
    return {60, 5};
}

// Fish and nets that dry in the wind.
Footprint fishRack(Making& make) {
    Model& model = make.model;
    // The legs of a pair start 32 apart and meet at the top, where y no longer counts.
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f}) model.limb({{{x * 44, y * 16, 0}, 2.2f}, {{x * 44, 0, 58}, 2}}, paleWood);
    for (float z : {56.f, 36.f}) {
        // The upper fish reach down to 56 - 3 - 17 = 36, the height of the lower pole, so that
        // pole stands 9 forward to clear them.
        const float y = z < 50 ? -9.f : 0.f;
        model.limb({{{-50, y, z}, 1.9f}, {{50, y, z}, 1.9f}}, paleWood);
        for (int i = -4; i <= 4; ++i) {
            const Vec at{float(i) * 10.5f, y - 2, z - 3}, silver = make.shade(rgb(0x9ab0b8), rgb(0xe4ecec));
            model.limb({{at, 1}, {at + Vec{0, 0, -7}, 3.4f}, {at + Vec{0, 0, -13}, 1.2f}, {at + Vec{0, 0, -17}, 3}},
                       silver, .5f, {0, 1, 0});
        }
    }
    return {50, 16};
}

// A bronze vessel in which incense burns.
Footprint incense(Making& make) {
    Model& model = make.model;
    const Vec bronze = rgb(0x8a7a4c);
    auto girth = [&](float z, float r, Vec color) { return Model::Ring{{0, 0, z}, {r, 0, 0}, {0, r, 0}, color}; };
    model.box({0, 0, 4}, {24, 0, 0}, {0, 24, 0}, {0, 0, 5}, granite);
    for (int i = 0; i < 3; ++i) {
        // Three legs 120 degrees apart. The quarter turn taken off puts the first one in front, at
        // y of -15.
        const float turn = 2 * pi / 3 * float(i) - pi / 2;
        model.limb({{{std::cos(turn) * 15, std::sin(turn) * 15, 8}, 3.4f},
                    {{std::cos(turn) * 12, std::sin(turn) * 12, 24}, 4}},
                   bronze * .9f);
    }
    // The last ring goes back down from 45 to 42 and is narrower, so the wall turns over the lip
    // to a pale surface inside, at the height where the sticks start.
    model.tube({girth(20, 10, bronze * .9f), girth(27, 18, bronze), girth(38, 18, bronze), girth(42, 21, bronze * 1.1f),
                girth(45, 20, bronze * 1.1f), girth(42, 16, rgb(0xd4ccc0))});
    for (float side : {-1.f, 1.f}) ring(model, {side * 19, 0, 50}, {4, 0, 0}, {0, 0, 8}, 2, bronze * 1.1f);
    for (int i = -2; i <= 2; ++i) {
        model.limb({{{float(i) * 4, 0, 42}, .9f}, {{float(i) * 4.6f, 0, 62}, .8f}}, rgb(0xa84038));
        model.ball({float(i) * 4.6f, 0, 63}, 1.5f, rgb(0xffb050));
    }
    return {22, 22};
}

Footprint hay(Making& make) {
    const Vec straw = rgb(0xd9b868);
    auto girth = [&](float z, float r) { return Model::Ring{{0, 0, z}, {r, 0, 0}, {0, r, 0}, straw}; };
    make.model.tube({girth(0, 29), girth(16, 33), girth(38, 27), girth(58, 14), girth(68, 3)}, {17, .05f, 0});
    // The loose straws get a group of their own. It goes back to 0 after them, or whatever is
    // added next would join it.
    make.model.group = 3;
    for (int i = 0; i < 46; ++i) {
        // Straws start close to the surface: at radius 33 up to a height of 18, then half a unit
        // less for each unit above, so 13 at 58, where the stack measures 14. Each ends 12 lower
        // and 3 further out, so it points down and away.
        const float turn = make.chance.upTo(2 * pi), z = make.chance.between(4, 58),
                    r = 33 - std::max(0.f, z - 18) * .5f;
        const Vec out{std::cos(turn), std::sin(turn), 0};
        make.model.limb({{out * r + Vec{0, 0, z}, 1.4f}, {out * (r + 3) + Vec{0, 0, z - 12}, .6f}},
                        make.shade(straw * .8f, rgb(0xf4e0a0)));
    }
    make.model.group = 0;
    return {28, 28};
}

// Trays and baskets with what grows here.
Footprint baskets(Making& make) {
    Model& model = make.model;
    const Vec goods[] = {rgb(0xd8583c), rgb(0x86b04c), rgb(0xf0b050), rgb(0xf4ecd8), rgb(0x9a6aa8)};
    for (int i = 0; i < 4; ++i) {
        // The colour is the basket's number plus 0 or 1. Neighbours may match, but baskets two
        // apart can't: the first takes colour 0 or 1, the third 2 or 3.
        const Vec at{float(i) * 24 - 36, float(i % 2) * 16 - 8, 0},
            fruit = goods[(i + int(make.chance.next() % 2)) % 5];
        auto girth = [&](float z, float r, Vec color) {
            return Model::Ring{at + Vec{0, 0, z}, {r, 0, 0}, {0, r, 0}, color};
        };
        model.tube({girth(0, 8, paleWood * .9f), girth(11, 12, paleWood), girth(13, 12.5f, rgb(0xd8b47c)),
                    girth(10, 10, fruit * .8f)},
                   {12, .04f, 0});
        for (int j = 0; j < 7; ++j) {
            // The first fruit lies in the middle, as j > 0 counts as 0 for it. The other six stand
            // 1 radian apart, about 57 degrees, on a circle of 6.5.
            const float turn = float(j);
            model.ball(at + Vec{std::cos(turn) * 6.5f * float(j > 0), std::sin(turn) * 6.5f * float(j > 0), 13.5f}, 4,
                       fruit * make.chance.between(.9f, 1.1f));
        }
    }
    return {46, 18};
}

// What the healer dries in the sun.
Footprint herbs(Making& make) {
    Model& model = make.model;
    const Vec leaves[] = {rgb(0x7aa050), rgb(0xc88a4c), rgb(0xe4d490), rgb(0xb8604c)};
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f}) model.limb({{{x * 44, y * 14, 0}, 2}, {{x * 44, y * 14 + 8, 62}, 1.8f}}, paleWood);
    for (int shelf = 0; shelf < 3; ++shelf)
        for (int i = -1; i <= 1; ++i) {
            const Vec at{float(i) * 29, -9 + float(shelf) * 9, 16 + float(shelf) * 21};
            model.ball(at, {13.5f, 12, 3}, rgb(0xd0ac70));
            // The 4 added to the index keeps it from going below zero: shelf 0 with i of -1 gives
            // 3, while -1 % 4 is -1 in C++ and lies outside the array.
            for (int j = 0; j < 9; ++j)
                model.ball(at + Vec{make.chance.between(-8, 8), make.chance.between(-7, 7), 3}, {3, 2.4f, 1.5f},
                           leaves[(shelf + i + 4) % 4] * make.chance.between(.85f, 1.1f));
        }
    return {48, 16};
}

Footprint tent(Making& make) {
    Model& model = make.model;
    const Vec cloth = make.shade(rgb(0xa88868), rgb(0xc4a480));
    constexpr float half = 44, high = 74, deep = 50;
    model.box({0, 6, 2}, {half - 4, 0, 0}, {0, deep - 6, 0}, {0, 0, 2}, rgb(0x6a5648));
    for (float side : {-1.f, 1.f}) {
        // The slope is half the way from ridge to ground, as the box grows to both sides of its
        // centre. The vector out is at right angles to it, since 22 * 74 - 37 * 44 is 0, and gives
        // the cloth its thickness.
        const Vec slope{side * half / 2, 0, -high / 2}, out = Vec{side * high, 0, half}.unit();
        model.box({side * half / 2, 0, high / 2}, slope, {0, deep, 0}, out * 1.6f, cloth);
        for (float y : {-deep, 0.f, deep})
            model.limb({{{side * half, y, 1}, 1.7f}, {{0, y, high + 2}, 1.7f}}, cloth * .8f);
    }
    // What hangs at the back closes it.
    for (int i = 0; i < 12; ++i) {
        // Each strip is as wide as the tent at the strip's middle: the lowest, at about 3.1, has a
        // half width of about 42.2, the highest, at about 70.9, one of 1.8. The extra .3 makes
        // neighbours overlap, so no gap opens between them.
        const float up = high * (float(i) + .5f) / 12;
        model.box({0, deep - 3, up}, {half * (1 - up / high), 0, 0}, {0, 1, 0}, {0, 0, high / 24 + .3f}, cloth * .55f);
    }
    model.limb({{{0, -deep - 4, high + 2}, 2.4f}, {{0, deep + 4, high + 2}, 2.4f}}, wood);
    model.limb({{{0, -deep, 0}, 2.4f}, {{0, -deep, high}, 2.2f}}, wood);
    for (float x : {-1.f, 1.f}) model.limb({{{x * 30, -46, 46}, .8f}, {{x * 62, -60, 0}, .8f}}, rgb(0xd8c684));
    return {46, 50};
}

Footprint campfire(Making& make) {
    Model& model = make.model;
    for (int i = 0; i < 9; ++i) {
        const float turn = 2 * pi / 9 * float(i);
        model.ball({std::cos(turn) * 19, std::sin(turn) * 19, 3}, {6, 6, 5}, make.shade(granite * .7f, granite));
    }
    // The logs share one upper end over the middle, so they lean together as a cone.
    for (int i = 0; i < 5; ++i) {
        const float turn = 2 * pi / 5 * float(i);
        model.limb({{{std::cos(turn) * 15, std::sin(turn) * 15, 2}, 3}, {{0, 0, 13}, 2.4f}}, darkWood);
    }
    // Only the flames go without these two switches. Both come on again below, or they would stay
    // off for whatever the model gets next.
    model.lit = model.lined = false;
    for (int i = 0; i < 5; ++i) {
        const Vec at{make.chance.between(-7, 7), -2, 9};
        model.limb({{at, 5.5f}, {at + Vec{make.chance.between(-3, 3), 0, make.chance.between(12, 22)}, .8f}},
                   rgb(0xf0702c), rgb(0xffd868));
    }
    model.lit = model.lined = true;
    return {20, 20, false, false, 210};
}

}  // namespace

const Kinds& belongings() {
    // Built once, on the first call, and shared from then on, so the reference stays good. A new
    // builder can be reached only once it has a name here.
    static const Kinds all = {
        {"jars", {jars, true}},
        {"chess", {chess, true}},
        {"cart", {cart, true}},
        {"washing", {washing, true}},
        {"fish-rack", {fishRack, true}},
        {"incense", {incense, true}},
        {"hay", {hay}},
        {"baskets", {baskets, true}},
        {"herbs", {herbs, true}},
        {"tent", {tent, true}},
        {"campfire", {campfire}},
    };
    return all;
}

}  // namespace drawing
