/*
 * Paints missiles in flight onto a Glow sheet, in the colours of a Dye and at the moment given by
 * part, which runs from 0 to 1. Each painter collects shapes in a Heat that reaches the sheet when
 * it is poured, so a shape has to be added before that call. Y grows downward. Callers reach the
 * painters through the map at the end.
 */
#include "Missiles.h"

#include <cmath>

#include "Chance.h"
#include "Debris.h"
#include "Heat.h"

namespace drawing {

namespace {

// Missiles point up, the client turns them.
void fireball(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({0, 6, 0}, 32, dye.color, .4f);
    Heat heat(sheet);
    heat.streak({std::sin(part * 2 * pi) * 5, 66, 0}, {0, 4, 0}, 17, .95f);
    heat.streak({-9, 44 + part * 8, 0}, {-5, 6, 0}, 9, .6f);
    heat.streak({10, 52 - part * 8, 0}, {5, 6, 0}, 9, .6f);
    heat.erode(.42f, 8, 3, -part * 48);
    heat.spot({0, -1, 0}, 17, 1.3f);
    heat.pour(sheet, dye);
    // The four bits start 13 apart and fmod wraps them at 52, so the tail stays evenly filled. At
    // part .5 the last is at 39 + 26 = 65, wraps to 13 and is drawn at 37.
    for (int i = 0; i < 4; ++i)
        bit(sheet, dye.bits,
            {std::sin(float(i) * 2.2f + part * 6) * 13, 24 + std::fmod(float(i) * 13 + part * 52, 52.f), 0}, 2.6f,
            float(i), dye, .8f);
}

void flyingSword(Glow& sheet, float part, const Dye& dye) {
    Heat wind(sheet);
    for (float side : {-1.f, 1.f}) {
        const float sway = std::sin(part * 2 * pi + side) * 2;
        wind.streak({side * 9 + sway, 78, 0}, {side * 6, 2, 0}, 3.6f, .8f);
    }
    wind.streak({0, 92, 0}, {0, 30, 0}, 7, .7f);
    wind.pour(sheet, dye, .75f);
    sword(sheet, {0, -28, 0}, -1.2f, dye, 1);
}

// A ring of force that runs over the ground.
void wave(Glow& sheet, float part, const Dye& dye) {
    const float out = 24 + 160 * part, shown = smooth(0, .06f, part) * (1 - smooth(.7f, 1, part));
    Heat heat(sheet);
    heat.ring({}, out, 20 - part * 8, 1.15f);
    heat.ring({}, out * .78f, 7, .55f);
    heat.erode(.35f + part * .45f, 15, 6);
    heat.pour(sheet, dye, shown);
    // The same seed on each call keeps a bit at its own angle and share of the radius while the
    // ring grows. One more draw in the loop would move the bits after it.
    Chance chance(41);
    for (int i = 0; i < 26; ++i) {
        const float angle = chance.upTo(2 * pi), far = out * chance.between(.84f, 1.02f),
                    up = chance.between(6, 46) * std::sin(part * pi);
        bit(sheet, dye.bits, {std::cos(angle) * far, std::sin(angle) * far * .5f - up, 0}, chance.between(3, 5),
            angle + part * 6, dye, shown);
    }
    flash(sheet, part * 1.6f, {0, -10, 0}, 26, dye);
}

// Lightning or ice that runs from the caster to whom it hits: upward in the picture.
void beam(Glow& sheet, float part, const Dye& dye) {
    const float reach = 200 * smooth(0, .22f, part), left = 1 - smooth(.62f, 1, part);
    // The bolt changes shape with each eighth of the run. Steps of three keep the second bolt, at
    // seed + 1, off the first one's numbers: 37 and 38 at part .3, then 40 and 41.
    const auto seed = uint32_t(31 + int(part * 8) * 3);
    sheet.spot({0, -reach / 2, 0}, 16, dye.color, .4f * left, 0, reach / 34);
    Heat heat(sheet);
    heat.bolt({}, {0, -reach, 0}, 2 + 3.4f * left, 1.5f, seed);
    heat.bolt({}, {0, -reach, 0}, 1.6f + 1.2f * left, 1.1f, seed + 1);
    heat.erode((1 - left) * .9f, 8, seed);
    heat.pour(sheet, dye);
    flash(sheet, part * .7f, {}, 13, dye);
    if (part > .2f) flash(sheet, (part - .2f) * .8f, {0, -reach, 0}, 15, dye);
}

}  // namespace

const std::map<std::string, Painter>& missilePainters() {
    static const std::map<std::string, Painter> all = {
        {"orb", {fireball, 6, 2, 0, 0, rgb(0xf2581e), rgb(0xffd048), 100, 140, {50, 50}, Bits::embers}},
        {"blade", {flyingSword, 4, 2, 0, 0, rgb(0x3f98e8), rgb(0xdcf4ff), 60, 150, {30, 45}, Bits::blades}},
        {"wave", {wave, 14, 1, 14, 0, rgb(0x2fb890), rgb(0xd4ffdc), 420, 280, {210, 160}, Bits::leaves}},
        {"beam", {beam, 8, 2, 4, 0, rgb(0x6a5af0), rgb(0xe4dcff), 110, 260, {55, 230}, Bits::bolts}},
    };
    return all;
}

}  // namespace drawing
