#include "Scenery.h"

#include <algorithm>
#include <map>

#include "stage/base/Error.h"

namespace drawing {

namespace {

using Knot = Model::Knot;

struct Making {
    Model& model;
    Chance chance;

    Vec around(float reach) {
        return {chance.between(-reach, reach), chance.between(-reach, reach), chance.between(-reach, reach)};
    }
};

// ---- Growing things

// A crown of leaves: lumps in one soft shape, each covered with lighter and darker leaves.
void crown(Making& make, Vec center, Vec radii, Vec color, Vec bright, int lumps, float leaf) {
    Model& model = make.model;
    model.group = 7;
    auto cover = [&](Vec middle, Vec size, int leaves) {
        for (int i = 0; i < leaves; ++i) {
            float turn = make.chance.upTo(2 * pi), high = make.chance.between(-.5f, 1),
                  out = std::sqrt(1 - high * high);
            // Those behind are never seen.
            if (std::sin(turn) * out > .45f) continue;
            Vec at = middle +
                     Vec{std::cos(turn) * out, std::sin(turn) * out, high} * size * make.chance.between(.95f, 1.08f);
            float sun = smooth(-.8f, 1, (at.z - center.z) / radii.z) * .55f + smooth(-.3f, 1, high) * .45f;
            Vec tone = mix(color * .78f, mix(bright, {1, 1, .85f}, .15f), sun * make.chance.between(.6f, 1.05f));
            model.ball(at, {leaf, leaf, leaf * .55f}, tone);
        }
    };
    model.ball(center, radii * .78f, color * .8f);
    model.lined = false;
    cover(center, radii * .8f, lumps * 5);
    model.lined = true;
    for (int i = 0; i < lumps; ++i) {
        float turn = 2.4f * float(i), high = make.chance.between(-.55f, .9f), out = std::sqrt(1 - high * high) * .72f;
        Vec way{std::cos(turn) * out, std::sin(turn) * out, high * .75f}, at = center + way * radii;
        float size = make.chance.between(.3f, .42f) * std::min({radii.x, radii.y, radii.z});
        Vec lump{size * 1.25f, size * 1.25f, size};
        model.ball(at, lump, mix(color * .84f, mix(color, bright, .6f), smooth(-.5f, 1, high)));
        model.lined = false;
        cover(at, lump, 6 + int(size * size / leaf));
        model.lined = true;
    }
    model.group = 0;
}

void trunk(Making& make, std::vector<Knot> path, Vec color) {
    make.model.limb(path, color * .8f, color);
    Vec root = path[0].at;
    for (int i = 0; i < 4; ++i) {
        float turn = make.chance.upTo(2 * pi);
        Vec out{std::cos(turn), std::sin(turn), 0};
        make.model.limb({{root + Vec{0, 0, path[0].radius * .8f}, path[0].radius * .6f},
                         {root + out * (path[0].radius * 1.9f), 1.5f}},
                        color * .8f);
    }
}

Footprint broadTree(Making& make, Vec leaves, Vec bright, Vec bark, float leaf) {
    float lean = make.chance.between(-12, 12);
    trunk(make, {{{0, 0, 0}, 11}, {{lean * .3f, 0, 35}, 8}, {{lean, 3, 75}, 7}}, bark);
    for (float side : {-1.f, 1.f})
        make.model.limb({{{lean * .8f, 2, 62}, 5}, {{lean + side * 30, 6, 100}, 3.5f}}, bark);
    crown(make, {lean, 5, 122}, {60, 48, 42}, leaves, bright, 16, leaf);
    crown(make, {lean - 38, -4, 100}, {34, 28, 25}, leaves, bright, 9, leaf);
    crown(make, {lean + 40, 2, 104}, {33, 28, 24}, leaves, bright, 9, leaf);
    return {13, 13};
}

Footprint tree(Making& make) { return broadTree(make, rgb(0x4f8a54), rgb(0xa6cf74), rgb(0x7a5a48), 4.2f); }
Footprint peach(Making& make) { return broadTree(make, rgb(0xdd8098), rgb(0xffd3da), rgb(0x6a4a46), 3.6f); }
Footprint maple(Making& make) { return broadTree(make, rgb(0xc45a34), rgb(0xf6b45a), rgb(0x6a4a40), 4); }

Footprint willow(Making& make) {
    trunk(make, {{{0, 0, 0}, 11}, {{7, 0, 40}, 8.5f}, {{2, 2, 90}, 7}}, rgb(0x7a6652));
    crown(make, {0, 4, 128}, {46, 38, 26}, rgb(0x7aa850), rgb(0xcde48a), 12, 4);
    make.model.group = 7;
    for (int i = 0; i < 62; ++i) {
        float turn = make.chance.upTo(2 * pi), out = make.chance.between(30, 54), low = make.chance.between(28, 88);
        Vec way{std::cos(turn), std::sin(turn) * .85f, 0};
        Vec top = Vec{0, 4, 138} + way * (out * .7f), hang = Vec{0, 4, low} + way * (out * 1.12f);
        Vec color = mix(rgb(0x6f9c48), rgb(0xcfe38c), make.chance.upTo(1));
        make.model.limb({{top, 2}, {mix(top, hang, .35f) + way * 7, 2.3f}, {hang, 1}}, color,
                        mix(color, rgb(0xe8f4b0), .4f));
    }
    make.model.group = 0;
    return {13, 13};
}

Footprint pine(Making& make) {
    float lean = make.chance.between(14, 26) * (make.chance.next() & 1 ? 1.f : -1.f);
    Vec bark = rgb(0x7c5648);
    trunk(make, {{{0, 0, 0}, 10}, {{lean * .7f, 0, 48}, 7.5f}, {{lean * .2f, 0, 98}, 6}, {{lean * .8f, 0, 150}, 3.5f}},
          bark);
    const Vec plates[] = {
        {lean * 2.2f, -6, 70}, {-lean * 1.6f, 4, 98}, {lean * 2, 6, 122}, {-lean * .6f, -3, 146}, {lean * .8f, 0, 166}};
    float wide = 46;
    for (Vec plate : plates) {
        make.model.limb({{{lean * .4f, 0, plate.z - 14}, 4}, {plate + Vec{0, 0, -5}, 3}}, bark);
        crown(make, plate, {wide, wide * .72f, 12}, rgb(0x2f6a58), rgb(0x86b87a), 10, 4);
        wide *= .87f;
    }
    return {12, 12};
}

Footprint bamboo(Making& make) {
    for (int stem = 0; stem < 9; ++stem) {
        Vec root{make.chance.between(-34, 34), make.chance.between(-24, 24), 0};
        float high = make.chance.between(130, 205), lean = make.chance.between(-20, 20);
        Vec green = mix(rgb(0x5f9a50), rgb(0xa9c866), make.chance.upTo(1));
        auto at = [&](float part) { return root + Vec{lean * part * part, 0, high * part}; };
        int joints = int(high / 21);
        for (int i = 0; i < joints; ++i) {
            float low = float(i) / float(joints), top = float(i + 1) / float(joints);
            make.model.limb({{at(low), 3.5f - low * 1.4f}, {at(top - .014f), 3.3f - top * 1.4f}}, green * .9f,
                            mix(green, {1, 1, .7f}, .18f));
        }
        make.model.group = 7;
        for (int i = 0; i < 34; ++i) {
            float part = make.chance.between(.42f, 1.03f), turn = make.chance.upTo(2 * pi),
                  length = make.chance.between(12, 24);
            Vec out{std::cos(turn), std::sin(turn), make.chance.between(-.5f, .1f)};
            Vec from = at(part) + out * make.chance.between(2, 15);
            Vec leaf = mix(rgb(0x4d8a4c), rgb(0xc2dc7c), make.chance.upTo(1) * part);
            make.model.limb({{from, 1},
                             {from + out * (length * .5f) + Vec{0, 0, -2}, 2.9f},
                             {from + out * length + Vec{0, 0, -7}, .3f}},
                            leaf, .3f);
        }
        make.model.group = 0;
    }
    return {24, 24};
}

Footprint bush(Making& make) {
    crown(make, {0, 0, 15}, {27, 22, 17}, rgb(0x4c8c58), rgb(0xa4d07c), 10, 3.4f);
    if (make.chance.next() & 1)
        for (int i = 0; i < 14; ++i) {
            float turn = make.chance.upTo(2 * pi), high = make.chance.between(.1f, .9f),
                  out = std::sqrt(1 - high * high);
            make.model.ball({std::cos(turn) * out * 28, std::sin(turn) * out * 23, 15 + high * 18}, 2.8f,
                            mix(rgb(0xf7b7c4), rgb(0xfff2d8), make.chance.upTo(1)));
        }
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
        if (i % 3) continue;
        make.model.ball(top, {2.5f, 2.5f, 1.6f}, color);
        make.model.ball(top + Vec{0, -.6f, 1.2f}, 1, rgb(0xffd860));
    }
    make.model.lined = true;
    return {};
}

Footprint grass(Making& make) {
    make.model.lined = false;
    for (int i = 0; i < 24; ++i) {
        Vec root{make.chance.between(-15, 15), make.chance.between(-9, 9), 0};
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

// ---- Stone

void stone(Making& make, Vec at, Vec radii, Vec color) {
    std::vector<Model::Ring> rings;
    float shift = make.chance.between(-.25f, .25f);
    const float heights[] = {0, .3f, .62f, .88f, 1}, widths[] = {1, 1.02f, .82f, .5f, .2f};
    for (int i = 0; i < 5; ++i) {
        float wide = widths[i] * make.chance.between(.9f, 1.1f);
        rings.push_back({at + Vec{shift * radii.x * heights[i], 0, heights[i] * radii.z},
                         {radii.x * wide, 0, 0},
                         {0, radii.y * wide, 0},
                         mix(color * .86f, mix(color, {1, 1, .92f}, .2f), heights[i])});
    }
    make.model.tube(rings, {5, .16f, make.chance.upTo(6)});
}

Footprint rock(Making& make) {
    Vec gray = mix(rgb(0x8f9a9c), rgb(0xa89c8c), make.chance.upTo(1));
    stone(make, {0, 0, -2}, {28, 22, 34}, gray);
    stone(make, {-24, -6, -2}, {15, 13, 17}, gray * .95f);
    stone(make, {19, -13, -2}, {11, 10, 11}, gray * 1.04f);
    make.model.lined = false;
    for (int i = 0; i < 10; ++i)
        make.model.ball({make.chance.between(-22, 18), make.chance.between(-18, -8), make.chance.between(1, 9)},
                        {4.5f, 3, 2}, mix(rgb(0x5f9455), rgb(0x9dbc68), make.chance.upTo(1)));
    make.model.lined = true;
    return {22, 20, true};
}

// A steep hill of the kind that stands in mist.
Footprint peak(Making& make) {
    Vec gray = mix(rgb(0x7f9498), rgb(0x94a89c), make.chance.upTo(1));
    float high = make.chance.between(190, 330);
    auto column = [&](Vec at, float wide, float height) {
        std::vector<Model::Ring> rings;
        const int steps = 9;
        for (int i = 0; i <= steps; ++i) {
            float part = float(i) / steps,
                  girth = wide * (1.05f - .45f * part) * make.chance.between(.9f, 1.08f) * (i == steps ? .35f : 1);
            rings.push_back({at + Vec{make.chance.between(-4, 4), 0, height * part},
                             {girth, 0, 0},
                             {0, girth * .8f, 0},
                             mix(gray * .82f, mix(gray, rgb(0xdfe6cc), .35f), part)});
        }
        make.model.tube(rings, {9, .13f, make.chance.upTo(6)});
        crown(make, at + Vec{0, 0, height}, {wide * .62f, wide * .5f, 13}, rgb(0x44806a), rgb(0x9cc488), 9, 4.4f);
        for (int i = 0; i < 3; ++i)
            crown(make,
                  at + Vec{make.chance.between(-.7f, .7f) * wide, -wide * .62f, height * make.chance.between(.2f, .8f)},
                  {17, 12, 8}, rgb(0x44806a), rgb(0x92ba80), 6, 3.6f);
    };
    column({0, 10, -6}, 74, high);
    column({-68, -8, -6}, 46, high * .58f);
    column({62, -22, -6}, 52, high * .42f);
    return {86, 66, true};
}

// ---- What people built. Their front is y < 0 before they are turned.

const Vec wood = rgb(0x8a4a38), darkWood = rgb(0x5c3830), plaster = rgb(0xf3e8d2), gold = rgb(0xe0ac48),
          red = rgb(0xc23a34);

void lantern(Making& make, Vec at, float size = 1) {
    make.model.limb({{at + Vec{0, 0, 13 * size}, .8f}, {at + Vec{0, 0, 8 * size}, .8f}}, darkWood);
    make.model.ball(at, Vec{7.5f, 7.5f, 6.6f} * size, rgb(0xe2482f));
    make.model.lined = make.model.lit = false;
    make.model.ball(at + Vec{0, -3.4f, 0} * size, Vec{4.6f, 4.6f, 4.8f} * size, rgb(0xffb454));
    make.model.lined = make.model.lit = true;
    for (float end : {-6.6f, 6.6f})
        make.model.tube({{at + Vec{0, 0, end - 1} * size, {3.8f * size, 0, 0}, {0, 3.8f * size, 0}, gold},
                         {at + Vec{0, 0, end + 1} * size, {3.8f * size, 0, 0}, {0, 3.8f * size, 0}, gold}});
    make.model.limb({{at + Vec{0, 0, -8} * size, 1.2f * size}, {at + Vec{0, 0, -16} * size, 1.5f * size}}, gold);
}

// A tiled roof over a ground of this half size, its eaves turned up at the corners.
void roof(Making& make, float wide, float deep, float low, float rise, float ridge, Vec tile) {
    Model& model = make.model;
    std::vector<Vec> eaves;
    constexpr float step = 9.5f;
    int across = int(2 * wide / step), along = int(2 * deep / step);
    for (int i = 0; i < across; ++i) eaves.push_back({mix(-wide, wide, float(i) / float(across)), -deep, 0});
    for (int i = 0; i < along; ++i) eaves.push_back({wide, mix(-deep, deep, float(i) / float(along)), 0});
    for (int i = 0; i < across; ++i) eaves.push_back({mix(wide, -wide, float(i) / float(across)), deep, 0});
    for (int i = 0; i < along; ++i) eaves.push_back({-wide, mix(deep, -deep, float(i) / float(along)), 0});
    auto point = [&](const Vec& eave, float part) {
        Vec top{std::clamp(eave.x, -ridge, ridge), 0, 0};
        float corner = std::pow(std::abs(eave.x) / wide, 6.f) * std::pow(std::abs(eave.y) / deep, 6.f);
        Vec at = mix(top, eave * (1 + .05f * corner), part);
        at.z = low + rise * std::pow(1 - part, 1.45f) + corner * 17 * part * part * part;
        return at;
    };
    model.group = 9;
    Vec dark = tile * .72f;
    for (size_t i = 0; i < eaves.size(); ++i) {
        const Vec &eave = eaves[i], &next = eaves[(i + 1) % eaves.size()];
        constexpr int steps = 7;
        std::vector<Knot> path;
        for (int j = 0; j <= steps; ++j) path.push_back({point(eave, float(j) / steps) + Vec{0, 0, 1.5f}, 3.1f});
        model.limb(path, mix(tile, {1, 1, 1}, .12f), tile);
        std::vector<Model::Ring> sheet;
        for (int j = 0; j <= steps; ++j) {
            Vec a = point(eave, float(j) / steps), b = point(next, float(j) / steps);
            sheet.push_back({mix(a, b, .5f), (b - a) * .62f + Vec{.02f, 0, 0}, {0, 0, 1.2f}, dark});
        }
        model.tube(sheet);
        model.ball(point(eave, 1) + Vec{0, 0, .5f}, 3.4f, gold);
    }
    model.group = 0;
    Vec beam = mix(tile, rgb(0x2c3440), .35f);
    model.limb({{{-ridge - 9, 0, low + rise + 15}, 3},
                {{-ridge, 0, low + rise + 5}, 5},
                {{0, 0, low + rise + 3}, 5},
                {{ridge, 0, low + rise + 5}, 5},
                {{ridge + 9, 0, low + rise + 15}, 3}},
               beam);
    for (float x : {-1.f, 1.f}) {
        model.ball({x * (ridge + 10), 0, low + rise + 17}, 4, gold);
        for (float y : {-1.f, 1.f}) {
            std::vector<Knot> hip;
            for (int j = 0; j <= 7; ++j)
                hip.push_back({point({x * wide, y * deep, 0}, float(j) / 7) + Vec{0, 0, 4}, 4});
            model.limb(hip, beam);
            model.ball(hip.back().at + Vec{x * 3, y * 3, 3}, 3.6f, gold);
        }
    }
}

void window(Making& make, Vec at, float wide, float high, bool side) {
    Vec across = side ? Vec{0, 1, 0} : Vec{1, 0, 0}, out = side ? Vec{at.x < 0 ? -1.f : 1.f, 0, 0} : Vec{0, -1, 0};
    make.model.box(at, across * wide, out * 1.5f, {0, 0, high}, darkWood);
    make.model.lined = make.model.lit = false;
    make.model.box(at + out, across * (wide - 2.5f), out * 1.5f, {0, 0, high - 2.5f}, rgb(0xffdf9c));
    make.model.lit = true;
    for (int i = -2; i <= 2; ++i) {
        make.model.box(at + out * 2 + across * (float(i) * wide / 3), across * .8f, out, {0, 0, high - 2}, wood);
        if (i > -2 && i < 2)
            make.model.box(at + out * 2 + Vec{0, 0, float(i) * high / 2}, across * (wide - 2), out, {0, 0, .8f}, wood);
    }
    make.model.lined = true;
}

Footprint building(Making& make, float wide, float deep, float high, Vec tile) {
    Model& model = make.model;
    model.box({0, 0, 4}, {wide + 12, 0, 0}, {0, deep + 12, 0}, {0, 0, 6}, rgb(0xb9b4a8));
    model.box({0, 0, high / 2 + 8}, {wide, 0, 0}, {0, deep, 0}, {0, 0, high / 2}, plaster);
    model.box({0, 0, 16}, {wide + 1, 0, 0}, {0, deep + 1, 0}, {0, 0, 6}, rgb(0x9aa0a0));
    for (int i = 0; i <= 4; ++i) {
        float part = float(i) / 2 - 1;
        model.limb({{{part * wide, -deep - 2, 10}, 4}, {{part * wide, -deep - 2, high + 8}, 4}}, wood);
        for (float end : {-1.f, 1.f})
            if (i % 2 == 0)
                model.limb({{{end * (wide + 2), part * deep, 10}, 4}, {{end * (wide + 2), part * deep, high + 8}, 4}},
                           wood);
    }
    model.box({0, -deep - 2, high + 4}, {wide + 3, 0, 0}, {0, 2.5f, 0}, {0, 0, 4}, red * .85f);
    for (float end : {-1.f, 1.f})
        model.box({end * (wide + 2), 0, high + 4}, {2.5f, 0, 0}, {0, deep + 3, 0}, {0, 0, 4}, red * .85f);
    for (float side : {-1.f, 1.f}) {
        model.box({side * wide * .125f, -deep - 2, 40}, {wide * .12f, 0, 0}, {0, 2, 0}, {0, 0, 31}, red);
        model.ball({side * 4, -deep - 5, 40}, 2, gold);
        window(make, {side * wide * .64f, -deep - 1, 50}, wide * .17f, 17, false);
        for (float end : {-1.f, 1.f}) window(make, {end * (wide + 1), side * deep * .5f, 50}, deep * .24f, 17, true);
    }
    model.box({0, -deep - 7, 2}, {wide * .32f, 0, 0}, {0, 15, 0}, {0, 0, 4}, rgb(0xcac4b6));
    model.box({0, -deep - 7, high - 6}, {25, 0, 0}, {0, 1.5f, 0}, {0, 0, 7.5f}, rgb(0x2c4a54));
    model.box({0, -deep - 8.6f, high - 6}, {21, 0, 0}, {0, .6f, 0}, {0, 0, 4}, gold);
    roof(make, wide + 27, deep + 27, high + 6, 62, wide * .62f, tile);
    for (float side : {-1.f, 1.f}) lantern(make, {side * wide * .5f, -deep - 16, high - 12});
    return {wide + 14, deep + 14, true};
}

Footprint house(Making& make) { return building(make, 88, 60, 82, rgb(0x5d7f8c)); }
Footprint hall(Making& make) { return building(make, 128, 78, 98, rgb(0x3f8f7c)); }
Footprint inn(Making& make) {
    Footprint foot = building(make, 96, 66, 86, rgb(0x8a6a5c));
    Vec at = make.model.at;
    make.model.at = at + Vec{0, 0, 122 * make.model.scale};
    Model& model = make.model;
    model.box({0, 0, 24}, {60, 0, 0}, {0, 40, 0}, {0, 0, 24}, plaster);
    for (float side : {-1.f, 0.f, 1.f}) {
        model.limb({{{side * 60, -41, 0}, 3}, {{side * 60, -41, 48}, 3}}, wood);
        if (side != 0) window(make, {side * 30, -41, 26}, 17, 13, false);
    }
    for (float end : {-1.f, 1.f}) window(make, {end * 61, 0, 26}, 20, 13, true);
    roof(make, 84, 62, 48, 50, 36, rgb(0x8a6a5c));
    make.model.at = at;
    return foot;
}

Footprint pavilion(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 3}, {58, 0, 0}, {0, 58, 0}, {0, 0, 5}, rgb(0xc4beb0));
    model.box({0, 0, 9}, {50, 0, 0}, {0, 50, 0}, {0, 0, 3}, rgb(0xd8d2c4));
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f}) model.limb({{{x * 42, y * 42, 10}, 4.5f}, {{x * 42, y * 42, 88}, 4.5f}}, red);
    for (float y : {-1.f, 1.f}) model.box({0, y * 42, 84}, {42, 0, 0}, {0, 2, 0}, {0, 0, 5}, rgb(0x2f7f70));
    for (float x : {-1.f, 1.f}) model.box({x * 42, 0, 84}, {2, 0, 0}, {0, 42, 0}, {0, 0, 5}, rgb(0x2f7f70));
    model.tube({{{0, 0, 12}, {5, 0, 0}, {0, 5, 0}, rgb(0xa8a298)},
                {{0, 0, 28}, {5, 0, 0}, {0, 5, 0}, rgb(0xa8a298)},
                {{0, 0, 29}, {17, 0, 0}, {0, 17, 0}, rgb(0xcfc8ba)},
                {{0, 0, 33}, {17, 0, 0}, {0, 17, 0}, rgb(0xdcd6c8)}});
    roof(make, 68, 68, 90, 58, 4, rgb(0x3a8c7a));
    model.ball({0, 0, 158}, 7, gold);
    model.ball({0, 0, 168}, 4, gold);
    return {46, 46, false};
}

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

Footprint lamp(Making& make) {
    Model& model = make.model;
    model.box({0, 0, 3}, {8, 0, 0}, {0, 8, 0}, {0, 0, 4}, rgb(0xb9b4a8));
    model.limb({{{0, 0, 4}, 3}, {{0, 0, 88}, 2.6f}}, wood);
    model.limb({{{-20, 0, 82}, 2}, {{0, 0, 85}, 2.2f}, {{20, 0, 82}, 2}, {{24, 0, 87}, 1.4f}}, wood);
    lantern(make, {17, 0, 64});
    lantern(make, {-17, 0, 64});
    return {8, 8};
}

Footprint shrine(Making& make) {
    Model& model = make.model;
    Vec gray = rgb(0xb4b2a6);
    model.box({0, 0, 4}, {13, 0, 0}, {0, 13, 0}, {0, 0, 5}, gray * .9f);
    model.tube({{{0, 0, 8}, {6, 0, 0}, {0, 6, 0}, gray}, {{0, 0, 32}, {5, 0, 0}, {0, 5, 0}, gray}});
    model.box({0, 0, 42}, {11, 0, 0}, {0, 11, 0}, {0, 0, 10}, gray);
    model.lit = false;
    model.box({0, -10, 42}, {5, 0, 0}, {0, 2, 0}, {0, 0, 6}, rgb(0xffcf70));
    model.box({10, 0, 42}, {2, 0, 0}, {0, 5, 0}, {0, 0, 6}, rgb(0xffcf70));
    model.lit = true;
    model.tube({{{0, 0, 52}, {20, 0, 0}, {0, 20, 0}, gray},
                {{0, 0, 55}, {19, 0, 0}, {0, 19, 0}, gray},
                {{0, 0, 66}, {5, 0, 0}, {0, 5, 0}, gray * .95f},
                {{0, 0, 72}, {2, 0, 0}, {0, 2, 0}, gray}},
               {4, .06f, pi});
    return {14, 14, true};
}

Footprint stall(Making& make) {
    Model& model = make.model;
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f})
            model.limb({{{x * 46, y * 26, 0}, 2.4f}, {{x * 46, y * 26, 82 + y * 8}, 2.4f}}, wood);
    model.box({0, -12, 26}, {46, 0, 0}, {0, 15, 0}, {0, 0, 3}, rgb(0xb98a58));
    model.box({0, -26, 14}, {46, 0, 0}, {0, 1, 0}, {0, 0, 10}, red);
    const Vec goods[] = {rgb(0xe08a3c), rgb(0xd05050), rgb(0x86b04c), rgb(0xf0d070), rgb(0xc890c0)};
    for (int i = 0; i < 5; ++i)
        for (int j = 0; j < 7; ++j)
            model.ball({-36 + float(i) * 18 + make.chance.between(-5, 5), -12 + make.chance.between(-8, 8),
                        32 + float(j / 4) * 4},
                       3.6f, goods[i]);
    model.group = 9;
    for (int i = 0; i < 10; ++i) {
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
    model.tube({{{0, 0, 0}, {24, 0, 0}, {0, 24, 0}, gray * .9f},
                {{0, 0, 20}, {23, 0, 0}, {0, 23, 0}, gray},
                {{0, 0, 21}, {17, 0, 0}, {0, 17, 0}, gray},
                {{0, 0, 12}, {16, 0, 0}, {0, 16, 0}, rgb(0x35606c)}},
               {8, .02f, 0});
    for (float x : {-1.f, 1.f}) model.limb({{{x * 26, 0, 0}, 2.6f}, {{x * 26, 0, 60}, 2.6f}}, wood);
    model.limb({{{-28, 0, 50}, 3.4f}, {{28, 0, 50}, 3.4f}}, rgb(0xb98a58));
    model.limb({{{4, 0, 48}, .8f}, {{4, 0, 32}, .8f}}, rgb(0xd8c090));
    model.tube({{{4, 0, 22}, {5, 0, 0}, {0, 5, 0}, wood}, {{4, 0, 32}, {6.5f, 0, 0}, {0, 6.5f, 0}, wood}});
    roof(make, 40, 26, 58, 20, 24, rgb(0x5d7f8c));
    return {27, 27, false};
}

Footprint fence(Making& make) {
    for (int i = 0; i <= 5; ++i)
        make.model.limb({{{-50 + float(i) * 20, 0, 0}, 2.3f}, {{-50 + float(i) * 20, 0, 29 + float(i % 2) * 3}, 2.3f}},
                        rgb(0xb9a060), rgb(0xd8c684));
    for (float z : {11.f, 22.f}) make.model.limb({{{-54, -2, z}, 1.8f}, {{54, -2, z}, 1.8f}}, rgb(0xc4ac6c));
    return {50, 5, false};
}

// An arched bridge, walked along y.
Footprint bridge(Making& make) {
    Model& model = make.model;
    constexpr float half = 170, wide = 46;
    auto high = [](float y) { return 5 + 17 * std::cos(std::clamp(y / half, -1.f, 1.f) * pi / 2); };
    model.group = 9;
    for (int i = 0; i < 34; ++i) {
        float y = mix(-half, half, (float(i) + .5f) / 34);
        Vec plank = mix(rgb(0xc0a07c), rgb(0xd8bc94), make.chance.upTo(1));
        model.box({0, y, high(y)}, {wide, 0, 0}, {0, half / 34 - .5f, 0}, {0, 0, 3.5f}, plank);
    }
    model.group = 0;
    for (float x : {-1.f, 1.f}) {
        std::vector<Knot> rail, foot;
        for (int i = 0; i <= 12; ++i) {
            float y = mix(-half, half, float(i) / 12);
            rail.push_back({{x * wide, y, high(y) + 21}, 2.8f});
            foot.push_back({{x * (wide + 1), y, high(y) - 1}, 4});
            model.limb({{{x * wide, y, high(y)}, 2.8f}, {{x * wide, y, high(y) + 25}, 2.8f}}, red);
            model.ball({x * wide, y, high(y) + 29}, 3.4f, gold);
            if (i % 4 == 2) model.limb({{{x * (wide - 4), y, -10}, 5}, {{x * (wide - 4), y, high(y)}, 5}}, darkWood);
        }
        model.limb(rail, red);
        model.limb(foot, red * .8f);
    }
    return {wide - 4, half + 12, false, true};
}

Footprint boat(Making& make) {
    Model& model = make.model;
    auto ring = [](float x, float wide, float high, Vec color) {
        return Model::Ring{{x, 0, high}, {0, wide, 0}, {0, 0, 9}, color};
    };
    model.tube({ring(-62, 3, 15, wood), ring(-46, 14, 8, wood), ring(0, 21, 5, wood), ring(46, 14, 8, wood),
                ring(62, 3, 15, wood)});
    model.tube(
        {{{0, 0, 9}, {40, 0, 0}, {0, 16, 0}, rgb(0xb98a58)}, {{0, 0, 14}, {41, 0, 0}, {0, 16, 0}, rgb(0xcfa06c)}});
    for (int i = -3; i <= 3; ++i)
        model.tube({{{float(i) * 6 - 2.8f, 0, 14}, {0, 17, 0}, {0, 0, 23}, rgb(0xc9ae72)},
                    {{float(i) * 6 + 2.8f, 0, 14}, {0, 17, 0}, {0, 0, 23}, rgb(0xb89a5e)}});
    lantern(make, {50, 0, 34}, .8f);
    return {};
}

Footprint jars(Making& make) {
    for (int i = 0; i < 3; ++i) {
        Vec at{float(i) * 19 - 19, float(i % 2) * 10, 0}, clay = mix(rgb(0x9a6248), rgb(0x5a7a7c), make.chance.upTo(1));
        float size = make.chance.between(.8f, 1.1f);
        auto ring = [&](float z, float r, Vec color) {
            return Model::Ring{at + Vec{0, 0, z * size}, {r * size, 0, 0}, {0, r * size, 0}, color};
        };
        make.model.tube({ring(0, 7, clay), ring(8, 11, clay), ring(17, 10, clay), ring(23, 5.5f, clay),
                         ring(26, 6.5f, red), ring(29, 5, red)});
    }
    return {20, 12, false};
}

struct Kind {
    Footprint (*make)(Making&);
    bool built = false;  // stands along the axes of the grid
};

const std::map<std::string, Kind>& kinds() {
    static const std::map<std::string, Kind> all = {
        {"tree", {tree}},         {"peach", {peach}},       {"maple", {maple}},         {"willow", {willow}},
        {"pine", {pine}},         {"bamboo", {bamboo}},     {"bush", {bush}},           {"flowers", {flowers}},
        {"grass", {grass}},       {"lotus", {lotus}},       {"rock", {rock}},           {"peak", {peak}},
        {"house", {house, true}}, {"hall", {hall, true}},   {"inn", {inn, true}},       {"pavilion", {pavilion, true}},
        {"gate", {gate, true}},   {"lamp", {lamp, true}},   {"shrine", {shrine, true}}, {"stall", {stall, true}},
        {"well", {well, true}},   {"fence", {fence, true}}, {"bridge", {bridge, true}}, {"boat", {boat, true}},
        {"jars", {jars, true}},
    };
    return all;
}

}  // namespace

Footprint addScenery(Model& model, const std::string& kind, uint32_t seed, bool turned, float size) {
    auto found = kinds().find(kind);
    if (found == kinds().end()) throw stage::Error("there is no scenery of the kind " + kind);
    const Kind& made = found->second;
    model.scale = size;
    if (made.built) model.turn = turned ? pi / 4 : -pi / 4;
    Making making{model, Chance(seed)};
    Footprint foot = made.make(making);
    // Turned to the lower right, the width of a thing lies along the other axis.
    if (made.built && !turned) std::swap(foot.alongX, foot.alongY);
    foot.alongX *= size;
    foot.alongY *= size;
    return foot;
}

}  // namespace drawing
