/*
 * Builds a rod, line and float for the moment `part` of an action, adding ripples while the float
 * is on the water and a fish once one is caught. The action settles the rod's slope and the
 * float's place; the tip follows from the slope, and the line sags between tip and float. `lined`
 * and `lit` are off for line and ripples and must be on again before the float.
 */
#include "FishingRod.h"

#include <algorithm>

namespace drawing {

void FishingRod::pose(Model& model, int action, float part) const {
    const Vec bamboo = rgb(0xc9a25a), hand{9, 12, 26};
    const float turn = 2 * pi * part;
    float lift = .3f, dip = std::sin(turn) * .8f, away = 112;  // the rod's slope, the float's depth and distance
    bool fish = false, onWater = true;
    switch (action) {
        case nibbling:
            dip = -3 - 3 * std::sin(turn);
            lift = .26f + .03f * std::sin(turn);
            break;
        case caught:
            lift = .75f + .05f * std::sin(turn);
            fish = true;
            onWater = false;
            break;
        case lost:
            lift = .7f;
            onWater = false;
            break;
        case casting:
            // The rod swings up from .4 to 1.4 in the first quarter, whips down to .28 at .6 and
            // then rests at .3, just as the float meets the water.
            lift = part < .25f ? .4f + part * 4 : part < .6f ? 1.4f - (part - .25f) * 3.2f : .3f;
            away = 60 + 52 * smooth(.3f, .62f, part);
            onWater = part > .6f;
            break;
        default:
            break;
    }
    const Vec way{0, std::cos(lift), std::sin(lift)}, tip = hand + way * 72;
    model.limb({{hand - way * 12, 1.7f}, {hand + way * 30, 1.2f}, {tip + Vec{0, 3, -2}, .6f}}, bamboo * .85f, bamboo);

    Vec end =
        onWater ? Vec{9, away, dip} : Vec{9 + std::sin(turn) * 5, tip.y + 5, tip.z - (action == casting ? 14 : 38)};
    model.lined = model.lit = false;
    Vec sag = (tip + end) * .5f + Vec{0, 0, onWater ? -7.f : 0};
    model.limb({{tip, .35f}, {sag, .35f}, {end, .35f}}, rgb(0xf2f6f0));
    if (onWater) {
        for (int i = 0; i < 2; ++i) {
            // The ripples are half a cycle apart: radii 4 and 9.5 at part 0, exchanged at .5, so
            // the loop shows no seam.
            float out = 4 + 11 * std::fmod(part + float(i) * .5f, 1.f) * (action == nibbling ? 1.5f : 1);
            std::vector<Model::Knot> ring;
            for (int j = 0; j <= 14; ++j)
                ring.push_back(
                    {end + Vec{std::cos(float(j) * pi / 7) * out, std::sin(float(j) * pi / 7) * out, -dip}, .5f});
            model.limb(ring, rgb(0xe4f8fa));
        }
    }
    model.lined = model.lit = true;
    model.ball(end + Vec{0, 0, 3}, {2.4f, 2.4f, 3.4f}, rgb(0xe8402c));
    model.ball(end, {2.6f, 2.6f, 2.4f}, rgb(0xfff6e6));
    if (!fish) return;
    // The swing grows from .3 of this near the mouth to 2.4 at the tail fin, so the fish wriggles
    // while its mouth stays on the line.
    float bend = std::sin(turn * 2) * 5;
    Vec mouth = end - Vec{0, 0, 6};
    model.limb({{mouth, 2},
                {mouth - Vec{bend * .3f, 0, 8}, 5.4f},
                {mouth - Vec{bend, 0, 17}, 3.4f},
                {mouth - Vec{bend * 1.8f, 0, 24}, 1.4f}},
               rgb(0xf0a040), rgb(0xfff0c8), .5f, {0, 1, 0});
    model.limb({{mouth - Vec{bend * 1.8f, 0, 23}, 1.4f}, {mouth - Vec{bend * 2.4f - 5, 0, 30}, 2.6f}}, rgb(0xe8703c),
               .3f, {0, 1, 0});
    model.limb({{mouth - Vec{bend * 1.8f, 0, 23}, 1.4f}, {mouth - Vec{bend * 2.4f + 5, 0, 30}, 2.6f}}, rgb(0xe8703c),
               .3f, {0, 1, 0});
}

}  // namespace drawing
