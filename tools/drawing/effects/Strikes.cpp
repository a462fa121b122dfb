/*
 * Paints the blows of skills onto a Glow sheet, each as a function of part, the share of the
 * animation that has passed. Nothing is kept between calls, so any moment can be painted alone,
 * and the random details come from fixed seeds. Painters with stages rescale part to a progress of
 * their own before they pass it to helpers such as flash, shock and scatter. What is laid down
 * later comes over what is there, so the order of calls matters. The map at the end ties each kind
 * to its painter and settings.
 */
#include "Strikes.h"

#include <algorithm>

#include "Chance.h"
#include "Debris.h"
#include "Heat.h"

namespace drawing {

namespace {

// Force comes together around the one who will strike, and bursts away from him.
void gather(Glow& sheet, float part, const Dye& dye) {
    constexpr float released = .7f;
    if (part < released) {
        // The gathering gets its own run from 0 to 1: part .35 is .5 here. This branch returns, so
        // the burst below starts from 0 at part .7.
        const float near = part / released;
        sheet.spot({}, 20 + 16 * near, dye.color, .35f * near);
        Chance chance(19);
        for (int i = 0; i < 14; ++i) {
            // Each bit sets out up to .3 late, but dividing by what is left makes them all arrive
            // when near is 1. One that is .2 late is halfway at near .6.
            const float late = chance.upTo(.3f), own = std::clamp((near - late) / (1 - late), 0.f, 1.f);
            // The square makes the bits slow at first and faster toward the middle: 65 away at the
            // start, 50.5 halfway, 7 at the end.
            const float angle = float(i) * 2.4f + own * 1.9f, out = 58 * (1 - own * own) + 7;
            const Vec at{std::cos(angle) * out, std::sin(angle) * out * .8f, 0};
            bit(sheet, dye.bits, at, 3 + own * 1.6f, angle, dye, smooth(0, .25f, own));
        }
        Heat heat(sheet);
        heat.spot({}, 7 + 12 * near * near, .3f + near * .9f);
        for (int i = 0; i < 3; ++i) {
            // Arms of a whirl that draws in.
            const float turn = near * 5 + float(i) * 2 * pi / 3;
            heat.cut({}, 50 - 28 * near, turn, turn + 1.7f, 9 + 5 * near, .75f + .6f * near, .8f);
            // The second arm turns the other way, 40 lower. Both its angles are negated and
            // swapped, so that the start is still the smaller one.
            heat.cut({0, 40, 0}, 48 - 18 * near, -turn - 1.7f, -turn, 8, .6f + .5f * near, .42f);
        }
        heat.pour(sheet, dye);
        return;
    }
    const float gone = (part - released) / (1 - released);
    flash(sheet, gone * .45f, {}, 22, dye);
    shock(sheet, gone, {0, 34, 0}, 58, dye);
}

// One wide cut.
void slash(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({}, 42, dye.color, .3f * (1 - part));
    // Its end runs ahead and its start follows.
    const float ahead = smooth(-.1f, .34f, part) * 4.3f, behind = smooth(.2f, 1, part) * 2.6f;
    Heat heat(sheet);
    heat.cut({0, 8, 0}, 48 + part * 9, 2.5f + behind, 2.5f + ahead, 38 * (1 - part * .5f), 1.6f, .66f, -.4f);
    heat.erode(smooth(.25f, 1, part) * 1.3f, 8, 5, part * 20);
    heat.pour(sheet, dye);
    flash(sheet, part, {8, -4, 0}, 17, dye);
    scatter(sheet, part, dye, {.count = 9, .reach = 62, .rise = 26, .size = 3.6f});
}

// Three quick ones, each from another side.
void cuts(Glow& sheet, float part, const Dye& dye) {
    for (int i = 0; i < 3; ++i) {
        // The cuts begin .17 apart and last .56 each, so they overlap and the last is over at .9.
        // At part .5 they are at about .89, .59 and .29 of their own time.
        const float own = (part - float(i) * .17f) / .56f;
        if (own <= 0 || own >= 1) continue;
        const float angle = i == 0 ? -.5f : i == 1 ? .55f : -.05f, out = 58 * smooth(0, .3f, own);
        // The middle cut runs the opposite way along its line.
        const Vec way{std::cos(angle), std::sin(angle), 0}, side = way * (i == 1 ? -1.f : 1.f);
        // A Heat for each cut, because each is eroded by its own progress.
        Heat heat(sheet);
        heat.streak(side * -out, side * out * .6f, 9 * (1 - own * .6f), 1.35f);
        heat.streak(side * (out * 1.1f), side * out * .55f, 9 * (1 - own * .6f), 1.35f);
        heat.erode(smooth(.4f, 1, own) * 1.2f, 7, 8);
        heat.pour(sheet, dye);
        flash(sheet, own * .6f, {}, 11, dye);
    }
    scatter(sheet, part, dye, {.count = 10, .reach = 60, .rise = 30, .size = 3.4f});
}

// Fire that bursts where it hits and goes up in smoke.
void burst(Glow& sheet, float part, const Dye& dye) {
    shock(sheet, part, {0, 36, 0}, 72, dye);
    Chance chance(9);
    // The root makes the fire spread fast and then slow down: at a quarter of the time it has made
    // half its way, 26 of the 10 to 42.
    const float out = 10 + 32 * std::sqrt(part);
    // Smoke is laid down before the fire is poured. It appears from .3 on, climbs with part and
    // fades after .7.
    if (part > .3f)
        for (int i = 0; i < 7; ++i) {
            const float angle = chance.upTo(2 * pi), far = out * chance.between(.3f, .9f);
            sheet.spot({std::cos(angle) * far, std::sin(angle) * far * .6f - part * 46 + 12, 0}, 13 + part * 9,
                       mix(rgb(0x3a3038), dye.color, .25f), .5f * smooth(.3f, .5f, part) * (1 - smooth(.7f, 1, part)),
                       .5f);
        }
    Heat heat(sheet);
    for (int i = 0; i < 11; ++i) {
        const float angle = chance.upTo(2 * pi), far = out * chance.between(.2f, 1);
        heat.spot({std::cos(angle) * far, std::sin(angle) * far * .75f - part * chance.between(8, 34) + 4, 0},
                  chance.between(16, 25) * (1.1f - part * .45f), .46f);
    }
    heat.erode(smooth(.12f, .95f, part) * 1.9f, 11, 21, part * 40);
    heat.pour(sheet, dye);
    flash(sheet, part * 2, {0, 2, 0}, 25, dye);
    scatter(sheet, part, dye, {.count = 14, .reach = 66, .rise = 42, .size = 3.6f});
}

// The ground itself rises against whom it hits. The origin is on the ground.
void crush(Glow& sheet, float part, const Dye& dye) {
    // The rock is fully up at .2 and later sinks to a fifth of its height, so the tallest spike
    // goes from 78 to 15.6. Fading is separate and starts at .75.
    const float up = smooth(0, .2f, part) * (1 - smooth(.62f, .95f, part) * .8f), left = 1 - smooth(.75f, 1, part);
    Heat cracks(sheet);
    for (int i = 0; i < 7; ++i) {
        const float angle = float(i) * 2 * pi / 7 + .3f, out = 70 * smooth(0, .25f, part);
        cracks.streak({std::cos(angle) * out, std::sin(angle) * out * .5f, 0}, {}, 5, .6f);
    }
    // The cracks take darkened colours and are poured before the spikes, which then stand over
    // them.
    cracks.pour(sheet, {dye.color * .35f, dye.color * .4f, dye.bits}, left * .85f);
    shock(sheet, part, {}, 76, dye);
    constexpr struct {
        float x, y, tall, lean, wide;
    } spikes[] = {{-24, -9, 50, -15, 15}, {23, -10, 56, 13, 16}, {-1, -12, 78, 3, 20},
                  {-35, 5, 30, -18, 12},  {34, 6, 34, 17, 13},   {2, 11, 40, 5, 17}};
    const Vec stone = mix(dye.color, rgb(0x6a5a58), .3f);
    // The table lists the three spikes farther back, with negative y, before the nearer ones, so
    // that the nearer ones cover them.
    for (const auto& spike : spikes) {
        // Only the height grows with up, the lean is there from the start. The first spike at up
        // .5 has its tip 15 to the left of its foot and 25 above it.
        const Vec foot{spike.x, spike.y, 0}, tip = foot + Vec{spike.lean, -spike.tall * up, 0};
        // Its dark side, its light side, and the edge between them.
        const std::pair<float, Dye> sides[] = {{0, {stone * .6f, stone * .72f}},
                                               {-.3f, {stone, mix(stone, dye.glow, .4f)}},
                                               {-.52f, {mix(stone, dye.glow, .6f), dye.glow}}};
        // Each pass is narrower and its foot lies further left, so part of the pass before stays
        // visible. For a spike 15 wide the widths are 15, 8.7 and about 5, the shifts 0, 4.5 and
        // 7.8.
        float wide = spike.wide;
        for (const auto& [aside, tones] : sides) {
            Heat rock(sheet);
            rock.streak(tip, foot + Vec{spike.wide * aside, 0, 0}, wide, .78f);
            rock.erode(smooth(.6f, 1, part) * .9f, 7, 4);
            rock.pour(sheet, tones, left);
            wide *= .58f;
        }
    }
    dust(sheet, part, {0, 4, 0}, 74, mix(dye.color, dye.glow, .35f));
    flash(sheet, part, {0, -22, 0}, 20, dye);
    scatter(sheet, part, dye, {.count = 13, .reach = 70, .rise = 62, .size = 5, .from = {0, -16, 0}});
}

// Swords fall from the sky, one after the other, and stand in the ground. The origin is on it.
void swordfall(Glow& sheet, float part, const Dye& dye) {
    constexpr struct {
        float x, y, late, size;
    } swords[] = {{-26, -10, 0, .95f}, {26, -8, .1f, .95f}, {0, 4, .2f, 1.25f}};
    sheet.spot({}, 44, dye.color, .35f * (1 - part), .1f, .5f);
    for (const auto& one : swords) {
        // A fall takes .16, and after counts from the landing. The third sword, .2 late, is
        // halfway at part .28, 65 above its place, and lands at .36.
        const float fall = std::clamp((part - one.late) / .16f, 0.f, 1.f), after = (part - one.late - .16f) / .6f;
        if (part < one.late) continue;
        const Vec tip{one.x, one.y - (1 - fall) * 130, 0};
        const float shown = 1 - smooth(.75f, 1, part);
        if (fall < 1) {
            Heat trail(sheet);
            trail.streak(tip - Vec{0, 120, 0}, tip - Vec{0, 20, 0}, 8, .8f);
            trail.pour(sheet, dye, .8f);
        }
        if (after > 0 && after < 1) shock(sheet, after, {one.x, one.y, 0}, 40 * one.size, dye);
        // Drawn after the trail and the shock, so the blade stands in front of both.
        sword(sheet, tip + Vec{0, 2, 0}, one.size, dye, shown);
        if (after > 0) flash(sheet, after * .8f, {one.x, one.y - 2, 0}, 13 * one.size, dye);
    }
    if (part > .3f) scatter(sheet, (part - .3f) / .7f, dye, {.count = 12, .reach = 62, .rise = 40, .size = 3.2f});
}

// Takes the part of the whole animation and not the time since the strike, because the cloud hangs
// there before the lightning comes. Each puff is a dark spot with a smaller, lighter one up and to
// the left.
void thundercloud(Glow& sheet, float part, const Dye& dye) {
    const float shown = smooth(-.03f, .1f, part) * (1 - smooth(.45f, .8f, part));
    for (int i = 0; i < 11; ++i) {
        // Since 4 and 11 share no factor, the remainder takes each value from 0 to 10 once, in
        // mixed order: the puffs go -45, -9, 27, -36 and so on, and do not overlap in one
        // direction. Sizes fall from 23 in the middle to 11.75 at the ends.
        const float aside = float(i * 4 % 11 - 5) * 9, size = 23 - std::abs(aside) * .25f;
        const Vec puff{aside + part * 6, -186 + float(i % 3) * 6, 0}, tone = mix(rgb(0x3a3460), dye.color, .25f);
        sheet.spot(puff, size, tone * .8f, .95f * shown, .7f, .75f);
        sheet.spot(puff + Vec{-2, -4, 0}, size * .75f, mix(tone, dye.glow, .3f), shown, .6f, .7f);
    }
}

// A seal on the ground calls the lightning down. The origin is on it.
void thunderbolt(Glow& sheet, float part, const Dye& dye) {
    Heat seal(sheet);
    seal.ring({}, 38, 3.4f, .9f);
    seal.ring({}, 26, 2.4f, .7f);
    for (int i = 0; i < 6; ++i) {
        // Each line joins a corner to the second next, so the six lines form two triangles, a star
        // with six points. Adding part turns it by one radian over the run.
        const float angle = float(i) * pi / 3 + part, next = angle + 2 * pi / 3;
        seal.streak({std::cos(angle) * 37, std::sin(angle) * 18, 0}, {std::cos(next) * 37, std::sin(next) * 18, 0}, 2,
                    .7f);
    }
    seal.pour(sheet, dye, smooth(0, .08f, part) * (1 - smooth(.5f, .9f, part)));
    // The time since the strike, from 0 at part .12 to 1 at the end. Until then only the seal and
    // the cloud are painted.
    const float struck = (part - .12f) / .88f;
    if (struck <= 0) return thundercloud(sheet, part, dye);
    if (struck < .62f) {
        const float left = 1 - smooth(.3f, .62f, struck);
        sheet.spot({0, -90, 0}, 30, dye.color, .4f * left, 0, 4);
        Heat heat(sheet);
        // The seed goes up by one with each ninth, so the bolt takes a new shape and its upper end
        // jumps between 14 and -12. At struck .3 it is 33, which is odd and gives 14.
        const auto seed = uint32_t(31 + int(struck * 9));
        heat.bolt({seed % 2 ? 14.f : -12.f, -184, 0}, {}, 2.4f + 5.5f * left, 1.5f, seed);
        heat.erode(smooth(.25f, .62f, struck) * .9f, 9, seed);
        heat.pour(sheet, dye);
    }
    // The cloud comes after the bolt to cover its upper end, which starts at the height of the
    // puffs.
    thundercloud(sheet, part, dye);
    shock(sheet, struck, {}, 66, dye);
    flash(sheet, struck, {0, -8, 0}, 28, dye);
    scatter(sheet, struck, dye, {.count = 9, .reach = 62, .rise = 28, .size = 5, .from = {0, -8, 0}});
}

// Ice shoots up, stands, and breaks. The origin is on the ground.
void frost(Glow& sheet, float part, const Dye& dye) {
    constexpr float broken = .55f;
    sheet.spot({}, 48, dye.glow, .5f * (1 - smooth(.5f, 1, part)), .3f, .5f);
    if (part < broken) {
        // The ice is fully grown at .22 and then stands unchanged in height until it breaks at
        // .55.
        const float up = smooth(0, .22f, part);
        constexpr struct {
            float x, y, tall, lean;
        } spikes[] = {{-18, -7, 50, -16}, {18, -7, 54, 16}, {0, -9, 78, 0}, {-30, 3, 30, -22},
                      {30, 4, 32, 22},    {-9, 8, 42, -7},  {11, 8, 34, 9}};
        for (const auto& spike : spikes) {
            const Vec foot{spike.x, spike.y, 0}, tip = foot + Vec{spike.lean, -spike.tall * up, 0};
            Heat ice(sheet);
            ice.streak(tip, foot, 11, .8f);
            ice.pour(sheet, dye, .9f);
            // A thin streak in near white, set a little to the left at the foot, gives each spike
            // its lit edge.
            Heat light(sheet);
            light.streak(tip + Vec{0, 3, 0}, foot + Vec{-4, -3, 0}, 3.4f, 1.4f);
            light.pour(sheet, {dye.glow, {1, 1, 1}}, .9f);
        }
        return flash(sheet, part, {0, -20, 0}, 20, dye);
    }
    // The breaking has its own time from 0 to 1, so part .775 is .5 here.
    const float gone = (part - broken) / (1 - broken);
    flash(sheet, gone * .4f, {0, -26, 0}, 18, dye);
    dust(sheet, gone, {0, -2, 0}, 56, mix(dye.color, {1, 1, 1}, .6f));
    scatter(sheet, gone * .9f, dye, {.count = 15, .reach = 76, .rise = 44, .size = 3.8f, .from = {0, -26, 0}});
}

// A pillar of wind with what it has torn up. The origin is on the ground.
void whirl(Glow& sheet, float part, const Dye& dye) {
    const float shown = smooth(0, .15f, part) * (1 - smooth(.7f, 1, part));
    dust(sheet, part, {}, 58, mix(dye.color, dye.glow, .3f));
    for (int layer = 0; layer < 5; ++layer)
        sheet.spot({0, -float(layer) * 22, 0}, 18 + float(layer) * 7, dye.color, .3f * shown, .4f, .8f);
    Chance chance(27);
    for (int layer = 0; layer < 7; ++layer) {
        // Seven layers divided by 6 make the lowest 0 and the highest 1. The middle one is 30 wide
        // and 48 up.
        const float up = float(layer) / 6, wide = 15 + up * 30, high = -up * 96;
        // The sway is multiplied by up, so the foot of the pillar stays in place while its top
        // swings.
        const float sway = std::sin(part * 9 + up * 3) * 7 * up, turn = part * 16 + float(layer) * 1.7f;
        Heat heat(sheet);
        // The arc covers 4.8 of the 6.28 radians of a circle, and the gap lets the turning be
        // seen.
        heat.cut({sway, high, 0}, wide, turn, turn + 4.8f, 17 + up * 14, .84f, .36f);
        heat.erode(smooth(.6f, 1, part), 8, 5);
        heat.pour(sheet, dye, shown);
        for (int i = 0; i < 3; ++i) {
            const float angle = turn * 1.1f + chance.upTo(2 * pi);
            bit(sheet, dye.bits, {sway + std::cos(angle) * wide * 1.2f, high + std::sin(angle) * wide * .42f, 0},
                chance.between(2.4f, 4.4f), angle, dye, shown);
        }
    }
}

}  // namespace

const std::map<std::string, Painter>& strikePainters() {
    enum { ground = 0, middle = 1 };
    const Vec jade = rgb(0x2fb890), leaf = rgb(0xd4ffdc);
    constexpr stage::Point foot{110, 170};
    // Built on the first call and then kept, so the reference that is returned stays valid. The
    // values go by position and must follow the order of Painter's members. Where sizes are given,
    // the x of the point is half the first of them.
    static const std::map<std::string, Painter> all = {
        {"gather", {gather, 8, 2, 6, middle, jade, leaf}},
        {"slash", {slash, 7, 2, 3, middle, jade, leaf, 200, 240, {100, 140}, Bits::leaves}},
        {"cuts", {cuts, 8, 2, 3, middle, jade, leaf, 200, 240, {100, 140}, Bits::leaves}},
        {"burst", {burst, 9, 2, 3, middle, rgb(0xf2581e), rgb(0xffd048), 200, 240, {100, 140}, Bits::embers}},
        {"crush", {crush, 9, 2, 3, ground, rgb(0xa88468), rgb(0xffe2b8), 220, 220, foot, Bits::stones}},
        {"swordfall", {swordfall, 10, 2, 4, ground, rgb(0x3f98e8), rgb(0xdcf4ff), 200, 230, {100, 180}, Bits::blades}},
        {"thunderbolt", {thunderbolt, 9, 2, 2, ground, rgb(0x6a5af0), rgb(0xe4dcff), 180, 260, {90, 215}, Bits::bolts}},
        {"frost", {frost, 9, 2, 2, ground, rgb(0x3fa8dc), rgb(0xd4f8ff), 220, 200, {110, 145}, Bits::shards}},
        {"whirl", {whirl, 10, 2, 4, ground, rgb(0xd8983c), rgb(0xffeab4), 200, 200, {100, 150}, Bits::sand}},
    };
    return all;
}

}  // namespace drawing
