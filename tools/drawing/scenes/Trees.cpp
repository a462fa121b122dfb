/*
 * Grows trees out of two parts: limbs for wood and crowns for leaves. Most builders draw a trunk,
 * run branches to chosen places and put a crown over each branch end; willow twigs and bamboo
 * stems are drawn by functions of their own, which also take a wind. Chance varies height, lean
 * and branches, so one builder gives many trees. crown sets group and lined on the shared model
 * and leaves them at 0 and true, whatever they were before. The footprints cover the trunk or its
 * surroundings, not the width of the leaves.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

// A crown of leaves: lumps in one soft shape, each covered with lighter and darker leaves.
void crown(Making& make, Vec center, Vec radii, Vec color, Vec bright, int lumps, float leaf) {
    Model& model = make.model;
    model.group = 7;
    // Scatters leaves over the surface of an ellipsoid. `leaves` is the number of tries, not of
    // leaves drawn, because those at the back are dropped. high starts at -.5, so the underside
    // stays bare and the dark core shows there.
    auto cover = [&](Vec middle, Vec size, int leaves) {
        for (int i = 0; i < leaves; ++i) {
            float turn = make.chance.upTo(2 * pi), high = make.chance.between(-.5f, 1),
                  out = std::sqrt(1 - high * high);
            // Those behind are never seen.
            if (std::sin(turn) * out > .45f) continue;
            Vec at = middle +
                     Vec{std::cos(turn) * out, std::sin(turn) * out, high} * size * make.chance.between(.95f, 1.08f);
            // Light is taken by a bit more than half from the height within the whole crown and
            // for the rest from the height on this lump. The first part uses center and not
            // middle, so that all lumps are lit as one tree.
            float sun = smooth(-.8f, 1, (at.z - center.z) / radii.z) * .55f + smooth(-.3f, 1, high) * .45f;
            Vec tone = mix(color * .78f, mix(bright, {1, 1, .85f}, .15f), sun * make.chance.between(.6f, 1.05f));
            model.ball(at, {leaf, leaf, leaf * .55f}, tone);
        }
    };
    // A dark core fills the gaps between the leaves.
    model.ball(center, radii * .78f, color * .8f);
    model.lined = false;
    // More surface and smaller leaves both raise the number. A crown of 46 by 38 with 12 lumps and
    // leaves of 4 gets 60 + 98 = 158 tries.
    cover(center, radii * .8f, lumps * 5 + int(radii.x * radii.y / (leaf * leaf) * .9f));
    model.lined = true;
    for (int i = 0; i < lumps; ++i) {
        // Steps of 2.4 are close to the golden angle, so lumps spread around the crown without
        // forming rows.
        float turn = 2.4f * float(i), high = make.chance.between(-.55f, .9f), out = std::sqrt(1 - high * high) * .72f;
        Vec way{std::cos(turn) * out, std::sin(turn) * out, high * .75f}, at = center + way * radii;
        // The smallest radius sets the size, so a flat crown gets small lumps that do not stick
        // out of it: with a height of 12 they measure 3.6 to 5.
        float size = make.chance.between(.3f, .42f) * std::min({radii.x, radii.y, radii.z});
        Vec lump{size * 1.25f, size * 1.25f, size};
        // Lumps are drawn with lined on and their leaves with it off, so the switch goes back and
        // forth for each lump.
        model.ball(at, lump, mix(color * .84f, mix(color, bright, .6f), smooth(-.5f, 1, high)));
        model.lined = false;
        cover(at, lump, 6 + int(size * size / leaf));
        model.lined = true;
    }
    model.group = 0;
}
// Those in the wind are before the tree.
void willowTwigs(Making& make, int count, Wind wind) {
    make.model.group = 7;
    for (int i = 0; i < count; ++i) {
        // Angles from -pi to 0 have a negative sine, which is the near side.
        const float turn = wind.strength > 0 ? make.chance.between(-pi, 0) : make.chance.upTo(2 * pi),
                    out = make.chance.between(30, 54), low = make.chance.between(28, 88);
        const Vec way{std::cos(turn), std::sin(turn) * .85f, 0};
        // way.x shifts the phase, so twigs on the left and on the right do not swing together.
        const float blown = std::sin(wind.turn + way.x * 1.4f) * wind.strength;
        // A twig that swings out also rises, by .3 of the way: blown 10 to the side, its end hangs
        // 3 higher.
        const Vec top = Vec{0, 4, 138} + way * (out * .7f),
                  hang = Vec{blown, 4, low + std::abs(blown) * .3f} + way * (out * 1.12f);
        const Vec color = make.shade(rgb(0x6f9c48), rgb(0xcfe38c));
        // The second knot is pushed outwards and a little against the wind, which bends the twig
        // instead of tilting it.
        make.model.limb({{top, 2}, {mix(top, hang, .35f) + way * 7 - Vec{blown * .2f, 0, 0}, 2.3f}, {hang, 1}}, color,
                        mix(color, rgb(0xe8f4b0), .4f));
    }
    make.model.group = 0;
}

void bambooStem(Making& make, Vec root, float high, float lean, Wind wind) {
    const Vec green = make.shade(rgb(0x5f9a50), rgb(0xa9c866));
    // Stems at different places sway at different moments, through root.x.
    lean += std::sin(wind.turn + root.x * .05f) * wind.strength;
    // The lean grows with the square of the height: the foot stays fixed, and halfway up only a
    // quarter of the lean is reached.
    auto at = [&](float part) { return root + Vec{lean * part * part, 0, high * part}; };
    // A stem of 130 has 6 joints, one of 205 has 9. Below 21 there would be none, and only leaves
    // would be drawn.
    const int joints = int(high / 21);
    for (int i = 0; i < joints; ++i) {
        // Each piece ends just short of the next and is .2 thinner there than the next one begins,
        // which shows as a ring at the joint.
        const float low = float(i) / float(joints), top = float(i + 1) / float(joints);
        // Little light reaches the ground.
        make.model.limb({{at(low), 3.5f - low * 1.4f}, {at(top - .014f), 3.3f - top * 1.4f}},
                        green * (.74f + .2f * low), mix(green * (.8f + .24f * top), {1, 1, .7f}, .14f));
    }
    make.model.group = 7;
    for (int i = 0; i < 34; ++i) {
        // Leaves grow only from .42 of the height upwards, and a few just above the tip.
        const float part = make.chance.between(.42f, 1.03f), turn = make.chance.upTo(2 * pi),
                    length = make.chance.between(12, 24);
        const Vec out{std::cos(turn), std::sin(turn), make.chance.between(-.5f, .1f)};
        // The flutter is added to the tip alone, so a leaf moves but stays attached.
        const Vec from = at(part) + out * make.chance.between(2, 15),
                  flutter{std::sin(wind.turn + float(i)) * wind.strength * .35f, 0, 0};
        // Squaring the height keeps low leaves dark green; only those near the top come close to
        // yellow.
        const Vec leaf = mix(rgb(0x427c48), rgb(0xcae07e), make.chance.upTo(1) * part * part) * (.8f + .24f * part);
        make.model.limb({{from, 1},
                         {from + out * (length * .5f) + Vec{0, 0, -2}, 2.9f},
                         {from + out * length + flutter + Vec{0, 0, -7}, .3f}},
                        leaf, .3f);
    }
    make.model.group = 0;
}

namespace {

void trunk(Making& make, std::vector<Knot> path, Vec color) {
    make.model.limb(path, color * .8f, color);
    // The path needs at least one knot. Four roots run from the foot to the ground: at a radius of
    // 11 they begin 8.8 up and end 20.9 out.
    Vec root = path[0].at;
    for (int i = 0; i < 4; ++i) {
        float turn = make.chance.upTo(2 * pi);
        Vec out{std::cos(turn), std::sin(turn), 0};
        make.model.limb({{root + Vec{0, 0, path[0].radius * .8f}, path[0].radius * .6f},
                         {root + out * (path[0].radius * 1.9f), 1.5f}},
                        color * .8f);
    }
}

// What sets one broad tree apart from another. The three colours have the same type and are filled
// in by position, so a changed order would compile and give wrong colours.
struct Leaves {
    Vec color, bright, bark;
    float size = 4;
};

// No two have the same branches: each carries a crown of its own.
Footprint broadTree(Making& make, const Leaves& leaves) {
    // tall stretches heights only; the widths of trunk and crowns stay as they are.
    const float lean = make.chance.between(-16, 16), tall = make.chance.between(.92f, 1.25f);
    trunk(make, {{{0, 0, 0}, 11}, {{lean * .5f, 0, 35 * tall}, 8}, {{lean, 3, 78 * tall}, 7}}, leaves.bark);
    crown(make, {lean, 8, 128 * tall}, {54, 44, 38}, leaves.color, leaves.bright, 14, leaves.size);
    // Chance picks the first side, then the sides alternate, so each side gets two branches.
    float side = make.chance.next() & 1 ? 1.f : -1.f;
    for (int i = 0; i < 4; ++i, side = -side) {
        const Vec at{lean + side * make.chance.between(26, 56), make.chance.between(-16, 12),
                     make.chance.between(84, 126) * tall};
        const float wide = make.chance.between(24, 36);
        // The branch ends 8 below and 4 behind the middle of its crown, where the leaves hide the
        // tip.
        make.model.limb({{{lean * .8f, 2, 58 * tall}, 4.5f}, {at + Vec{0, 4, -8}, 2.5f}}, leaves.bark);
        crown(make, at, {wide, wide * .85f, wide * .68f}, leaves.color * make.chance.between(.93f, 1.02f),
              leaves.bright, 8, leaves.size);
    }
    return {13, 13};
}

Footprint tree(Making& make) { return broadTree(make, {rgb(0x4f8a54), rgb(0xa6cf74), rgb(0x7a5a48), 4.2f}); }
Footprint peach(Making& make) { return broadTree(make, {rgb(0xdd8098), rgb(0xffd3da), rgb(0x6a4a46), 3.6f}); }
Footprint plum(Making& make) { return broadTree(make, {rgb(0xd9c4d4), rgb(0xfffdf6), rgb(0x574450), 3.4f}); }
Footprint maple(Making& make) { return broadTree(make, {rgb(0xb8482e), rgb(0xf6a04e), rgb(0x6a4a40), 4}); }
Footprint ginkgo(Making& make) { return broadTree(make, {rgb(0xd29a2e), rgb(0xffe685), rgb(0x7a6250), 3.8f}); }

// The tree that a village grew around: a bench of stone, ribbons for wishes, lanterns in its branches.
Footprint greatTree(Making& make) {
    Model& model = make.model;
    const Vec bark = rgb(0x86634e), leaf = rgb(0x3f7f52), bright = rgb(0xb4d878);
    // The bench rises to 13, turns inwards at 14 and drops to 11, so that the green ground lies
    // sunk within a stone edge.
    model.tube({{{0, 0, 0}, {64, 0, 0}, {0, 64, 0}, granite * .85f},
                {{0, 0, 13}, {63, 0, 0}, {0, 63, 0}, granite},
                {{0, 0, 14}, {54, 0, 0}, {0, 54, 0}, granite * 1.05f},
                {{0, 0, 11}, {53, 0, 0}, {0, 53, 0}, rgb(0x7d9a58)}});
    model.limb({{{0, 0, 8}, 33}, {{-5, 0, 52}, 24}, {{4, 2, 104}, 23}, {{0, 4, 142}, 19}}, bark * .8f, bark);
    // Nine steps of .7 make 6.3, about one full turn. Chance adds at most .4, so no root passes
    // the next, and their ends at 47 stay inside the stone edge.
    for (int i = 0; i < 9; ++i) {
        const float turn = float(i) * .7f + make.chance.upTo(.4f);
        const Vec out{std::cos(turn), std::sin(turn), 0};
        model.limb({{out * 14 + Vec{0, 0, 58}, 9}, {out * 27 + Vec{0, 0, 24}, 9}, {out * 47 + Vec{0, 0, 11}, 5}},
                   bark * .84f, bark * .95f);
    }
    const Vec crowns[] = {{-118, -4, 196}, {112, 6, 190}, {-62, -34, 176}, {66, -36, 180}, {-70, 30, 246},
                          {74, 26, 242},   {0, -22, 214}, {2, 20, 282},    {-22, 44, 230}};
    // All branches are drawn before the first crown.
    for (const Vec& at : crowns)
        model.limb({{{at.x * .1f, 2, 118}, 14}, {at * .55f + Vec{0, 0, 70}, 10}, {at + Vec{0, 6, -12}, 6}}, bark);
    // Those behind first: lines are drawn between crowns.
    for (const Vec& at : crowns) {
        // Only the topmost crown, at 282, has a fixed width.
        const float wide = at.z > 270 ? 66.f : make.chance.between(54, 66);
        // Higher crowns are lighter: the share of the second green goes from .05 at 176 to .93 at
        // 282.
        crown(make, at, {wide, wide * .8f, wide * .55f}, mix(leaf, rgb(0x5c9a58), (at.z - 170) / 120), bright, 18,
              4.6f);
    }
    // Three red bands around the trunk. Their radius of 25.5 is just over that of the trunk, which
    // is about 24 at this height.
    for (float z : {62.f, 68.f, 74.f})
        model.tube(
            {{{-3, 0, z}, {25.5f, 0, 0}, {0, 25.5f, 0}, red}, {{-3, 0, z + 3.4f}, {25.5f, 0, 0}, {0, 25.5f, 0}, red}});
    for (int i = 0; i < 26; ++i) {
        const float x = make.chance.between(-140, 140), top = 172 - std::abs(x) * .1f + make.chance.between(-8, 10);
        const Vec from{x, -make.chance.between(30, 62), top};
        // Every fourth ribbon is gold, beginning with the first: 7 of the 26.
        model.limb({{from, 1.7f}, {from + Vec{make.chance.between(-3, 3), 0, -make.chance.between(16, 34)}, 1.9f}},
                   i % 4 ? red : gold, .4f, {0, 1, 0});
    }
    for (float x : {-104.f, -42.f, 50.f, 108.f}) {
        model.limb({{{x, -50, 178}, .8f}, {{x, -50, 148}, .8f}}, darkWood);
        lantern(make, {x, -50, 138}, 1.15f);
    }
    return {58, 58};
}

// Straight and narrow, for avenues and the slopes of hills.
Footprint cedar(Making& make) {
    const float high = make.chance.between(170, 240);
    trunk(make, {{{0, 0, 0}, 8}, {{0, 0, high * .6f}, 5}}, rgb(0x76523f));
    constexpr int tiers = 8;
    // Tiers go from the lowest to the highest. up ends at .875, so with high at 200 the last tier
    // lies at about 179 and is some 10.6 wide. The trunk stops at .6 of the height, where the
    // tiers hide it.
    for (int i = 0; i < tiers; ++i) {
        const float up = float(i) / tiers, wide = 43 * (1 - up * .86f) * make.chance.between(.92f, 1.08f);
        crown(make, {make.chance.between(-3, 3), 0, 34 + (high - 34) * up}, {wide, wide * .8f, 15},
              mix(rgb(0x28604e), rgb(0x3c7c5a), up), rgb(0x93bf7c), 8, 3.8f);
    }
    return {11, 11};
}

Footprint withered(Making& make) {
    const Vec bark = rgb(0x8a7a72);
    const float lean = make.chance.between(-20, 20);
    trunk(make, {{{0, 0, 0}, 11}, {{lean, 0, 48}, 8}, {{lean * .4f, 0, 96}, 5}, {{lean * 1.4f, 0, 142}, 1.5f}}, bark);
    for (int i = 0; i < 9; ++i) {
        // Branches alternate between left and right and start 9 apart, from 46 to 118.
        const float side = i % 2 ? 1.f : -1.f, up = 46 + float(i) * 9;
        const Vec from{lean * .6f, 0, up},
            out{side * make.chance.between(22, 52), make.chance.between(-14, 14), make.chance.between(12, 34)};
        make.model.limb({{from, 4.2f}, {from + out * .55f + Vec{0, 0, 6}, 2.8f}, {from + out, .8f}}, bark);
        // The twig starts at the middle knot of the branch above, so both expressions have to stay
        // the same.
        make.model.limb({{from + out * .55f + Vec{0, 0, 6}, 2}, {from + out * .8f + Vec{side * 4, 0, 26}, .6f}}, bark);
    }
    return {12, 12};
}

// Large leaves that hang over walls.
Footprint banana(Making& make) {
    make.model.limb({{{0, 0, 0}, 8}, {{2, 0, 46}, 6}, {{2, 0, 66}, 4}}, rgb(0x8a9a54), rgb(0xa8c070));
    make.model.group = 6;
    for (int i = 0; i < 10; ++i) {
        const float turn = float(i) * 2.4f, length = make.chance.between(50, 76), rise = make.chance.between(12, 44);
        const Vec out{std::cos(turn), std::sin(turn) * .9f, 0};
        const Vec color = make.shade(rgb(0x4c9458), rgb(0x9fd078));
        // A leaf rises to its highest point a little past the middle and then bends down. With a
        // rise of 40 the tip ends about 5 above the root, with a rise of 12 about 10 below it.
        auto at = [&](float part) {
            return Vec{2, 0, 62} + out * (length * part) + Vec{0, 0, rise * std::sin(part * 2.6f) - part * part * 16};
        };
        make.model.limb({{at(0), 2}, {at(.3f), 10}, {at(.65f), 11.5f}, {at(1), 1}}, color * .88f, color, .16f);
    }
    make.model.group = 0;
    return {10, 10};
}

Footprint willow(Making& make) {
    trunk(make, {{{0, 0, 0}, 11}, {{7, 0, 40}, 8.5f}, {{2, 2, 90}, 7}}, rgb(0x7a6652));
    crown(make, {0, 4, 128}, {46, 38, 26}, rgb(0x7aa850), rgb(0xcde48a), 12, 4);
    // willowTwigs starts its twigs at a fixed height of 138, which lies inside this crown, so the
    // two have to be changed together.
    willowTwigs(make, 62);
    return {13, 13};
}

Footprint pine(Making& make) {
    // The lean is at least 14 to either side, so a pine never stands straight.
    float lean = make.chance.between(14, 26) * (make.chance.next() & 1 ? 1.f : -1.f);
    Vec bark = rgb(0x7c5648);
    trunk(make, {{{0, 0, 0}, 10}, {{lean * .7f, 0, 48}, 7.5f}, {{lean * .2f, 0, 98}, 6}, {{lean * .8f, 0, 150}, 3.5f}},
          bark);
    // Plates change sides on the way up. With a lean of 20 they lie at 44, -32, 40, -12 and 16.
    const Vec plates[] = {
        {lean * 2.2f, -6, 70}, {-lean * 1.6f, 4, 98}, {lean * 2, 6, 122}, {-lean * .6f, -3, 146}, {lean * .8f, 0, 166}};
    float wide = 46;
    for (Vec plate : plates) {
        make.model.limb({{{lean * .4f, 0, plate.z - 14}, 4}, {plate + Vec{0, 0, -5}, 3}}, bark);
        crown(make, plate, {wide, wide * .72f, 12}, rgb(0x2f6a58), rgb(0x86b87a), 10, 4);
        // Each plate is .87 as wide as the one below: 46, 40, 34.8, 30.3 and 26.4.
        wide *= .87f;
    }
    return {12, 12};
}

Footprint bamboo(Making& make) {
    for (int stem = 0; stem < 9; ++stem) {
        const Vec root{make.chance.between(-34, 34), make.chance.between(-24, 24), 0};
        bambooStem(make, root, make.chance.between(130, 205), make.chance.between(-20, 20));
    }
    return {24, 24};
}

}  // namespace

// kindOf keeps references into this table, so it has to outlive the call.
const Kinds& trees() {
    static const Kinds all = {
        {"tree", {tree}},
        {"peach", {peach}},
        {"plum", {plum}},
        {"maple", {maple}},
        {"ginkgo", {ginkgo}},
        {"willow", {willow}},
        {"great-tree", {greatTree}},
        {"pine", {pine}},
        {"cedar", {cedar}},
        {"bamboo", {bamboo}},
        {"withered", {withered}},
        {"banana", {banana}},
    };
    return all;
}

}  // namespace drawing
