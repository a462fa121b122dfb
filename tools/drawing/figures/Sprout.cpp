/*
 * Builds a mushroom for one moment of an action. pose() first turns the action into three numbers,
 * hop, squash and lean, then makes hands, stem, cap and spots from them, and at last tips and
 * lifts the whole. The face comes from grumble() and is painted on the stem.
 */
#include "Sprout.h"

#include <algorithm>

#include "Marks.h"

namespace drawing {

namespace {

// It does not like to be trodden on.
Marks grumble(int action, float part) {
    const Vec dark = rgb(0x33262e);
    Marks marks;
    marks.both({10, -5.5f, 3.2f, 2, rgb(0xf3a08c), 0, 0, .9f, true});
    if (action == action::die) {
        marks.both({6, 0, 3, .8f, dark, 0, 1});
        marks.both({6, 0, 3, .8f, dark, 0, -1});
    } else if (action == action::attacked) {
        marks.both({6, 1, 2.8f, .8f, dark, 0, .5f});
        marks.both({6, -1, 2.8f, .8f, dark, 0, -.5f});
    } else if (action == action::stand && part > .7f) {
        // The eyes close late in the loop: of four frames, at 0, .25, .5 and .75, only the last
        // has them shut.
        marks.both({6, 0, 2.8f, .8f, dark, .1f});
    } else {
        marks.both({6, 0, 2.5f, 3.5f, dark});
        // Both lights are shifted the same way, to -5.2 and 6.8, and so are no mirror images.
        for (float side : {-1.f, 1.f}) marks.put({side * 6 + .8f, 1.4f, .9f, 1.1f, {1, 1, 1}});
    }
    const bool angry = action == action::attack;
    marks.both({6, angry ? 3.6f : 4.6f, 3.4f, 1, dark, 0, angry ? .5f : .25f});
    marks.put({0, -5.5f, angry ? 3.f : 2.f, angry ? 2.2f : .7f, rgb(0x9a3c3c), angry ? 0 : -.1f});
    if (angry)
        for (float side : {-1.f, 1.f}) marks.put({side * 1.3f, -4, .7f, .9f, {1, 1, 1}});
    return marks;
}

}  // namespace

void Sprout::pose(Model& model, int action, float part) const {
    const Vec stem = rgb(0xf8ead0);
    float turn = 2 * pi * part, hop = 0, squash = 1 + std::sin(turn) * .03f, lean = 0;
    if (action == action::walk) {
        // Only the first half of the cycle is in the air; in the second the sine is negative and
        // the body is pressed flat.
        hop = std::max(0.f, std::sin(turn)) * 13;
        squash = 1 + std::sin(turn) * .14f;
    } else if (action == action::attack) {
        lean = part < .35f ? -part : part < .75f ? .6f : .15f;
        hop = part > .3f && part < .7f ? 8 : 0;
        squash = part < .35f ? .82f : 1.12f;
    } else if (action == action::attacked) {
        squash = .8f + .12f * part;
        lean = -.25f;
    }
    model.scale = size_;
    auto high = [&](float z) { return 5 + z * squash; };
    // What is lost in height is gained in width, so the volume stays: a squash of .82 makes it
    // about 1.10 times as wide.
    float wide = 1 / std::sqrt(squash);
    auto ring = [&](float z, float radius, Vec color) {
        return Model::Ring{{0, 0, high(z)}, {radius * wide, 0, 0}, {0, radius * wide, 0}, color};
    };
    for (float side : {-1.f, 1.f}) {
        model.ball({side * 7, 2, 4}, Vec{5.4f, 7, 4}, rgb(0xc98a5a));
        model.limb({{{side * 12, 2, high(15)}, 3.6f}, {{side * 18, 6 + lean * 12, high(13 + hop * .5f)}, 3.4f}}, stem);
    }
    // Must stay right before the stem, which is the part that gets the face.
    model.paintNext(grumble(action, part).on(14 * wide));
    model.tube(
        {ring(0, 9, stem * .92f), ring(4, 15, stem), ring(14, 15.5f, stem), ring(26, 13, stem), ring(36, 9, stem)});
    model.tube({ring(32, 11, stem * .88f), ring(31, 19, stem * .95f), ring(32.5f, 22.5f, cap_ * .9f),
                ring(38, 22, cap_), ring(46, 17, cap_), ring(52, 9, mix(cap_, {1, 1, .9f}, .12f)), ring(54, 1, cap_)});
    // Five spots low on the cap and four higher up. Steps of 2.4 radians, about 137 degrees, keep
    // them from lining up.
    for (int i = 0; i < 9; ++i) {
        float around = 2.4f * float(i), up = i < 5 ? 40 : 48, out = i < 5 ? 20.5f : 13.5f;
        model.ball({std::cos(around) * out * wide, std::sin(around) * out * wide, high(up)}, i < 5 ? 4.2f : 3.2f,
                   rgb(0xfff4dc));
    }
    // A little one that would rather stay up there.
    Vec seat{-10 * wide, -4, high(50)};
    model.limb({{seat, 2.6f}, {seat + Vec{-1, 0, 7}, 2.4f}}, stem);
    model.tube({{seat + Vec{-1, 0, 6}, {6, 0, 0}, {0, 6, 0}, cap_ * .9f},
                {seat + Vec{-1, 0, 9}, {5.4f, 0, 0}, {0, 5.4f, 0}, mix(cap_, rgb(0xffb060), .4f)},
                {seat + Vec{-1, 0, 13}, {1, 0, 0}, {0, 1, 0}, cap_}});
    if (lean != 0) model.tip(-lean);
    // Falls about a point behind the feet and is down at part .625, where the min takes hold.
    // Pivot and hop are multiplied by size_ by hand.
    if (action == action::die) model.tip(std::min(1.f, part * 1.6f) * 1.45f, {0, -10 * size_, 0});
    if (hop > 0) model.lift(hop * size_);
}

}  // namespace drawing
