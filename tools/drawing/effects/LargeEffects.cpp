// Effects that need more room than a body: what fills an area, and the moments that a scene stops for.
#include "LargeEffects.h"

#include <algorithm>

#include "Chance.h"
#include "Debris.h"
#include "Heat.h"

namespace drawing {

namespace {

// The ground opens: earth flies, then a column of light in which somebody can rise.
void eruption(Glow& sheet, float part, const Dye& dye) {
    // The light is full from .5 to .8. `left` is its closing fade alone, for what is there from
    // the start.
    const float light = smooth(.25f, .5f, part) * (1 - smooth(.8f, 1, part)), left = 1 - smooth(.8f, 1, part);
    Heat cracks(sheet);
    for (int i = 0; i < 9; ++i) {
        const float angle = float(i) * 2 * pi / 9 + .2f, out = 96 * smooth(0, .3f, part);
        // A streak is thin where it starts, so it runs from the outer tip to the centre and leaves
        // the crack widest in the middle. Halving y lays the cracks flat on the ground.
        cracks.streak({std::cos(angle) * out, std::sin(angle) * out * .5f, 0}, {}, 9, .6f);
    }
    // Nine streaks add up at the centre. The cap stops them where the glow tone would begin, and
    // the dye below is one dark colour anyway, so the hole doesn't light up.
    cracks.cool(.5f);
    cracks.pour(sheet, {dye.color * .4f, dye.color * .4f}, left);
    sheet.spot({0, -70, 0}, 40, dye.glow, .6f * light, .2f, 2.2f);
    sheet.spot({0, -70, 0}, 20, {1, 1, 1}, .7f * light, .2f, 4);
    Heat ring(sheet);
    // The square root makes the ring fast at first: at part .25 its radius is already 80 of the
    // final 120.
    ring.ring({}, 40 + 80 * std::sqrt(part), 12 * (1 - part) + 2, 1);
    ring.erode(.2f + part * .6f, 13, 8);
    ring.pour(sheet, dye, left);
    dust(sheet, part, {0, 2, 0}, 120, mix(dye.color, dye.glow, .3f));
    const Dye earth{dye.color, mix(dye.color, dye.glow, .6f), Bits::stones};
    scatter(sheet, part, earth, {.count = 22, .reach = 150, .rise = 190, .size = 7.5f});
    scatter(sheet, part, earth, {.count = 14, .reach = 80, .rise = 230, .size = 5, .seed = 12});
}

// Water that bursts out of the ground and falls back, long enough for something large to come with it.
void geyser(Glow& sheet, float part, const Dye& dye) {
    const float high = 200 * smooth(0, .3f, part) * (1 - smooth(.8f, 1, part));
    const float left = smooth(0, .05f, part) * (1 - smooth(.88f, 1, part));
    Heat rings(sheet);
    for (int i = 0; i < 3; ++i) {
        // Three rings a third of a cycle apart, with radii of about 30, 61 and 91 at part 0. Each
        // runs through three whole cycles, so the last moment leads back to the first.
        const float out = std::fmod(part * 3 + float(i) / 3, 1.f);
        rings.ring({}, 30 + out * 92, 8 * (1 - out) + 2, .9f * (1 - out * .7f));
    }
    rings.erode(.2f, 13, 3, part * 60);
    rings.pour(sheet, dye, left * .9f);
    Heat water(sheet);
    // Up is negative y. The spots are 10 apart but about 30 in radius, so their weak heat sums up
    // to a solid column; at height 0 there are none.
    for (float up = 0; up < high; up += 10) water.spot({std::sin(up / 26 - part * 40) * 6, -up, 0}, 30 + up * .1f, .3f);
    // The crown: the middle spot is at the top and the outermost two hang 28 lower.
    for (int i = 0; i < 5; ++i) water.spot({float(i - 2) * 16, -high + std::abs(float(i) - 2) * 14, 0}, 26, .55f);
    // It streams upward.
    water.erode(.55f, 12, 9, part * 900);
    // The cap lies inside the ramp from .8 to .92 in `pour`, so the water becomes whitish but
    // never pure white.
    water.cool(.86f);
    water.pour(sheet, dye, left);
    // Three bursts follow one another, each a third of the effect long. At part .5 the second is
    // halfway and the others are left out.
    for (int time = 0; time < 3; ++time)
        if (const float own = part * 3 - float(time); own > 0 && own < 1)
            scatter(sheet, own, {dye.color, dye.glow, Bits::leaves},
                    {.count = 16,
                     .reach = 120,
                     .rise = 150,
                     .size = 4.5f,
                     .from = {0, -high * .4f, 0},
                     .seed = uint32_t(time + 5)});
    // The dust is held near .35 of its course, swaying between .25 and .45, so the spray hangs at
    // the foot of the column instead of drifting off.
    dust(sheet, .35f + .1f * std::sin(part * 20), {0, 4, 0}, 66, mix(dye.glow, {1, 1, 1}, .5f));
}

// Black powder: a flash, fire, and smoke that fills the view.
void explosion(Glow& sheet, float part, const Dye& dye) {
    const float out = 70 + 190 * std::sqrt(part), left = 1 - smooth(.72f, 1, part);
    // The fixed seed gives each puff the same place, size and soot in every frame. The number and
    // order of draws in the loop must not depend on `part`, or the puffs would jump about.
    Chance chance(29);
    Heat fire(sheet);
    for (int i = 0; i < 46; ++i) {
        // The root spreads the puffs over the whole disc; without it they would crowd in the
        // middle.
        const float angle = chance.upTo(2 * pi), far = std::sqrt(chance.upTo(1)), size = chance.between(30, 62);
        const Vec at{std::cos(angle) * far * out * 1.05f, std::sin(angle) * far * out * .64f - part * 60, 0};
        // Smoke appears from the inside out: a puff at the centre fades in from .05 to .2, one at
        // the rim from .15 to .35.
        const float puff = size * (.75f + part * .6f), shown = left * smooth(.05f + far * .1f, .2f + far * .15f, part);
        const Vec soot = mix(rgb(0x3c3440), rgb(0x6c5e64), chance.upTo(1));
        // A dark base, the soot itself and a paler spot, the upper two shifted up and to the left,
        // make a round puff lit from there.
        sheet.spot(at, puff, soot * .7f, .8f * shown, .6f);
        sheet.spot(at + Vec{-puff * .14f, -puff * .18f, 0}, puff * .78f, soot, shown, .55f);
        sheet.spot(at + Vec{-puff * .26f, -puff * .34f, 0}, puff * .42f, mix(soot, rgb(0xd8c4bc), .4f), .8f * shown,
                   .4f);
        if (far < .8f) fire.spot(at * .86f, (size + 8) * (1 - part * .3f), .5f);
    }
    // The fire is poured at full alpha, so it is this erosion, growing from .2 to 2.6, that breaks
    // it up and not a fade.
    fire.erode(.2f + smooth(.1f, .7f, part) * 2.4f, 26, 15, part * 130);
    fire.pour(sheet, dye);
    Heat shock(sheet);
    shock.ring({0, 30, 0}, 60 + 240 * std::sqrt(part), 22 * (1 - part) + 2, 1, .52f);
    shock.erode(part, 20, 4);
    shock.pour(sheet, dye, 1 - smooth(.3f, .6f, part));
    scatter(sheet, part, {dye.color, dye.glow, Bits::embers}, {.count = 34, .reach = 280, .rise = 150, .size = 8});
    // The flash comes last because it has to cover everything else; it is gone by .14.
    sheet.spot({}, 260, {1, 1, .92f}, 1 - smooth(.03f, .14f, part), .4f, .72f);
}

// A sword of legend, spotted like a leopard, turns in its light.
void relic(Glow& sheet, float part, const Dye& dye) {
    float turn = part * 2 * pi, rise = std::sin(turn) * 6, shine = .8f + .2f * std::sin(turn * 2);
    for (int i = 0; i < 12; ++i) {
        // In one loop the rays move by pi / 6, which is the gap between them, so each ends where
        // its neighbour began.
        float angle = turn / 12 + float(i) * pi / 6;
        sheet.spot({std::sin(angle) * 78, -std::cos(angle) * 78, 0}, 11, dye.glow, .3f * shine, 0, 7, angle);
    }
    sheet.spot({}, 112, dye.color, .42f * shine, .1f);
    // Only the sword bobs; halo, rays and stars stay where they are.
    auto at = [&](float x, float y) { return Vec{x, y + rise, 0}; };
    sheet.spot(at(0, -26), 13, rgb(0x6a3c10), 1, .85f, 6.1f);
    sheet.spot(at(0, -26), 11, dye.color, 1, .85f, 6.9f);
    sheet.spot(at(-2.5f, -28), 4.5f, dye.glow, .9f, .4f, 14);
    for (int i = 0; i < 9; ++i)
        sheet.spot(at(i % 2 ? 3.4f : -3, 30 - float(i) * 13.5f), 3, rgb(0x5a2e12), .9f, .5f, 1.4f, float(i));
    sheet.spot(at(0, 50), 6, rgb(0x8a4a18), 1, .8f, 5, pi / 2);
    sheet.spot(at(0, 49), 4, rgb(0xffe08a), 1, .7f, 6.4f, pi / 2);
    sheet.spot(at(0, 70), 5.5f, rgb(0x7a2a2a), 1, .8f, 3.4f);
    sheet.spot(at(0, 91), 7, rgb(0xffd060), 1, .7f);
    for (int i = 0; i < 8; ++i) {
        float angle = -turn / 8 * 2 + float(i) * pi / 4;
        star(sheet, {std::cos(angle) * 84, std::sin(angle) * 84, 0}, 8, dye, .5f + .5f * std::sin(turn + float(i)));
    }
}

// A fish that shines at night and keeps its place in the stream. Many of them carry people.
void lightFish(Glow& sheet, float part, const Dye& dye) {
    float turn = part * 2 * pi;
    sheet.spot({}, 46, dye.color, .5f, .05f, .55f);
    for (int i = 0; i < 9; ++i) {
        // The swing grows from nothing at the head to 4.5 at the tail, and the lag of `back * 3`
        // sends the wave backwards. The tail fins below use the same lag of 3, so they stay
        // attached.
        float back = float(i) / 8, x = 24 - back * 52, y = std::sin(turn - back * 3) * 4.5f * back;
        sheet.spot({x, y, 0}, 11.5f * std::sin(.5f + back * 2.4f) + 1, mix(dye.glow, dye.color, back), .95f, .6f, .7f);
    }
    float tail = std::sin(turn - 3) * .5f;
    for (float side : {-1.f, 1.f}) {
        sheet.spot({-35, std::sin(turn - 3) * 5 + side * 5, 0}, 4, dye.glow, .85f, .3f, 3, pi / 2 + side * .6f + tail);
        sheet.spot({4, side * 9, 0}, 3, dye.glow, .8f, .3f, 2.6f, pi / 2 + side * (.7f + .2f * std::sin(turn)));
    }
    sheet.spot({18, -2.5f, 0}, 2.2f, rgb(0x10303c), 1, .6f);
}

// What a banner's words shine in.
void glory(Glow& sheet, float part, const Dye& dye) {
    float shown = smooth(0, .15f, part) * (1 - smooth(.8f, 1, part));
    for (int i = 0; i < 16; ++i) {
        // The rays turn by .9 in all, which doesn't close a circle, but `shown` is 0 at both ends
        // and hides the jump.
        float angle = part * .9f + float(i) * pi / 8, wide = i % 2 ? 8.f : 13.f;
        sheet.spot({std::sin(angle) * 60, -std::cos(angle) * 34, 0}, wide, dye.glow, .3f * shown, 0, 5.4f, angle);
    }
    sheet.spot({}, 150 * (.7f + .3f * shown), dye.color, .75f * shown, .2f, .36f);
    Chance chance(19);
    for (int i = 0; i < 22; ++i) {
        float angle = chance.upTo(2 * pi), out = chance.between(70, 150) * smooth(0, .5f, part);
        star(sheet, {std::cos(angle) * out, std::sin(angle) * out * .42f, 0}, chance.between(4, 9), dye,
             shown * (.5f + .5f * std::sin(part * 20 + float(i))));
    }
}

}  // namespace

// The table is built at the first call and lives as long as the program, so references into it
// stay valid.
const std::map<std::string, Painter>& largePainters() {
    enum { free = 0, middle = 1, ground = 10 };
    static const std::map<std::string, Painter> all = {
        {"eruption", {eruption, 16, 2, 9, free, rgb(0x9a744a), rgb(0xffe6a0), 360, 320, {180, 240}}},
        {"geyser", {geyser, 24, 3, 0, free, rgb(0x3f94b8), rgb(0xe6fbff), 300, 330, {150, 260}}},
        {"explosion", {explosion, 9, 4, 0, free, rgb(0xe8541c), rgb(0xffd25a), 620, 420, {310, 210}}},
        {"relic", {relic, 16, 3, 0, free, rgb(0xe0a030), rgb(0xfff0b4), 440, 440, {220, 160}}},
        {"light-fish", {lightFish, 10, 3, 0, free, rgb(0x2f9ac8), rgb(0xc8ffff), 120, 80, {60, 40}}},
        {"banner", {glory, 20, 3, 0, free, rgb(0xb8541c), rgb(0xffe9a0), 360, 160, {180, 80}}},
    };
    return all;
}

}  // namespace drawing
