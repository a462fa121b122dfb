/*
 * Builds rocks, hills and carved stone things out of tubes, balls, boxes and limbs. addScenery
 * finds a builder through the table at the end and calls it with a Making, which holds the model
 * to draw into and the source of chance. The builder returns the half sides of the ground it
 * blocks, before scaling. Switches such as lined and lit live on the shared model and stay as they
 * are set, so a builder that changes one puts it back before it goes on.
 */
#include "Making.h"

#include <algorithm>

namespace drawing {

// Stacks five rings from the ground up. `at` is the middle of the foot and radii.z the whole
// height, not half of it: with a foot at -2 and a height of 34 the rings lie at -2, 8.2, 19.1,
// 27.9 and 32. The sideways shift grows with the height, so the foot stays in place while the top
// leans by up to a quarter of radii.x.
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

namespace {

Footprint rock(Making& make) {
    Vec gray = mix(rgb(0x8f9a9c), rgb(0xa89c8c), make.chance.upTo(1));
    // The feet lie a little below 0, so that no gap shows between stone and ground.
    stone(make, {0, 0, -2}, {28, 22, 34}, gray);
    stone(make, {-24, -6, -2}, {15, 13, 17}, gray * .95f);
    stone(make, {19, -13, -2}, {11, 10, 11}, gray * 1.04f);
    make.model.lined = false;
    // Moss only on the near side: y points away from the viewer, so these negative values lie in
    // front.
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
    // One column of ten rings. The girth falls from 1.05 to .6 of `wide`, and the last ring is cut
    // to .35 of that: a column 74 wide ends at about 15.5, before chance changes it. The crown set
    // on top covers this blunt end.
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
        // Three tufts cling to the near face, between a fifth and four fifths of the way up.
        for (int i = 0; i < 3; ++i)
            crown(make,
                  at + Vec{make.chance.between(-.7f, .7f) * wide, -wide * .62f, height * make.chance.between(.2f, .8f)},
                  {17, 12, 8}, rgb(0x44806a), rgb(0x92ba80), 6, 3.6f);
    };
    // The tall column stands at the back and the lower two come forward, so they overlap it
    // without hiding its top. With high at 300 they reach 174 and 126 above their feet.
    column({0, 10, -6}, 74, high);
    column({-68, -8, -6}, 46, high * .58f);
    column({62, -22, -6}, 52, high * .42f);
    return {86, 66, true};
}

// Fallen blocks with moss in their joints.
Footprint boulders(Making& make) {
    const Vec gray = make.shade(rgb(0x8b9896), rgb(0xa59c8e));
    // Each stone gets its own shade of the one gray, which keeps neighbours apart where they
    // touch.
    stone(make, {-4, 12, -3}, {42, 32, 58}, gray);
    stone(make, {38, -2, -3}, {26, 22, 34}, gray * .95f);
    stone(make, {-42, -6, -3}, {24, 20, 27}, gray * 1.03f);
    stone(make, {8, -28, -2}, {17, 13, 14}, gray * .98f);
    // The moss sits just under the top of its block: the large one ends at -3 + 58 = 55, the next
    // one at 31. If a stone changes its height, its moss has to follow.
    crown(make, {-8, 10, 52}, {22, 17, 6}, rgb(0x4c8458), rgb(0x9cc078), 6, 3.4f);
    crown(make, {36, -6, 29}, {13, 10, 4}, rgb(0x4c8458), rgb(0x9cc078), 4, 3);
    return {44, 34, true};
}

// A tablet on the back of a tortoise.
Footprint stele(Making& make) {
    Model& model = make.model;
    model.ball({0, -2, 7}, {21, 27, 12}, granite * .9f);
    model.ball({0, -30, 11}, {7, 9, 7}, granite * .95f);
    for (float x : {-1.f, 1.f})
        for (float y : {-19.f, 15.f}) model.ball({x * 19, y, 3}, {7, 7, 5}, granite * .85f);
    // The slab is 4.5 deep to either side of y 2, so its face lies at -2.5. The marks below are
    // centred at -2.8 to stand out from it.
    model.box({0, 2, 58}, {17, 0, 0}, {0, 4.5f, 0}, {0, 0, 42}, granite);
    model.box({0, 2, 102}, {20, 0, 0}, {0, 6, 0}, {0, 0, 6}, granite * 1.05f);
    model.lined = false;
    // Three columns of six marks, from 86 down to 36. Their uneven sizes make them look like
    // writing.
    for (int column = -1; column <= 1; ++column)
        for (int i = 0; i < 6; ++i)
            model.box({float(column) * 9, -2.8f, 86 - float(i) * 10}, {make.chance.between(1.6f, 3), 0, 0}, {0, .5f, 0},
                      {0, 0, make.chance.between(1.6f, 3.2f)}, rgb(0x9a3a34));
    model.lined = true;
    return {22, 26, true};
}

// What is left of a colonnade.
Footprint pillar(Making& make) {
    Model& model = make.model;
    const float high = make.chance.between(50, 130);
    model.box({0, 0, 6}, {21, 0, 0}, {0, 21, 0}, {0, 0, 8}, granite * .88f);
    // All rings share one axis and differ only in height and radius.
    auto girth = [&](float z, float r) { return Model::Ring{{0, 0, z}, {r, 0, 0}, {0, r, 0}, granite}; };
    model.tube({girth(13, 15), girth(high * .5f, 13.5f), girth(high - 6, 13), girth(high + 5, 7)}, {9, .06f, 0});
    // A dragon winds around it.
    std::vector<Knot> body;
    // The body circles at radius 14, about the surface of the column, so half of its thickness of
    // 3.8 shows. One full turn takes 2 * pi * 13, about 82 in height. A column 50 high gets four
    // knots, at 18, 24, 30 and 36.
    for (float z = 18; z < high - 8; z += 6) body.push_back({{std::cos(z / 13) * 14, std::sin(z / 13) * 14, z}, 3.8f});
    if (body.size() > 2) model.limb(body, rgb(0x8fa89c), rgb(0xa8bfae));
    stone(make, {27, -17, -2}, {13, 10, 12}, granite * .92f);
    crown(make, {-14, -17, 3}, {13, 9, 6}, rgb(0x4c8458), rgb(0x92ba70), 4, 3);
    return {21, 21, true};
}

// A lion that guards what is behind it.
Footprint lion(Making& make) {
    Model& model = make.model;
    const Vec pale = rgb(0xc6c2b4);
    model.box({0, 0, 9}, {17, 0, 0}, {0, 22, 0}, {0, 0, 10}, granite * .9f);
    model.box({0, 0, 20}, {15, 0, 0}, {0, 20, 0}, {0, 0, 2}, granite);
    model.ball({0, 8, 31}, {11, 12, 12}, pale * .95f);
    model.limb({{{0, 6, 32}, 10}, {{0, -5, 48}, 9}}, pale);
    for (float x : {-1.f, 1.f}) {
        model.limb({{{x * 7, -9, 44}, 4.4f}, {{x * 7, -13, 24}, 4}}, pale);
        model.ball({x * 7, -15, 24}, {4, 5, 3}, pale);
    }
    model.ball({0, -8, 58}, {11, 10, 10.5f}, pale);
    // The mane is an upright circle of twelve balls. It lies at y -6, behind the middle of the
    // head at -8, so that the face stays free.
    for (int i = 0; i < 12; ++i) {
        const float turn = 2 * pi / 12 * float(i);
        model.ball({std::cos(turn) * 10.5f, -6, 59 + std::sin(turn) * 10}, 4, pale * .9f);
    }
    model.ball({0, -17, 54}, {6, 4, 4.5f}, pale * 1.05f);
    for (float x : {-1.f, 1.f}) model.ball({x * 4.4f, -17, 60}, 1.7f, rgb(0x3a3430));
    // stopsSkills keeps its default here, so a lion blocks the ground but not skills.
    return {17, 22};
}

// The one that the valley holds: it rises from the ground, turned to stone, chained.
Footprint dragon(Making& make) {
    Model& model = make.model;
    const Vec scale = rgb(0x7f9c94), belly = rgb(0xb8c4ac);
    // Scales on the side that one sees, moss where rain stays.
    auto cover = [&](const std::vector<Knot>& path) {
        model.lined = false;
        // The direction at a knot comes from its two neighbours, so the first and the last knot
        // get no scales. Knots below the ground are left out as well.
        for (size_t i = 1; i + 1 < path.size(); ++i) {
            const Knot& knot = path[i];
            if (knot.at.z < 0) continue;
            // `up` is square to both the path and the line of sight. Together with the direction
            // to the viewer it spans the half of the body that can be seen.
            const Vec along = (path[i + 1].at - path[i - 1].at).unit(), up = Vec{0, -1, 0}.cross(along).unit();
            for (int row = -2; row <= 2; ++row)
                for (float half : {0.f, .5f}) {
                    // Five rows, each with a second scale half a row further around and .4 of the
                    // radius further along, so the scales are staggered. The angles run from -.96
                    // to 1.2, which stays on the near side.
                    const float turn = (float(row) + half) * .48f;
                    const Vec out = Vec{0, -1, 0} * std::cos(turn) + up * std::sin(turn);
                    const Vec at = knot.at + along * (half * knot.radius * .8f) + out * (knot.radius * .95f);
                    model.ball(at, knot.radius * .2f, scale * make.chance.between(.86f, 1.14f));
                }
        }
        model.lined = true;
        const Knot& top = path[path.size() / 2];
        if (make.chance.next() & 1)
            crown(make, top.at + Vec{0, -3, top.radius}, {top.radius * 1.2f, top.radius * .7f, 4}, rgb(0x5c8a54),
                  rgb(0xa4c078), 4, 3);
    };
    // Half a circle that rises at x - half and goes down at x + half. Both ends lie at -12, under
    // the ground, so the body seems to pass through the earth. The y term brings the top 16 nearer
    // to the viewer than the ends.
    auto coil = [&](float x, float half, float high, float thick) {
        std::vector<Knot> path;
        for (int i = 0; i <= 14; ++i) {
            const float turn = pi * float(i) / 14;
            path.push_back({{x - std::cos(turn) * half, std::cos(turn * 2) * 8, std::sin(turn) * high - 12}, thick});
        }
        model.limb(path, scale * .92f, scale);
        cover(path);
        // Spines start inside the body, at .8 of its thickness, so that no gap shows at their
        // root.
        for (const Knot& knot : path) {
            if (knot.at.z < 4) continue;
            model.limb({{knot.at + Vec{0, 0, thick * .8f}, 5}, {knot.at + Vec{5, 0, thick + 12}, .8f}}, rgb(0x547068));
        }
    };
    coil(142, 44, 62, 15);
    coil(34, 56, 104, 21);
    // The neck and the head, which looks to the lower left.
    std::vector<Knot> neck;
    // The sine bends the neck to the left, furthest near the middle at about x -100, and brings it
    // back to -71 at the top. The radius falls from 25 to 17.
    for (int i = 0; i <= 12; ++i) {
        const float part = float(i) / 12;
        neck.push_back({{-66 - std::sin(part * 3) * 34, -part * 22, -10 + 172 * part}, 25 - part * 8});
    }
    model.limb(neck, scale * .92f, scale);
    cover(neck);
    // Starts at 1, since knot 0 lies at -10, under the ground.
    for (int i = 1; i <= 12; ++i) {
        model.limb({{neck[size_t(i)].at + Vec{13, 4, 0}, 5}, {neck[size_t(i)].at + Vec{30, 8, 8}, .8f}}, rgb(0x547068));
        model.ball(neck[size_t(i)].at + Vec{-7, -9, 0}, {15 - float(i) * .4f, 10, 7}, belly);
    }
    // Everything on the head is placed relative to this point, so the head can be moved by this
    // line alone.
    const Vec head = neck.back().at + Vec{-8, -6, 12};
    model.ball(head, {25, 20, 17}, scale);
    model.limb({{head + Vec{-10, -4, -2}, 14}, {head + Vec{-46, -14, -9}, 10}}, scale, scale * 1.05f);
    model.limb({{head + Vec{-8, -4, -14}, 8}, {head + Vec{-38, -12, -24}, 5}}, belly);
    model.ball(head + Vec{-50, -16, -4}, {8, 8, 7}, scale * 1.08f);
    // The head looks to the left, so its two sides differ in y and not in x.
    for (float side : {-1.f, 1.f}) {
        const Vec brow = head + Vec{-8, side * 13 - 3, 11};
        model.limb({{brow, 5}, {brow + Vec{20, side * 6, 26}, 3.6f}, {brow + Vec{44, side * 10, 34}, 1}},
                   rgb(0xd8cca4));
        model.limb({{head + Vec{-50, side * 8 - 16, -6}, 1.5f},
                    {head + Vec{-74, side * 20 - 14, -18}, 1.2f},
                    {head + Vec{-88, side * 24 - 14, 4}, .5f}},
                   belly);
        for (int i = 0; i < 4; ++i)
            model.limb({{head + Vec{12, side * 12, 4 - float(i) * 6}, 5},
                        {head + Vec{36 + float(i % 2) * 7, side * 22, 8 - float(i) * 11}, .8f}},
                       rgb(0x6a8a7c));
    }
    model.lit = false;
    model.ball(head + Vec{-16, -19, 5}, {4.6f, 3, 3.4f}, rgb(0xffd868));
    model.lit = true;
    // The ground broke where it came through.
    for (float x : {-66.f, -22.f, 90.f, 98.f, 186.f})
        for (int i = 0; i < 6; ++i) {
            // The five places are where the body meets the ground: the neck at -66, the large coil
            // at 34 - 56 and 34 + 56, the small one at 142 - 44 and 142 + 44. They have to move
            // with the coils.
            const float size = make.chance.between(5, 11);
            stone(make, {x + make.chance.between(-27, 27), make.chance.between(-30, -15), -2},
                  {size, size * .8f, size * .9f}, granite * make.chance.between(.78f, .95f));
        }
    // Chains from its neck and its back to the ground.
    auto chain = [&](Vec from, Vec to) {
        // The ends must be at least 11 apart, or links is 0 and the division below has no result.
        // The last chain is about 137 long, which gives 12 steps and 13 links.
        const int links = int((to - from).length() / 11);
        for (int i = 0; i <= links; ++i) {
            const float part = float(i) / float(links);
            // The sine lets the chain sag by 14 in the middle and by nothing at its ends.
            const Vec at = mix(from, to, part) + Vec{0, 0, -std::sin(part * pi) * 14},
                      along = (to - from).unit() * 7.4f;
            // A link is 14.8 long and the next begins about 11 further on, so they overlap. Every
            // other one is turned upright, as in a real chain.
            ring(model, at, along, i % 2 ? Vec{0, 0, 4.4f} : Vec{0, 4.4f, 0}, 2, rgb(0x6c6460));
        }
        model.box(to, {9, 0, 0}, {0, 9, 0}, {0, 0, 7}, granite * .8f);
    };
    chain(neck[7].at + Vec{-4, -16, 0}, {-142, -92, 4});
    chain(neck[6].at + Vec{10, -14, 0}, {6, -112, 4});
    // This start is written out by hand and lies on the top of the large coil, so it has to change
    // with it.
    chain({40, -18, 88}, {116, -96, 4});
    return {66, 92, true};
}

}  // namespace

// The table is made at the first call and then kept, because kindOf hands out references into it.
const Kinds& stones() {
    static const Kinds all = {
        {"rock", {rock}},       {"peak", {peak}},           {"boulders", {boulders}}, {"stele", {stele, true}},
        {"lion", {lion, true}}, {"pillar", {pillar, true}}, {"dragon", {dragon}},
    };
    return all;
}

}  // namespace drawing
