/*
 * Builds a crab for one moment of an action. Action and part first set a few numbers, namely
 * crouch, reach, raise and how far the claws are open; legs, claws, shell, eyes and hat are then
 * placed from these and from the height of the shell. Dying has no shapes of its own: the finished
 * crab is turned over at the end.
 */
#include "Crab.h"

#include <algorithm>

namespace drawing {

void Crab::pose(Model& model, int action, float part) const {
    const Vec belly = rgb(0xffdcb0), dark = rgb(0x33262e);
    const float turn = 2 * pi * part;
    float crouch = std::sin(turn) * 1.4f, snap = .35f + .2f * std::sin(turn), reach = 0, raise = 0;
    if (action == action::attack) {
        // The blow: claws draw back to -3.2 and rise to 19.2 until part .4, then jump to 20 ahead
        // and down to 2, and from .8 on ease off. They snap shut at .5, just after landing.
        reach = part < .4f ? -8 * part : part < .8f ? 20 : 6;
        raise = part < .4f ? 24 * part * 2 : part < .8f ? 2 : 8;
        snap = part < .5f ? .9f : .05f;
    } else if (action == action::attacked) {
        crouch = -6 + part * 4;
        raise = 10;
    }
    const float high = 24 + crouch;
    model.scale = size_;

    for (float side : {-1.f, 1.f}) {
        for (int i = 0; i < 4; ++i) {
            // Each leg has its own phase, and the two sides are 2 radians apart. The foot leaves
            // the ground only while `step` is positive, and as its height ignores `high`, it stays
            // put when the shell crouches.
            float step = action == action::walk ? std::sin(turn + float(i) * 1.7f + side) : 0,
                  along = 10 - float(i) * 10;
            Vec foot{side * (52 - float(i % 3) * 3), along * 1.7f + step * 7, std::max(0.f, step) * 7 + 2};
            model.limb({{{side * 22, along, high - 4}, 4.4f},
                        {{side * 40, along * 1.35f, high + 11}, 4},
                        {{side * 50, along * 1.6f, high - 4}, 3.2f},
                        {foot, 1.6f}},
                       shell_ * .92f, rgb(0x6a2a2c));
        }
        // The claw: an arm and two jaws. The right one is for breaking things.
        const float big = side > 0 ? 1.45f : .95f;
        Vec elbow{side * 42, 26, high + 2 + raise * .5f}, hand{side * 26, 44 + reach, high + 4 + raise};
        model.limb({{{side * 24, 16, high}, 6}, {elbow, 5.5f}, {hand, 6.5f}}, shell_);
        model.ball(hand + Vec{0, 5, 0}, Vec{10, 12, 9} * big, mix(shell_, rgb(0xffb060), .25f));
        // `snap` spreads the jaws: at .05 the tips are 1.45 off the middle and almost meet, at .9
        // they are 9.1 off, each times `big`.
        for (float jaw : {-1.f, 1.f})
            model.limb({{hand + Vec{jaw * 4, 12, 0} * big, 6 * big},
                        {hand + Vec{jaw * (7 + 6 * snap), 21, 1} * big, 4.6f * big},
                        {hand + Vec{jaw * (1 + 9 * snap), 31, 2} * big, 1.2f}},
                       mix(shell_, rgb(0xffb060), .25f), rgb(0xfff0d8));
    }

    auto ring = [&](float z, float size, Vec color) {
        return Model::Ring{{0, -2, high + z}, {34 * size, 0, 0}, {0, 25 * size, 0}, color};
    };
    model.tube({ring(-10, .5f, belly), ring(-6, .9f, belly), ring(0, 1.04f, shell_ * .9f), ring(7, .98f, shell_),
                ring(14, .72f, mix(shell_, rgb(0xffb060), .2f)), ring(17, .3f, mix(shell_, rgb(0xffb060), .35f))});
    for (int i = 0; i < 7; ++i) {
        // Steps of 2.4 radians, close to the golden angle, scatter the seven knobs without lining
        // them up.
        float around = 2.4f * float(i);
        model.ball({std::cos(around) * 17, std::sin(around) * 11 - 3, high + 13}, 3.4f, rgb(0xffe0a0));
    }
    for (float side : {-1.f, 1.f}) {
        model.limb({{{side * 8, 20, high + 4}, 2.2f}, {{side * 10, 25, high + 17}, 2}}, shell_);
        model.ball({side * 10, 26, high + 20}, 4.4f, {1, 1, .96f});
        // Eyes go without outline and shading. Both switches stay with the model, so they are set
        // back before the lids.
        model.lined = model.lit = false;
        bool shut = action == action::die || action == action::attacked;
        model.ball({side * 10, 29.5f, high + 20}, Vec{2.4f, 1.4f, shut ? .7f : 2.8f}, dark);
        model.ball({side * 6, 22.5f, high - 2}, Vec{3, 1.2f, .9f}, dark);
        model.lined = model.lit = true;
        // Heavy lids: it has been woken.
        model.limb({{{side * 5.5f, 28, high + 21.5f}, 1.7f}, {{side * 14, 27, high + 25.5f}, 1.7f}}, shell_ * .7f);
    }
    // Some fisherman misses his hat.
    const Vec hat{-9, -8, high + 17}, straw = rgb(0xdcb56a);
    model.tube({{hat, {15, 0, 3}, {0, 14, 0}, rgb(0xa87c3c)},
                {hat + Vec{0, 0, 1}, {15, 0, 3}, {0, 14, 0}, straw},
                {hat + Vec{-1, 0, 6}, {8, 0, 1.6f}, {0, 7.6f, 0}, straw},
                {hat + Vec{-2.4f, 0, 12}, {.6f, 0, 0}, {0, .6f, 0}, rgb(0xa87c3c)}},
               {20, .02f, 0});
    if (action == action::die) {
        // Fully over at part .67, by 2.9 radians, about 166 degrees. Tip and lift take size_ by
        // hand, unlike the coordinates above.
        float over = std::min(1.f, part * 1.5f);
        model.tip(over * 2.9f, {0, 0, 22 * size_});
        model.lift(-over * 4 * size_);
    }
}

}  // namespace drawing
