/*
 * Draws a scene that hangs in the air, an airship, a dragon or a door, and writes its animation
 * and its grid for walking. drawFloating() chooses the builder by kind; the builder fills a Model
 * and returns a Deck, from which writeGrid() marks the cells. The ship is drawn once and only its
 * mist changes, the dragon is built anew for each of six frames, and the door has a single frame.
 * Chance starts from fixed seeds here, so the mist keeps its puffs from frame to frame.
 */
#include "Floating.h"

#include <algorithm>

#include "Colors.h"
#include "Glow.h"
#include "Ink.h"
#include "Making.h"
#include "content/PathGrid.h"
#include "jta/AnimationWriter.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;
using content::GridCell;

namespace {

constexpr float seenFrom = 30;  // degrees above the ground, as all scenes

// Half sides of the ground that it covers, along the axes of the grid.
struct Deck {
    // Below 0 for something that covers no ground at all.
    float alongX, alongY;
    // Whether one can stand on it; if not, the ground it covers blocks everything.
    bool carries;
};

// A ship of the clouds: its deck is the ground, its bow points to the lower left. Masts and cabin stand
// where nobody can walk behind them.
Deck airship(Model& model) {
    constexpr float length = 150, wide = 60;
    // Turns the upper and lower edge of a cross-section into a centre and a half height: a top of
    // 0 and a low of -46 give -23 and 23.
    auto rib = [](float along, float half, float top, float low, Vec color) {
        return Model::Ring{{0, along, (top + low) / 2}, {half, 0, 0}, {0, 0, (top - low) / 2}, color};
    };
    model.tube({rib(-length - 52, 3, 30, 20, red), rib(-length - 34, 24, 12, -16, wood), rib(-length, 48, 2, -36, wood),
                rib(-60, wide + 6, 0, -46, wood), rib(70, wide + 6, 0, -46, wood), rib(length, 54, 2, -38, wood),
                rib(length + 44, 34, 16, -18, wood), rib(length + 52, 28, 20, -6, red)});
    for (float down : {-10.f, -20.f, -30.f})
        for (float side : {-1.f, 1.f})
            model.limb({{{side * (52 + down * .35f), -length + 4, down}, 1.1f},
                        {{side * (70 + down * .5f), -20, down - 2}, 1.1f},
                        {{side * (58 + down * .4f), length, down}, 1.1f}},
                       wood * .72f);
    // The planks share a group, which goes back to 0 after them so that the rest of the ship stays
    // out of it.
    model.group = 3;
    for (int i = 0; i < 26; ++i) {
        // The 26 planks are about 11.5 apart and fill the deck from -150 to 150, each .6 shorter
        // at both edges to leave a seam. Further than 110 from the middle their half width drops
        // from 60 to 51.6, as the hull narrows too.
        float along = -length + (float(i) + .5f) * length / 13, half = wide * (std::abs(along) > 110 ? .86f : 1);
        model.box({0, along, 2}, {half, 0, 0}, {0, length / 26 - .6f, 0}, {0, 0, 2},
                  i % 2 ? rgb(0xd8b084) : rgb(0xcba276));
    }
    model.group = 0;
    for (float side : {-1.f, 1.f}) {
        std::vector<Knot> rail;
        for (int i = 0; i <= 14; ++i) {
            float along = -length - 20 + float(i) * (2 * length + 40) / 14;
            // The fourth power keeps the rail nearly straight amidships and draws it in at the
            // ends: x is 63 in the middle and about 45.7 at 170. The 235 has to stay above 170, or
            // the two rails would meet or cross.
            Vec post{side * (wide + 3) * (1 - std::pow(std::abs(along) / 235, 4.f)), along, 0};
            rail.push_back({post + Vec{0, 0, 13}, 2.3f});
            model.limb({{post, 1.7f}, {post + Vec{0, 0, 13}, 1.7f}}, red);
        }
        model.limb(rail, red);
        model.limb({{{side * 50, -length, -18}, 3}, {{side * 66, 0, -24}, 3}, {{side * 52, length, -20}, 3}}, gold);
    }
    // The cabin at the stern and the sail in front of it.
    model.box({0, length + 20, 26}, {27, 0, 0}, {0, 15, 0}, {0, 0, 20}, rgb(0xf0dcb8));
    model.tube({{{0, length + 20, 46}, {38, 0, 0}, {0, 24, 0}, rgb(0x2f7f70)},
                {{0, length + 20, 52}, {30, 0, 0}, {0, 17, 0}, rgb(0x3f9484)},
                {{0, length + 20, 66}, {6, 0, 0}, {0, 4, 0}, rgb(0x3f9484)}});
    model.limb({{{0, length + 2, 0}, 4}, {{0, length + 2, 178}, 2.6f}}, wood * .8f);
    for (int i = 0; i < 6; ++i) {
        // Panels are 16 apart and 15.2 high, and the yard lies in the gap, 8 below the centre. The
        // third panel is the widest with a half width of 54; the lowest has 40 and the highest 33.
        float up = 76 + float(i) * 16, half = 54 - std::abs(float(i) - 2) * 7;
        model.box({0, length - 4, up}, {half, 0, 0}, {0, 1.2f, 0}, {0, 0, 7.6f}, i % 2 ? rgb(0xf3e4c4) : rgb(0xe8d2a8));
        model.limb({{{-half - 3, length - 6, up - 8}, 1.5f}, {{half + 3, length - 6, up - 8}, 1.5f}}, wood);
    }
    model.ball({0, length + 2, 181}, 5, gold);
    // A dragon leads; lanterns hang on both sides of the deck.
    model.limb({{{0, -length - 34, 8}, 9}, {{0, -length - 52, 30}, 7}, {{0, -length - 50, 50}, 6}}, rgb(0x2f7f70));
    model.limb({{{0, -length - 48, 52}, 8}, {{0, -length - 70, 48}, 5}}, rgb(0x3f9484));
    model.ball({0, -length - 76, 50}, 4, gold);
    // lantern() takes a Making, so the ship's model is wrapped in one with a fixed seed.
    Making make{model, Chance(1)};
    for (float side : {-1.f, 1.f}) {
        model.limb({{{side * 3, -length - 48, 58}, 2.2f}, {{side * 8, -length - 34, 74}, .8f}}, gold);
        model.ball({side * 6.5f, -length - 54, 55}, 1.8f, rgb(0xfff0b0));
        for (float along : {-90.f, 90.f}) {
            const Vec post{side * (wide + 1), along, 0};
            model.limb({{post, 1.6f}, {post + Vec{0, 0, 42}, 1.5f}, {post + Vec{side * 10, 0, 44}, 1.2f}}, red);
            lantern(make, post + Vec{side * 10, 0, 27});
        }
    }
    return {length, wide - 8, true};
}

// A dragon that swims through the air to the right; `part` is how far its waves have come.
Deck dragon(Model& model, float part) {
    constexpr int rings = 46;
    constexpr float half = 190;
    model.scale = 1.4f;
    const Vec scale = rgb(0x4fa79c), back = rgb(0x2f7f78), belly = rgb(0xf2e6c0), mane = rgb(0xf7d070);
    auto spine = [&](float along) {  // from the tail, 0, to the neck, 1
        // The body holds 1.7 waves. A part going from 0 to 1 moves them by one whole turn, so the
        // last frame leads back into the first. calm is 1 up to about .73 and sinks to .36 at the
        // neck, which keeps the head steadier than the body.
        const float wave = 2 * pi * (along * 1.7f - part), calm = std::min(1.f, (1.15f - along) * 2.4f);
        // x falls from 190 at the tail to about -137 at the neck; the half turn that
        // drawFloating() gives the model makes it fly to the right.
        return Vec{half - along * 2 * half * .86f, std::cos(wave) * 16 * calm, std::sin(wave) * 30 * calm + along * 12};
    };
    // Grows from 3 at the tail to 22 at .8 and stays there. Without the cap at 1 the sine would
    // fall again and thin the neck.
    auto girth = [](float along) { return 3 + 19 * std::pow(std::sin(std::min(along * 1.25f, 1.f) * pi / 2), 1.2f); };
    std::vector<Knot> body, under;
    for (int i = 0; i <= rings; ++i) {
        const float along = float(i) / rings, thick = girth(along);
        body.push_back({spine(along), thick});
        // The belly is a second, thinner body: lowered by .42 of the thickness and with .72 of its
        // radius, it shows .14 below the first. The 3 in y brings it toward the viewer once the
        // model is turned.
        under.push_back({spine(along) + Vec{0, 3, -thick * .42f}, thick * .72f});
    }
    model.limb(body, scale, scale * 1.06f);
    model.lined = false;
    model.limb(under, belly);
    model.lined = true;
    // Every second knot from 2 to 44 carries a spike, 22 in all, leaning back toward the tail.
    for (int i = 2; i < rings; i += 2) {
        const Knot& knot = body[size_t(i)];
        model.limb({{knot.at + Vec{0, 0, knot.radius * .8f}, knot.radius * .34f},
                    {knot.at + Vec{9, 0, knot.radius * 1.7f + 3}, .8f}},
                   mane);
    }
    // Its tail ends in a flame, and its legs trail behind.
    for (float up : {-14.f, -3.f, 10.f})
        model.limb(
            {{body[0].at, 4}, {body[0].at + Vec{20, 0, up * .6f}, 4.5f}, {body[0].at + Vec{46, 0, up * 1.7f}, .6f}},
            mane);
    for (float along : {.4f, .78f})
        for (float side : {1.f, -1.f}) {
            // The hip sits on the spine, so the legs rise and sink with the wave. Knee and paw lie
            // at a higher x, which is toward the tail.
            const Vec hip = spine(along) + Vec{0, side * 12, -girth(along) * .6f}, knee = hip + Vec{20, side * 6, -20},
                      paw = knee + Vec{24, 0, -4};
            model.limb({{hip, 8}, {knee, 5.5f}, {paw, 4.5f}}, back);
            for (float claw : {-5.f, 0.f, 5.f})
                model.limb({{paw, 2.4f}, {paw + Vec{11, claw, -4 - std::abs(claw) * .4f}, .6f}}, belly);
        }
    // Everything on the head is placed from the last knot, so it follows the neck in each frame.
    const Vec head = body.back().at + Vec{-16, 0, 6};
    for (int i = 0; i < 7; ++i)
        model.limb({{head + Vec{10, 0, 14 - float(i) * 5}, 7},
                    {head + Vec{52 - std::abs(float(i) - 2) * 5, 0, 32 - float(i) * 11}, .8f}},
                   i % 2 ? mane : mane * .9f);
    model.ball(head, {22, 18, 17}, scale);
    model.limb({{head + Vec{-8, 0, 1}, 14}, {head + Vec{-40, 0, -3}, 10}}, scale, scale * 1.05f);
    model.limb({{head + Vec{-4, 0, -13}, 8}, {head + Vec{-33, 0, -18}, 5}}, belly);
    model.ball(head + Vec{-45, 0, 2}, {8, 9, 7}, scale * 1.08f);
    for (float side : {1.f, -1.f}) {
        const Vec brow = head + Vec{0, side * 10, 13};
        model.limb({{brow, 4.4f}, {brow + Vec{18, side * 5, 20}, 3.2f}, {brow + Vec{42, side * 8, 24}, .9f}}, gold);
        model.limb({{brow + Vec{18, side * 5, 20}, 2.6f}, {brow + Vec{22, side * 8, 36}, .8f}}, gold);
        model.limb({{head + Vec{-46, side * 8, -2}, 1.6f},
                    {head + Vec{-58, side * 22, -16}, 1.3f},
                    {head + Vec{-30, side * 34, -34}, .5f}},
                   mane);
        model.ball(head + Vec{-14, side * 15, 6}, {5, 3.4f, 4.4f}, rgb(0xfffbe8));
        model.ball(head + Vec{-16, side * 18, 6}, {2.4f, 1.4f, 3}, rgb(0x1c2a30));
    }
    // With half sides below 0 each cell of the grid falls outside, and writeGrid() takes its
    // larger size.
    return {-1, -1, false};
}

// A slab of stone that closes a gate.
Deck door(Model& model) {
    constexpr float half = 62, high = 96;
    model.box({0, 0, high / 2}, {half, 0, 0}, {0, 7, 0}, {0, 0, high / 2}, rgb(0x8f958c));
    model.lined = false;
    // Tiles are 24 apart sideways and 23 upward. The remainder spreads five shades without using
    // chance: i of 2 in row 1 gives 17 % 5 = 2, a factor of .98.
    for (int row = 0; row < 4; ++row)
        for (int i = 0; i < 5; ++i)
            model.box({-half + 14 + float(i) * 24, -7.6f, 14 + float(row) * 23}, {10, 0, 0}, {0, .8f, 0}, {0, 0, 9.5f},
                      rgb(0xa8aea2) * (.92f + .03f * float((i * 7 + row * 3) % 5)));
    model.lined = true;
    model.ball({0, -9, 50}, {21, 4, 21}, rgb(0x5f7a74));
    model.ball({0, -11, 50}, {14, 4, 14}, rgb(0x7fd0b8));
    for (int i = 0; i < 8; ++i) {
        // Eight studs, 45 degrees apart, at a radius of 27 around the disc of 21.
        float angle = float(i) * pi / 4;
        model.ball({std::cos(angle) * 27, -8, 50 + std::sin(angle) * 27}, {3.4f, 3, 3.4f}, gold);
    }
    return {8, half, false};
}

// Mist under a ship, its puffs swelling in turn.
void clouds(Glow& sheet, float part) {
    // Starting over with the same seed gives each puff the same place, size and phase in each
    // frame, so only part moves it. A draw made in some frames but not in others would shift all
    // later ones and make the mist jump.
    Chance chance(6);
    for (int i = 0; i < 60; ++i) {
        // Along the hull, most of them under its middle and the side that one sees.
        const float along = chance.between(-1.15f, 1.1f), under = chance.between(0, 1),
                    swell = std::sin((part + chance.upTo(1)) * 2 * pi);
        // y changes half as much as x along the hull, 75 against 150, which is how a diagonal on
        // the ground looks from this height.
        const Vec at{-along * 150 + under * 46, along * 75 + 34 + under * 34 * (1 - along * along * .5f) + swell * 2,
                     0};
        sheet.spot(at, chance.between(16, 34) + swell * 2, mix({1, 1, 1}, rgb(0xb4cfe4), under * .8f), .34f, .1f, .6f);
    }
}

void writeGrid(const Deck& deck, const std::string& path) {
    // The scene's own place is in the middle. What is far larger than its ground is still seen to come.
    const int half = deck.alongX < 0 ? 24 : 12;
    // Twice as wide as high, like the ground in this view: 960 by 480, or 1920 by 960 for a Deck
    // below 0.
    content::PathGrid grid(40 * half * 2, 20 * half * 2);
    grid.baseColumn = 2 * half;
    grid.baseRow = 2 * half;
    Point base = grid.centre(grid.baseColumn, grid.baseRow);
    for (int row = 0; row < grid.rows(); ++row)
        for (int column = 0; column < grid.columns(); ++column) {
            Point at = grid.centre(column, row);
            // From 30 degrees the ground looks half as deep as it is, so dy is doubled to undo
            // that. The square root of one half keeps lengths true while turning by 45 degrees: 60
            // across and 30 down become 60 and 60, which makes about 84.9 on one axis and 0 on the
            // other.
            double dx = at.x - base.x, dy = (at.y - base.y) * 2, slant = std::sqrt(.5);
            GridCell& cell = grid.at(column, row);
            cell = {};
            if (std::abs((dx + dy) * slant) > deck.alongX || std::abs((dy - dx) * slant) > deck.alongY) {
                cell.tag = cell.projectionTag = GridCell::OUTSIDE_TAG;
                cell.value = cell.projectionValue = GridCell::OUTSIDE;
            } else {
                cell.value = deck.carries ? GridCell::FREE : GridCell::BLOCKS_ALL;
                // One can't walk aboard, only leap.
                cell.projectionValue = deck.carries ? GridCell::BLOCKS_WALKING : GridCell::BLOCKS_ALL;
            }
        }
    // Has to wait until all cells have their values.
    grid.numberAreas();
    files::write(path, grid.write());
}

}  // namespace

void drawFloating(const Record& source, const std::string& maps, const std::string& name) {
    constexpr int moments = 6;
    const std::string kind = source.str("kind");
    const bool sails = kind == "airship", swims = kind == "dragon";
    // Other kinds are refused before anything is written, as the choice below would take them for
    // a door.
    if (!sails && !swims && kind != "door") throw Error("there are no floating scenes of the kind " + kind);
    Deck deck;
    // Sets deck as well as drawing, so it has to run before writeGrid(). Each call starts with a
    // new Model, so nothing is left over from the frame before.
    auto draw = [&](float part) {
        Model model;
        model.detail = 1.5f;
        model.turn = swims ? pi : pi / 4;
        deck = sails ? airship(model) : swims ? dragon(model, part) : door(model);
        return ink(model, {.turn = 0, .height = seenFrom});
    };
    Drawing drawing = draw(0);

    jta::Action action{.index = 0, .speed = 5};
    jta::Direction& direction = action.directions.emplace_back();
    direction.index = 1;
    for (int i = 0; i < (sails || swims ? moments : 1); ++i) {
        const float part = float(i) / moments;
        if (swims && i > 0) drawing = draw(part);
        Ref<Image> picture = make<Image>(760, 560);
        const Point ground{380, 330};
        // Puts the drawing's own ground point on the same pixel in each frame, so the scene
        // doesn't jump if the size of the drawing changes.
        picture->copyFrom(*drawing.image, drawing.image->rect(),
                          {ground.x - drawing.ground.x, ground.y - drawing.ground.y});
        // The picture is new for each frame, so the mist goes over a clean copy of the ship and
        // doesn't pile up.
        if (sails) {
            Glow sheet(picture->width(), picture->height(), ground);
            clouds(sheet, part);
            Ref<Image> mist = sheet.image();
            picture->copyFrom(*mist, mist->rect(), {}, true);
        }
        direction.frames.push_back(jta::frameOf(*picture, ground));
    }
    files::write(maps + "/floating/" + name + ".jta", jta::write({{action}}).animation);
    writeGrid(deck, maps + "/" + name + ".dat");
}

}  // namespace drawing
