/*
 * Paints light that rises around somebody or encloses him. The painters lay soft spots on the
 * sheet, gather strokes in a Heat and pour that over the sheet in the colours of the dye.
 * ribbons() only adds to the Heat of its caller, so nothing of it shows until the caller pours.
 * blessingPainters() lists the painters by kind.
 */
#include "Blessings.h"

#include <algorithm>

#include "Chance.h"
#include "Debris.h"
#include "Heat.h"

namespace drawing {

namespace {

// Two ribbons of light wind upward around somebody. The origin is on the ground, as for all here but the shell.
void ribbons(Heat& heat, float part, float wide, float high) {
    constexpr int steps = 90;
    for (int ribbon = 0; ribbon < 2; ++ribbon)
        for (int i = 0; i < steps; ++i) {
            // `along` runs from the tail to the head, and the tail is .7 behind: at part .5 the
            // head is at .85 and the tail at .15. Steps still below the ground or past the top are
            // left out, so a ribbon grows out of the floor and vanishes above.
            const float along = float(i) / steps, up = part * 1.7f - .7f * (1 - along);
            if (up < 0 || up > 1) continue;
            const float angle = up * 8 + float(ribbon) * pi, depth = std::sin(angle);
            // Where `depth` is above 0 the ribbon passes in front: lower on the sheet and thicker.
            // Behind, it is higher and thinner.
            heat.spot({std::cos(angle) * wide * (1 - up * .25f), depth * wide * .36f - up * high, 0},
                      (1.5f + 4 * along) * (1.15f + depth * .3f) * (1 - up * .3f), .3f * std::sqrt(along));
        }
}

void rising(Glow& sheet, float part, const Dye& dye) {
    const float shown = smooth(0, .1f, part) * (1 - smooth(.74f, 1, part));
    sheet.spot({0, -38, 0}, 28, dye.color, .34f * shown, .1f, 1.9f);
    Heat heat(sheet);
    heat.ring({}, 22 + 20 * smooth(0, .3f, part), 5 - part * 2, 1);
    ribbons(heat, part, 33, 96);
    heat.pour(sheet, dye, shown);
    Chance chance(3);
    for (int i = 0; i < 11; ++i) {
        // A bit that passes the top begins again at the ground; its light is 0 at both ends, which
        // hides the jump.
        const float angle = chance.upTo(2 * pi) + part * 3, up = std::fmod(chance.upTo(1) + part * .9f, 1.f);
        bit(sheet, dye.bits, {std::cos(angle) * 32, std::sin(angle) * 13 - up * 92, 0}, 3.6f * (1 - up * .4f), angle,
            dye, shown * smooth(0, .15f, up) * (1 - smooth(.75f, 1, up)));
    }
}

// A new level: light breaks out of the ground and carries one up.
void ascend(Glow& sheet, float part, const Dye& dye) {
    const float burst = smooth(0, .14f, part), shown = 1 - smooth(.7f, 1, part);
    for (int i = 0; i < 9; ++i) {
        const float angle = (float(i) / 8 - .5f) * 2.4f + std::sin(part * 4 + float(i)) * .06f, far = 60 + 50 * burst;
        sheet.spot({std::sin(angle) * far * .6f, -44 - std::cos(angle) * far * .6f, 0}, 7, dye.glow,
                   .5f * burst * shown, 0, far / 13, angle);
    }
    const float wide = 30 * (1 - smooth(.2f, 1, part) * .7f), tall = 1 + 2.6f * burst;
    sheet.spot({0, -74 * burst, 0}, wide, dye.color, .6f * shown, .3f, tall);
    sheet.spot({0, -74 * burst, 0}, wide * .72f, dye.glow, .85f * shown, .3f, tall * 1.3f);
    sheet.spot({0, -74 * burst, 0}, wide * .36f, {1, 1, 1}, shown, .3f, tall * 2.4f);
    Heat heat(sheet);
    // The root makes the ring fast at first: after a quarter of the time it has gone half its way,
    // 20 + 37.
    heat.ring({}, 20 + 74 * std::sqrt(part), 8 * (1 - part) + 2, 1.1f);
    ribbons(heat, part, 46, 150);
    if (part < .2f) heat.spot({}, 40, 1.3f - part * 4, .6f);
    heat.pour(sheet, dye, shown);
    scatter(sheet, part, dye, {.count = 16, .reach = 92, .rise = 110, .size = 5, .from = {0, -20, 0}});
}

// The shell of the black turtle around somebody, for as long as a state lasts.
void shell(Glow& sheet, float part, const Dye& dye) {
    constexpr float wide = 40, high = 54;
    sheet.spot({}, wide, dye.color, .16f, .5f, high / wide);
    // The light crosses from -1.9 to 1.9, in half widths of the shell, and slants because half of
    // y counts too. An edge .8 or more away from it keeps the base of .34.
    const float gleam = (part * 2 - 1) * 1.9f;
    Heat heat(sheet);
    // Cells on a globe, which turn with it. Only those that the light just passes are seen well.
    for (int row = -2; row <= 2; ++row)
        for (int i = 0; i < 10; ++i) {
            auto corner = [&](int at) {
                // One run turns the globe by one cell, a tenth of a circle, so it can repeat. Odd
                // rows are shifted by half a cell; -1 % 2 is -1, which counts as odd too.
                const float turn = (float(i) + (row % 2 ? .5f : 0.f)) * pi / 5 + part * pi / 5 +
                                   std::cos(float(at) * pi / 3 + pi / 6) * .34f;
                const float rise = float(row) * .52f + std::sin(float(at) * pi / 3 + pi / 6) * .33f;
                return Vec{std::sin(turn) * std::cos(rise) * wide, -std::sin(rise) * high,
                           std::cos(turn) * std::cos(rise)};
            };
            // Three of the six edges will do, since neighbouring cells draw the others; with six,
            // shared edges would be twice as strong.
            for (int at = 0; at < 3; ++at) {
                const Vec a = corner(at), b = corner(at + 1);
                if (a.z < .1f || b.z < .1f) continue;
                const float near = 1 - std::min(1.f, std::abs((a.x + a.y * .5f) / wide - gleam) / .8f);
                heat.streak({a.x, a.y, 0}, {b.x, b.y, 0}, 1.9f, .34f + .8f * near);
            }
        }
    heat.pour(sheet, dye, .85f);
    // A Heat of its own, so that the rim has its own strength and doesn't add to the cells.
    Heat rim(sheet);
    rim.ring({}, wide, 3, .75f, high / wide);
    rim.pour(sheet, dye, .7f);
}

}  // namespace

const std::map<std::string, Painter>& blessingPainters() {
    enum { ground = 0, middle = 1 };
    static const std::map<std::string, Painter> all = {
        {"rising", {rising, 12, 2, 6, ground, rgb(0x46b85c), rgb(0xe4ffc4), 120, 160, {60, 128}, Bits::leaves}},
        {"ascend", {ascend, 14, 2, 0, ground, rgb(0xf0a028), rgb(0xfff0a8), 230, 260, {115, 205}}},
        {"shell", {shell, 12, 2, 0, middle, rgb(0x3f8ee0), rgb(0xd4f0ff), 110, 130, {55, 65}}},
    };
    return all;
}

}  // namespace drawing
