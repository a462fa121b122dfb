/*
 * Paints the pieces that larger effects are put together from: the flash and ring of a blow,
 * single bits, a sword, flying debris and dust. Nothing is kept between calls; a frame follows
 * from `part`, and fixed seeds repeat the random numbers, so that a bit stays on one path.
 * scatter() works out where its bits are and leaves their looks to bit(). flash() and shock()
 * gather Heat first and pour it last.
 */
#include "Debris.h"

#include <algorithm>

#include "Chance.h"
#include "Heat.h"

namespace drawing {

void flash(Glow& sheet, float part, Vec at, float size, const Dye& dye) {
    // Dims from .02 on and is gone at .26, so later frames return before a Heat is made.
    const float left = 1 - smooth(.02f, .26f, part);
    if (left <= 0) return;
    sheet.spot(at, size * 1.9f, dye.glow, .55f * left);
    Heat heat(sheet);
    heat.spot(at, size * .8f * (.6f + .4f * left), 1.3f);
    for (int i = 0; i < 8; ++i) {
        const float angle = float(i) * pi / 4 + .35f, out = size * (i % 2 ? 1.1f : 1.9f) * (.5f + left * .5f);
        heat.streak(at + Vec{std::cos(angle) * out, std::sin(angle) * out * .75f, 0}, at, size * .2f, 1.2f * left);
    }
    heat.pour(sheet, dye);
}

void shock(Glow& sheet, float part, Vec at, float reach, const Dye& dye) {
    Heat heat(sheet);
    // Shoots out, then slows: from a quarter of `reach` it is at .625 by part .25, while the band
    // thins from 13 toward 2.
    heat.ring(at, reach * (.25f + .75f * std::sqrt(part)), 11 * (1 - part) + 2, 1.2f - part * .4f);
    heat.erode(.22f + part * .7f, 12, 33);
    heat.pour(sheet, dye, 1 - smooth(.45f, .9f, part));
}

void bit(Glow& sheet, Bits kind, Vec at, float size, float angle, const Dye& dye, float alpha) {
    // Parts of a colour lie between 0 and 1, so a colour times itself is darker and stronger: .5
    // becomes .25, 1 stays 1.
    const Vec edge = mix(dye.color * dye.color, rgb(0x2b2233), .3f);
    // Layers go from wide to small, or the outline would cover what it surrounds. Without a
    // default, a new kind paints nothing until it has a case.
    switch (kind) {
        case Bits::sparks:
            return star(sheet, at, size * 1.1f, dye, alpha);
        case Bits::leaves:
        case Bits::petals:
            sheet.spot(at, size * 1.1f, edge, alpha, .8f, 2, angle);
            sheet.spot(at, size * .85f, dye.color, alpha, .8f, 2, angle);
            return sheet.spot(at, size * .4f, dye.glow, alpha, .6f, 2.6f, angle);
        case Bits::embers:
            sheet.spot(at, size * 1.5f, dye.color, alpha * .45f);
            sheet.spot(at, size * .75f, dye.color, alpha, .7f, 1.5f, angle);
            return sheet.spot(at, size * .45f, dye.glow, alpha, .7f, 1.5f, angle);
        case Bits::stones:
            sheet.spot(at, size * 1.35f, edge, alpha, .85f, .8f, angle);
            sheet.spot(at, size * 1.05f, dye.color * .75f, alpha, .85f, .8f, angle);
            return sheet.spot(at + Vec{-size * .25f, -size * .3f, 0}, size * .6f, mix(dye.color, dye.glow, .5f), alpha,
                              .75f, .8f, angle);
        case Bits::sand:
            sheet.spot(at, size * 1.8f, dye.color, alpha * .3f, .2f);
            return sheet.spot(at, size * .5f, mix(dye.color, dye.glow, .6f), alpha, .7f);
        case Bits::bolts: {
            const Vec way{std::cos(angle), std::sin(angle), 0}, aside{-way.y, way.x, 0};
            // A zigzag through four corners: at size 5 from 8 behind the middle to 8 ahead of it,
            // with kinks 3 to either side.
            const Vec corners[] = {at - way * size * 1.6f, at + aside * size * .6f, at - aside * size * .6f,
                                   at + way * size * 1.6f};
            for (int i = 0; i < 3; ++i) {
                const Vec step = corners[i + 1] - corners[i];
                // A spot is stretched upright at angle 0, so a quarter turn comes off: a piece
                // that runs straight down gets 0.
                const float turn = std::atan2(step.y, step.x) - pi / 2;
                const Vec middle = corners[i] + step * .5f;
                sheet.spot(middle, 2.4f, dye.color, alpha * .8f, .3f, step.length() / 3.4f, turn);
                sheet.spot(middle, 1.2f, {1, 1, 1}, alpha, .5f, step.length() / 1.9f, turn);
            }
            return;
        }
        case Bits::shards:
        case Bits::blades: {
            const float tall = kind == Bits::blades ? 5.5f : 2.6f, wide = kind == Bits::blades ? .62f : 1;
            sheet.spot(at, size * wide * 1.2f, edge, alpha, .75f, tall, angle);
            sheet.spot(at, size * wide * .85f, dye.glow, alpha, .75f, tall, angle);
            return sheet.spot(at, size * wide * .4f, {1, 1, 1}, alpha, .6f, tall * 1.4f, angle);
        }
    }
}

void sword(Glow& sheet, Vec tip, float size, const Dye& dye, float alpha) {
    // The sign of `size` says where the sword points, its amount how thick it is, so the radii
    // need the absolute value. With 1 the guard is 39 above the tip, with -1 it is 39 below.
    const float tall = std::abs(size);
    const Vec edge = mix(dye.color * dye.color, rgb(0x2b2233), .3f), middle = tip - Vec{0, size * 20, 0},
              guard = tip - Vec{0, size * 39, 0};
    sheet.spot(middle, 4.8f * tall, edge, alpha, .8f, 4.4f);
    sheet.spot(middle, 3.7f * tall, dye.glow, alpha, .85f, 5.3f);
    sheet.spot(middle + Vec{-1, 0, 0}, 1.6f * tall, {1, 1, 1}, alpha, .7f, 11);
    sheet.spot(guard, 2.8f * tall, rgb(0x7a4a18), alpha, .8f, 4, pi / 2);
    sheet.spot(guard, 2 * tall, rgb(0xffd060), alpha, .8f, 4.8f, pi / 2);
    sheet.spot(tip - Vec{0, size * 46, 0}, 2.2f * tall, dye.color * .6f, alpha, .8f, 3);
}

void scatter(Glow& sheet, float part, const Dye& dye, const Flight& flight) {
    Chance chance(flight.seed);
    const float out = 1 - (1 - part) * (1 - part), shown = smooth(.04f, .1f, part) * (1 - smooth(.6f, 1, part));
    for (int i = 0; i < flight.count; ++i) {
        // A bit has a slice of the circle to itself and strays over .8 of it, so no side stays
        // bare. With a `count` of 0 the division is never reached.
        const float angle = 2 * pi * (float(i) + chance.upTo(.8f)) / float(flight.count);
        const float far = chance.between(.55f, 1) * flight.reach * (.34f + .66f * out),
                    leap = chance.between(.5f, 1) * flight.rise;
        const float size = chance.between(.7f, 1.25f) * flight.size * (1 - part * .45f), spin = chance.between(-4, 4);
        // The height is 0 at part 0 and again at .85, and greatest at .425 with about .72 of
        // `leap`. After .85 the bit drops below its start.
        const Vec at{std::cos(angle) * far, std::sin(angle) * far * .55f - leap * 4 * part * (.85f - part), 0};
        const bool pointed = dye.bits == Bits::blades || dye.bits == Bits::shards;
        // Blades and shards point away from the middle and don't spin; the others tumble.
        bit(sheet, dye.bits, flight.from + at, size, pointed ? std::atan2(at.y, at.x) + pi / 2 : angle + spin * part,
            dye, shown);
    }
}

void dust(Glow& sheet, float part, Vec at, float reach, Vec color) {
    Chance chance(71);
    const float shown = smooth(0, .12f, part) * (1 - smooth(.5f, 1, part));
    for (int i = 0; i < 12; ++i) {
        const float angle = 2 * pi * float(i) / 12 + chance.upTo(.4f), out = reach * (.35f + .65f * std::sqrt(part));
        const Vec place =
            at + Vec{std::cos(angle) * out, std::sin(angle) * out * .5f - part * chance.between(4, 14), 0};
        const float size = chance.between(.16f, .27f) * reach * (.8f + part * .6f);
        sheet.spot(place, size, color * .82f, .5f * shown, .55f, .8f);
        // A lighter puff, up and to the left of the darker one, makes the two look like one round
        // ball.
        sheet.spot(place + Vec{-size * .15f, -size * .22f, 0}, size * .7f, mix(color, {1, 1, 1}, .3f), .55f * shown,
                   .5f, .8f);
    }
}

}  // namespace drawing
