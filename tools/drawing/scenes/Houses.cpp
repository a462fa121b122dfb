/*
 * Builds houses and other roofed places from boxes, limbs, balls and tubes. Each kind is a
 * function that adds its parts to make.model and returns a footprint, and houses() lists these
 * functions by name. roof(), window(), lantern() and building() do the work that several kinds
 * have in common. z points up, the front faces negative y, and box takes a middle and half sizes.
 * The model's lined, lit, group and at are shared state: a function that changes one sets it back
 * before it returns, because the next part depends on it.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

// at is the middle of the paper ball, with the cord above it and the tassel below. size scales
// everything but the thickness of the cord. lined and lit are left on, whatever they were before.
void lantern(Making& make, Vec at, float size) {
    make.model.limb({{at + Vec{0, 0, 13 * size}, .8f}, {at + Vec{0, 0, 8 * size}, .8f}}, darkWood);
    make.model.ball(at, Vec{7.5f, 7.5f, 6.6f} * size, rgb(0xe2482f));
    make.model.lined = make.model.lit = false;
    // The glow is a smaller ball moved to the front: it reaches 3.4 + 4.6 = 8 forwards, .5 beyond
    // the paper, and so shows on that side only.
    make.model.ball(at + Vec{0, -3.4f, 0} * size, Vec{4.6f, 4.6f, 4.8f} * size, rgb(0xffb454));
    make.model.lined = make.model.lit = true;
    for (float end : {-6.6f, 6.6f})
        make.model.tube({{at + Vec{0, 0, end - 1} * size, {3.8f * size, 0, 0}, {0, 3.8f * size, 0}, gold},
                         {at + Vec{0, 0, end + 1} * size, {3.8f * size, 0, 0}, {0, 3.8f * size, 0}, gold}});
    make.model.limb({{at + Vec{0, 0, -8} * size, 1.2f * size}, {at + Vec{0, 0, -16} * size, 1.5f * size}}, gold);
}

// A tiled roof over a ground of this half size, its eaves turned up at the corners.
void roof(Making& make, float wide, float deep, float low, float rise, float ridge, Vec tile) {
    // The outline is walked once round, each side starting at its corner and stopping one step
    // before the next, so no point comes twice. A rafter then runs from the ridge to each point.
    // For house(), 115 by 87, that is 24 and 18 to a side, 84 in all. wide and deep are divisors
    // and must be above 0; ridge, half the length of the ridge, must not be negative, as
    // std::clamp needs its bounds in order.
    Model& model = make.model;
    std::vector<Vec> eaves;
    constexpr float step = 9.5f;
    int across = int(2 * wide / step), along = int(2 * deep / step);
    for (int i = 0; i < across; ++i) eaves.push_back({mix(-wide, wide, float(i) / float(across)), -deep, 0});
    for (int i = 0; i < along; ++i) eaves.push_back({wide, mix(-deep, deep, float(i) / float(along)), 0});
    for (int i = 0; i < across; ++i) eaves.push_back({mix(wide, -wide, float(i) / float(across)), deep, 0});
    for (int i = 0; i < along; ++i) eaves.push_back({-wide, mix(deep, -deep, float(i) / float(along)), 0});
    // part runs from 0 at the ridge to 1 at the eaves. Clamping x to the ridge lets rafters in the
    // middle run straight down, while those beyond its ends fan out from one point.
    auto point = [&](const Vec& eave, float part) {
        Vec top{std::clamp(eave.x, -ridge, ridge), 0, 0};
        // This is 1 at a corner and falls off fast: nine tenths of the way from the middle of an
        // edge to the corner it is .9^6, about .53, which lifts the eaves by 9 instead of 17.
        float corner = std::pow(std::abs(eave.x) / wide, 6.f) * std::pow(std::abs(eave.y) / deep, 6.f);
        Vec at = mix(top, eave * (1 + .05f * corner), part);
        // A power above 1 makes the slope sag: half way down, .5^1.45 is about .37, so of a rise
        // of 62 some 23 are left rather than 31.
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
            // Fills the gap to the next rafter. Half the gap would be .5; .62 makes neighbouring
            // sheets overlap. The .02 keeps the axis from being zero at the ends of the ridge,
            // where both rafters start at the same point.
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

// at is the middle; wide and high are half sizes. A side window takes its outward direction from
// the sign of at.x, so at.x has to be that of the wall. The others face the front.
void window(Making& make, Vec at, float wide, float high, bool side) {
    Vec across = side ? Vec{0, 1, 0} : Vec{1, 0, 0}, out = side ? Vec{at.x < 0 ? -1.f : 1.f, 0, 0} : Vec{0, -1, 0};
    make.model.box(at, across * wide, out * 1.5f, {0, 0, high}, darkWood);
    make.model.lined = make.model.lit = false;
    make.model.box(at + out, across * (wide - 2.5f), out * 1.5f, {0, 0, high - 2.5f}, rgb(0xffdf9c));
    make.model.lit = true;
    for (int i = -2; i <= 2; ++i) {
        // Each layer stands farther out than the one before, or it would be hidden: the frame ends
        // at 1.5, the pane at 2.5 and the bars at 3.
        make.model.box(at + out * 2 + across * (float(i) * wide / 3), across * .8f, out, {0, 0, high - 2}, wood);
        if (i > -2 && i < 2)
            make.model.box(at + out * 2 + Vec{0, 0, float(i) * high / 2}, across * (wide - 2), out, {0, 0, .8f}, wood);
    }
    make.model.lined = true;
}

namespace {

// The common shape of house, hall and inn. wide and deep are half sizes, high is the full height
// of the walls, which stand from 8 to high + 8. The doors always end at 71 and the eaves start
// from high + 6, so a high below 65 would push the doors into the roof.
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
        // Two leaves with a narrow gap between them: for a wide of 88 each has its middle at 11
        // and a half width of 10.56, which leaves .44 to either side.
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
    // The footprint goes 2 beyond the stone base, but stays well inside the eaves, which hang out
    // by 27.
    return {wide + 14, deep + 14, true, false, 250};
}

Footprint house(Making& make) { return building(make, 88, 60, 82, rgb(0x5d7f8c)); }
Footprint hall(Making& make) { return building(make, 128, 78, 98, rgb(0x3f8f7c)); }
Footprint inn(Making& make) {
    Footprint foot = building(make, 96, 66, 86, rgb(0x8a6a5c));
    // Lifting the model's place lets the upper storey be built from 0 like the lower one; the lift
    // is multiplied by scale to match the parts. 122 lies below the lower ridge at 86 + 6 + 62 =
    // 154, so the walls come out of the roof without a gap. at is put back, or parts added
    // afterwards would be lifted too.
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
    // With a ridge of only 4 the roof closes almost to a point, at 90 + 58 = 148. The two balls
    // stack above it, from 151 to 165 and from 164 up.
    roof(make, 68, 68, 90, 58, 4, rgb(0x3a8c7a));
    model.ball({0, 0, 158}, 7, gold);
    model.ball({0, 0, 168}, 4, gold);
    return {46, 46, false, false, 160};
}

// Seen from everywhere.
Footprint pagoda(Making& make) {
    Model& model = make.model;
    const Vec tile = rgb(0x3d7a84);
    model.box({0, 0, 5}, {98, 0, 0}, {0, 98, 0}, {0, 0, 8}, granite * .9f);
    model.box({0, 0, 15}, {86, 0, 0}, {0, 86, 0}, {0, 0, 5}, granite);
    model.box({0, -98, 4}, {26, 0, 0}, {0, 14, 0}, {0, 0, 5}, granite * 1.05f);
    // Where the next storey starts. It grows by high + 24, which is 6 less than the rise of the
    // roofs in between, so each storey comes out of the roof below it. The floors are at 20, 110,
    // 180, 248, 314 and 378, and 440 is left for the spire.
    float floor = 20;
    constexpr int storeys = 6;
    for (int i = 0; i < storeys; ++i) {
        const float half = 66 - float(i) * 7.5f, high = i ? 48 - float(i) * 2 : 66.f;
        model.box({0, 0, floor + high / 2}, {half, 0, 0}, {0, half, 0}, {0, 0, high / 2}, plaster);
        for (int post = 0; post <= 3; ++post) {
            const float at = half * (float(post) / 1.5f - 1);
            model.limb({{{at, -half - 1, floor}, 3.2f}, {{at, -half - 1, floor + high}, 3.2f}}, red);
            for (float end : {-1.f, 1.f})
                model.limb({{{end * (half + 1), at, floor}, 3.2f}, {{end * (half + 1), at, floor + high}, 3.2f}}, red);
        }
        if (i) {
            // A gallery runs around each storey.
            for (float z : {6.f, 14.f}) {
                for (float side : {-1.f, 1.f}) {
                    model.limb({{{-half - 9, side * (half + 9), floor + z}, 1.7f},
                                {{half + 9, side * (half + 9), floor + z}, 1.7f}},
                               red * .9f);
                    model.limb({{{side * (half + 9), -half - 9, floor + z}, 1.7f},
                                {{side * (half + 9), half + 9, floor + z}, 1.7f}},
                               red * .9f);
                }
            }
            window(make, {0, -half - 1, floor + high * .58f}, half * .24f, high * .28f, false);
        } else {
            for (float side : {-1.f, 1.f}) {
                model.box({side * 11, -half - 1, floor + 26}, {10.5f, 0, 0}, {0, 2, 0}, {0, 0, 26}, red);
                model.ball({side * 3, -half - 4, floor + 26}, 1.8f, gold);
            }
            model.box({0, -half - 4, floor + 58}, {20, 0, 0}, {0, 1.5f, 0}, {0, 0, 6}, rgb(0x2c4a54));
            model.box({0, -half - 5.6f, floor + 58}, {16, 0, 0}, {0, .6f, 0}, {0, 0, 3}, gold);
        }
        for (float side : {-1.f, 1.f})
            for (float end : {-1.f, 1.f})
                window(make, {end * (half + 1), side * half * (i ? 0 : .5f), floor + high * .55f}, half * .22f,
                       high * .28f, true);
        const bool top = i == storeys - 1;
        roof(make, half + 29, half + 29, floor + high, top ? 54.f : 30.f, top ? 3.f : half * .6f, tile);
        for (float x : {-1.f, 1.f}) lantern(make, {x * (half + 23), -half - 23, floor + high - 9}, .75f);
        floor += high + 24;
    }
    // The last roof ends at 416 + 54 = 470. The lowest ball, at 480 with a radius of 9, starts
    // just above it.
    for (int i = 0; i < 6; ++i) model.ball({0, 0, floor + 40 + float(i) * 9}, 9 - float(i) * 1.3f, gold);
    model.limb({{{0, 0, floor + 84}, 2}, {{0, 0, floor + 106}, .6f}}, gold);
    return {98, 98, true, false, 330};
}

// Clay and straw.
Footprint hut(Making& make) {
    Model& model = make.model;
    const Vec clay = rgb(0xdcc09a), straw = rgb(0xcfae68);
    // One ring of the round shape, flatter from front to back. Rings at nearly the same z, such as
    // 9 and 10, make a step in the outline.
    auto girth = [&](float z, float r, Vec color) {
        return Model::Ring{{0, 0, z}, {r, 0, 0}, {0, r * .86f, 0}, color};
    };
    model.tube({girth(0, 60, granite * .85f), girth(9, 60, granite), girth(10, 56, clay * .9f), girth(66, 55, clay)});
    model.box({0, -50, 30}, {15, 0, 0}, {0, 3, 0}, {0, 0, 28}, darkWood);
    model.box({0, -52, 29}, {11.5f, 0, 0}, {0, 3, 0}, {0, 0, 26}, rgb(0x8a5a40));
    for (float side : {-1.f, 1.f}) window(make, {side * 32, -43, 40}, 9, 9, false);
    model.tube({girth(54, 84, straw * .75f), girth(60, 85, straw * .9f), girth(86, 62, straw),
                girth(112, 34, straw * 1.05f), girth(130, 10, straw)},
               {30, .03f, 0});
    model.group = 8;
    // Bundles of straw, 6 degrees apart, cover the smooth cone. Their ends hang at a random height
    // between 52 and 58, which frays the edge.
    for (int i = 0; i < 60; ++i) {
        const float turn = 2 * pi * float(i) / 60;
        const Vec out{std::cos(turn), std::sin(turn) * .86f, 0},
            tone = make.shade(straw * .82f, mix(straw, {1, 1, .8f}, .25f));
        model.limb({{out * 12 + Vec{0, 0, 130}, 3},
                    {out * 60 + Vec{0, 0, 90}, 4},
                    {out * 88 + Vec{0, 0, make.chance.between(52, 58)}, 2.2f}},
                   tone);
    }
    model.group = 0;
    ring(model, {0, 0, 122}, {17, 0, 0}, {0, 15, 0}, 2.4f, rgb(0x8a6a3c));
    model.limb({{{0, 0, 128}, 9}, {{0, 0, 141}, 5}}, straw * .8f);
    return {62, 56, true};
}

// Where the smith works: a roof on posts, the fire, the anvil.
Footprint forge(Making& make) {
    Model& model = make.model;
    for (float x : {-1.f, 1.f})
        for (float y : {-1.f, 1.f}) model.limb({{{x * 58, y * 38, 0}, 4}, {{x * 58, y * 38, 84}, 4}}, darkWood);
    model.box({-24, 14, 20}, {24, 0, 0}, {0, 18, 0}, {0, 0, 20}, rgb(0x9a7a6c));
    model.box({-24, 18, 66}, {13, 0, 0}, {0, 11, 0}, {0, 0, 30}, rgb(0x8a6c60));
    // The fire is drawn without light and lines. Its two boxes each stand a little farther out
    // than what is behind them: the hearth ends at -4, the red at -5.6 and the yellow at -6.8.
    model.lit = model.lined = false;
    model.box({-24, -4.6f, 20}, {14, 0, 0}, {0, 1, 0}, {0, 0, 11}, rgb(0xe8682c));
    model.box({-24, -5.8f, 17}, {10, 0, 0}, {0, 1, 0}, {0, 0, 7}, rgb(0xffd070));
    model.lit = model.lined = true;
    model.limb({{{26, -14, 0}, 8}, {{26, -14, 15}, 8}}, rgb(0x7a5a44));
    model.box({26, -14, 20}, {13, 0, 0}, {0, 5.5f, 0}, {0, 0, 4}, rgb(0x5c6068));
    for (int i = 0; i < 4; ++i)
        model.limb({{{34 + float(i) * 6, 30, 10}, 1.6f}, {{34 + float(i) * 6, 35, 60}, 1.1f}}, rgb(0xb4bcc4),
                   rgb(0xe0e6ea));
    roof(make, 78, 56, 84, 34, 46, rgb(0x7a6a66));
    return {58, 38};
}

}  // namespace

const Kinds& houses() {
    // Built at the first call and kept, so the reference stays valid for later callers.
    static const Kinds all = {
        {"house", {house, true}},   {"hall", {hall, true}}, {"inn", {inn, true}},     {"pavilion", {pavilion, true}},
        {"pagoda", {pagoda, true}}, {"hut", {hut, true}},   {"forge", {forge, true}},
    };
    return all;
}

}  // namespace drawing
