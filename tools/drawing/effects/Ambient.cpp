/*
 * Paints small endless scenes, one frame per call, from `part`, the share of the run that has gone
 * by. again() wraps the age of a particle, and breath() fades many of them out near the wrap, so
 * that the jump back doesn't show. Painters that need Chance make it anew with a fixed seed, so a
 * particle keeps its place and phase from frame to frame. ambientPainters() hands the painters out
 * by kind, with their dyes and sizes.
 */
#include "Ambient.h"

#include <algorithm>

#include "Chance.h"

namespace drawing {

namespace {

// From 0 over 1 back to 0 while a part of an endless run goes by.
float breath(float part, float from = 0, float to = 1) {
    // Rises over the first 30% of the span and falls over the last 30%: from 0 to 1, it is full
    // between .3 and .7. A `from` below 0 cuts into the rise, so that something starts half lit.
    return smooth(from, from + (to - from) * .3f, part) * (1 - smooth(to - (to - from) * .3f, to, part));
}
// Right below 0 too, unlike std::fmod: -.25 gives .75.
float again(float part) { return part - std::floor(part); }

// Light on small waves.
void glints(Glow& sheet, float part, const Dye& dye) {
    Chance chance(3);
    for (int i = 0; i < 13; ++i) {
        const Vec at{chance.between(-52, 52), chance.between(-24, 24), 0};
        const float shown = breath(again(part + chance.upTo(1)), 0, .5f), wide = chance.between(3, 7);
        // Left out only after its four numbers are drawn; otherwise the later glints would get
        // other numbers whenever this one is dark.
        if (shown <= 0) continue;
        sheet.spot(at + Vec{part * 6, 0, 0}, 1.25f, dye.color, .55f * shown, .3f, wide, pi / 2);
        if (i % 4 == 0) sheet.spot(at + Vec{part * 6, 0, 0}, 1.1f, dye.glow, shown, .4f, 2.4f, pi / 2);
    }
}

// A fish has taken something from the surface.
void rings(Glow& sheet, float part, const Dye& dye) {
    for (int i = 0; i < 3; ++i) {
        const float out = part * 1.35f - float(i) * .17f;
        if (out > 0 && out < 1) sheet.arc({}, 3 + out * 27, -pi, pi, 1.7f, dye.glow, (1 - out) * .8f, .5f);
    }
    if (part < .2f)
        for (float side : {-1.f, 0.f, 1.f})
            sheet.spot({side * part * 30, -part * 60 + part * part * 190, 0}, 1.5f, dye.glow, .9f, .5f);
}

// A strip of falling water, to lie side by side over a painted one.
void falls(Glow& sheet, float part, const Dye& dye) {
    Chance chance(5);
    constexpr float high = 112;
    for (int i = 0; i < 19; ++i) {
        const float x = -38 + float(i) * 4.2f + chance.between(-1, 1), long_ = chance.between(7, 15),
                    start = chance.upTo(1);
        for (int drop = 0; drop < 2; ++drop) {
            // The two drops of a streak are half a run apart: while one fades at the foot, the
            // other is bright halfway down.
            const float down = again(part + start + float(drop) * .5f), y = 4 + down * high;
            sheet.spot({x, y, 0}, 1.35f, i % 3 ? dye.glow : dye.color, .75f * breath(down), .3f, long_);
        }
    }
    for (int i = 0; i < 11; ++i) {
        const float up = again(part + chance.upTo(1));
        sheet.spot({chance.between(-38, 38), high + 8 - up * 16, 0}, 4 + up * 7, {1, 1, 1}, .42f * breath(up), .1f,
                   .8f);
    }
}

void plume(Glow& sheet, float part, const Dye& dye, float from, float high, float wide, float dense) {
    constexpr int puffs = 9;
    for (int i = 0; i < puffs; ++i) {
        // In one run a puff climbs 3 of 9 steps, to where the puff three places on began. Its
        // looks depend on `up` alone, so the end leads into the start although no puff has gone
        // the whole way.
        const float up = again(part / puffs * 3 + float(i) / puffs);
        const Vec at{std::sin(up * 5 + 1) * wide * up + up * up * wide * 1.6f, -from - up * high, 0};
        sheet.spot(at, wide * (.34f + up * .8f), mix(dye.color, dye.glow, up), dense * smooth(0, .1f, up) * (1 - up),
                   .15f);
    }
}
// Of a kitchen; it bends with the wind.
void chimney(Glow& sheet, float part, const Dye& dye) { plume(sheet, part, dye, 0, 88, 17, .55f); }
void incense(Glow& sheet, float part, const Dye& dye) { plume(sheet, part, dye, 54, 46, 5, .5f); }
void steam(Glow& sheet, float part, const Dye& dye) {
    Chance chance(11);
    for (int i = 0; i < 8; ++i) {
        const float up = again(part + float(i) / 8), x = chance.between(-38, 38);
        sheet.spot({x + std::sin(up * 4 + float(i)) * 5, chance.between(-8, 8) - up * 34, 0}, 9 + up * 11, dye.glow,
                   .33f * breath(up), .05f, .8f);
    }
}

void flame(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({0, -12, 0}, 38 + 2 * std::sin(part * 4 * pi), dye.color, .26f, 0, .8f);
    for (int i = 0; i < 7; ++i) {
        // Tongues stand to both sides at the root and close in toward the tip, where `side` is 0.
        const float up = again(part + float(i) / 7), side = std::sin(float(i) * 2.4f) * 6 * (1 - up);
        // With -.2, breath() is already about .58 at the foot, so the fire has a bright root.
        sheet.spot({side, -4 - up * 25, 0}, 6.5f * (1 - up) + 1, mix(dye.glow, dye.color, up),
                   .9f * breath(up, -.2f, 1), .3f, 1.6f);
    }
    for (int i = 0; i < 3; ++i) {
        const float up = again(part + float(i) * .37f);
        sheet.spot({std::sin(up * 7 + float(i)) * 9, -22 - up * 34, 0}, 1.2f, dye.glow, 1 - up, .4f);
    }
}

// Around the two lanterns of a lamp; they breathe.
void lamp(Glow& sheet, float part, const Dye& dye) {
    for (float side : {-1.f, 1.f}) {
        // The two are .4 of a run out of step and stay between .8 and 1 of their light.
        const float breathes = .9f + .1f * std::sin((part + side * .2f) * 2 * pi);
        const Vec at{side * 12, -side * 6 - 55, 0};
        sheet.spot(at, 30, dye.color, .34f * breathes);
        sheet.spot(at, 12, dye.glow, .5f * breathes, .1f);
    }
}

void fireflies(Glow& sheet, float part, const Dye& dye) {
    for (int i = 0; i < 5; ++i) {
        const float turn = 2 * pi * (part + float(i) * .21f), shown = breath(again(part + float(i) * .37f), 0, .8f);
        // Odd ones go round; for even ones the height runs twice as fast, which takes them to and
        // fro along an arc. These factors must be whole numbers for the path to close.
        const Vec at{std::sin(turn) * 30 + float(i - 2) * 13, std::cos(turn * (i % 2 ? 1.f : 2.f)) * 13 - 26, 0};
        sheet.spot(at, 8, dye.color, .42f * shown);
        sheet.spot(at, 1.7f, dye.glow, shown, .5f);
    }
}

// Petals or leaves that drift from a tree.
void leaf(Glow& sheet, float part, const Dye& dye) {
    for (int i = 0; i < 4; ++i) {
        const float fall = again(part + float(i) * .27f);
        // Falls from 108 above the origin to 4 above it and drifts 26 to the right on the way.
        petal(sheet, {std::sin(fall * 7 + float(i) * 2) * 15 + float(i) * 21 - 40 + fall * 26, fall * 104 - 108, 0},
              i % 2 ? 2.2f : 2.8f, fall * 6 + float(i), dye, breath(fall));
    }
}

}  // namespace

// Made at the first call and kept, so that references to its painters stay good. An entry that
// stops after the colours leaves size and origin to the defaults of Painter.
const std::map<std::string, Painter>& ambientPainters() {
    static const std::map<std::string, Painter> all = {
        {"leaf", {leaf, 16, 4, 0, 0, rgb(0x8cb85a), rgb(0xdcec9c)}},
        {"glints", {glints, 10, 4, 0, 0, rgb(0xd8f4f0), rgb(0xffffff), 130, 64, {65, 32}}},
        {"rings", {rings, 12, 2, 0, 0, rgb(0xb8e4e4), rgb(0xf0ffff), 80, 60, {40, 34}}},
        {"falls", {falls, 8, 2, 0, 0, rgb(0xa8dcec), rgb(0xffffff), 104, 140, {52, 4}}},
        {"chimney", {chimney, 12, 4, 0, 0, rgb(0xd8d4d4), rgb(0xf8f8f4), 120, 120, {36, 108}}},
        {"incense", {incense, 10, 4, 0, 0, rgb(0xe0dcdc), rgb(0xffffff), 50, 116, {16, 110}}},
        {"steam", {steam, 12, 4, 0, 0, rgb(0xe8f0f0), rgb(0xffffff), 120, 76, {60, 56}}},
        {"flame", {flame, 8, 2, 0, 0, rgb(0xf0702c), rgb(0xffe48a), 90, 90, {45, 62}}},
        {"lamp", {lamp, 6, 5, 0, 0, rgb(0xff9a3c), rgb(0xffe4a0), 90, 100, {45, 94}}},
        {"fireflies", {fireflies, 16, 3, 0, 0, rgb(0xb8f06a), rgb(0xfdffc8), 150, 70, {75, 56}}},
    };
    return all;
}

}  // namespace drawing
