/*
 * Builds the crane for one moment of an action out of tubes, limbs and balls. The action and its
 * part first become three values: the beat of the wings, the reach of the neck and the height of
 * the body. The shapes then hang on the body's middle, directly or through chest, head and
 * shoulders, so moving the middle moves the whole bird. Lengths are those of a crane of size 1,
 * and the model's scale does the rest.
 */
#include "Crane.h"

namespace drawing {

void Crane::pose(Model& model, int action, float part) const {
    const Vec white = rgb(0xfbfaf4), gray = rgb(0xdbe3e6), black = rgb(0x2e3340), gold = rgb(0xe0ac48);
    float turn = 2 * pi * part, flap = std::sin(turn), forward = action == action::walk ? 1 : .3f;
    // Starts from 0 and peaks at part .5, where 1.6 puts the head 27.8 ahead of the chest and 22
    // above it; standing has 17.4 and 28.5.
    if (action == action::attack) forward = 1.6f * std::sin(pi * part);
    if (action == action::attacked) forward = -.4f;
    Vec middle{0, 0, (action == action::die ? 50 - 26 * part : 50) - flap * 2};
    model.scale = size_;
    std::vector<Model::Ring> rings;
    for (int i = 0; i <= 12; ++i) {
        // At both ends the sine is 0 or, by rounding, just below it, which would give the root of
        // a negative number. The floor of .003 leaves a blunt end about .66 wide.
        float along = float(i) / 12, wide = 12 * std::sqrt(std::max(.003f, std::sin(along * pi)));
        rings.push_back(
            {middle + Vec{0, (along - .5f) * 52, (along - .5f) * 7}, {wide, 0, 0}, {0, 0, wide * .92f}, white});
    }
    model.tube(rings);
    Vec chest = middle + Vec{0, 22, 5}, head = chest + Vec{0, 15 + forward * 8, 30 - forward * 5};
    model.limb({{chest, 6}, {chest + Vec{0, 11, 6}, 4.2f}, {mix(chest, head, .6f) + Vec{0, 5, 3}, 3.3f}, {head, 3.6f}},
               white, black);
    model.ball(head, Vec{5, 5.8f, 5}, white);
    model.ball(head + Vec{0, .4f, 3.2f}, Vec{3.8f, 4.2f, 2.8f}, rgb(0xd8403a));
    model.limb({{head + Vec{0, 4, -.5f}, 2}, {head + Vec{0, 17, -4}, .5f}}, gold);
    for (float side : {-1.f, 1.f}) {
        // Both switches stay as they are set, so they must go back on before the wings.
        model.lined = model.lit = false;
        model.ball(head + Vec{side * 4.4f, 2.4f, .6f}, Vec{1, 1.3f, 1.4f}, black);
        model.lined = model.lit = true;
        // Wings: an arm, and feathers in two rows that bend against the stroke.
        Vec shoulder = middle + Vec{side * 9, 10, 6}, elbow = shoulder + Vec{side * 20, 2, 5 + flap * 13},
            tip = elbow + Vec{side * 23, -6, -3 + flap * 15};
        model.limb({{shoulder, 5}, {elbow, 4}, {tip, 2}}, white);
        for (int i = 0; i < 15; ++i) {
            float at = float(i) / 14;
            // The first half of the row sits on the upper arm, the second on the lower; both give
            // the elbow at .5, so there is no gap.
            Vec from = at < .5f ? mix(shoulder, elbow, at * 2) : mix(elbow, tip, at * 2 - 1);
            Vec out = Vec{side * at * 16, -29 + at * 5, -flap * (3 + at * 7)};
            model.limb({{from, 2}, {from + out * .6f, 4.4f}, {from + out, 1.2f}}, white,
                       i % 2 ? black : mix(black, gray, .25f), .3f);
            model.limb({{from + Vec{0, 0, 1}, 2}, {from + out * .5f + Vec{0, 0, 1.6f}, 3.6f}}, white, gray, .3f);
        }
        model.limb({{middle + Vec{side * 4, -14, -8}, 2.6f},
                    {middle + Vec{side * 4, -28, -17 + flap}, 1.7f},
                    {middle + Vec{side * 4, -46, -21 + flap * 2}, 1.3f},
                    {middle + Vec{side * 4, -52, -20}, 2}},
                   black);
    }
    for (int i = -3; i <= 3; ++i)
        model.limb({{middle + Vec{float(i), -22, 0}, 3},
                    {middle + Vec{float(i) * 3.4f, -41, -4}, 3.6f},
                    {middle + Vec{float(i) * 4, -47, -7}, .8f}},
                   white, black, .4f);
    // The body is at most 12 wide here, so the band's 13 to 13.6 keep it outside the white.
    model.tube({{middle + Vec{0, -9, 3}, {13, 0, 0}, {0, 0, 12}, gold},
                {middle + Vec{0, -7, 3.3f}, {13.6f, 0, 0}, {0, 0, 12.4f}, rgb(0x2f8f80)},
                {middle + Vec{0, 5, 4.6f}, {13.6f, 0, 0}, {0, 0, 12.4f}, rgb(0x2f8f80)},
                {middle + Vec{0, 7, 5}, {13, 0, 0}, {0, 0, 12}, gold}});
}

}  // namespace drawing
