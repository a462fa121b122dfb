/*
 * Turns the description of an effect into a .jta animation, unless the fishing rod or drawLife()
 * takes it over. chosen() finds the painter by kind and joins its colours and bits with those of
 * the description; drawEffect() then has pictureOf() paint one frame after another on a fresh
 * sheet and collects them in one direction of one action. The painters here get the time as
 * `part`, between 0 and 1, and keep nothing from frame to frame, so a frame must follow from
 * `part` and the dye alone.
 */
#include "Effect.h"

#include <algorithm>
#include <functional>
#include <map>

#include "Ambient.h"
#include "Blessings.h"
#include "Chance.h"
#include "Colors.h"
#include "Debris.h"
#include "FishingRod.h"
#include "Heat.h"
#include "LargeEffects.h"
#include "Missiles.h"
#include "Strikes.h"
#include "content/Pictures.h"
#include "jta/AnimationWriter.h"
#include "stage/draw/Image.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

// A swirl that widens by 24 while it goes almost once around. Chance starts from the same seed in
// each frame, so only `part` moves a petal.
void petals(Glow& sheet, float part, const Dye& dye) {
    const float shown = smooth(0, .1f, part) * (1 - smooth(.7f, 1, part));
    Chance chance(7);
    for (int i = 0; i < 15; ++i) {
        const float angle = chance.upTo(2 * pi) + part * 6, out = chance.between(14, 30) + part * 24;
        bit(sheet, dye.bits, {std::cos(angle) * out, std::sin(angle) * out * .5f - 34 + chance.between(-26, 26), 0},
            chance.between(3, 4.8f), angle * 1.7f, dye, shown);
    }
}

void flower(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({}, 25, dye.color, .4f);
    // The trail, painted first to lie under the flower. It hangs 19 to 63 below, because the
    // flight points up.
    for (int i = 1; i < 6; ++i)
        bit(sheet, dye.bits, {std::sin(part * 6 + float(i) * 2) * 7, float(i) * 11 + 8, 0}, 3.4f, float(i) + part * 3,
            dye, 1 - float(i) * .16f);
    for (int i = 0; i < 6; ++i) {
        // One run is a sixth of a turn: petal 0 ends where petal 1 began, and as they look alike,
        // the loop has no seam. portal(), halo() and dizzy() do the same with a third, an eighth
        // and a quarter.
        const float angle = pi / 3 * (float(i) + part);
        bit(sheet, dye.bits, {std::cos(angle) * 8, std::sin(angle) * 8, 0}, 5.4f, angle + pi / 2, dye, 1);
    }
    sheet.spot({}, 4.6f, rgb(0xffd860), 1, .7f);
}

// The way out of a scene: turning rings of light on the ground and motes above.
void portal(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({}, 46, dye.color, .5f, .1f, .5f);
    sheet.spot({0, -34, 0}, 26, dye.glow, .22f, 0, 2);
    Heat heat(sheet);
    for (int i = 0; i < 3; ++i) {
        const float turn = (part + float(i)) * 2 * pi / 3;
        // These arcs start 2.09 radians apart and span 1.9; without the small gaps one couldn't
        // see them turn.
        heat.cut({}, 45, turn, turn + 1.9f, 11, 1, .5f);
        heat.cut({}, 27, turn + 1, turn + 2.6f, 7, 1.1f, .5f);
    }
    heat.pour(sheet, dye, .92f);
    Chance chance(11);
    for (int i = 0; i < 12; ++i) {
        // `up` wraps from 1 to 0, and the light of the mote is 0 at both, so it isn't seen to
        // jump.
        float angle = chance.upTo(2 * pi), up = std::fmod(chance.upTo(1) + part, 1.f), out = chance.between(14, 36);
        star(sheet, {std::cos(angle) * out, std::sin(angle) * out * .5f - up * 72, 0}, 4.6f * (1 - up * .5f), dye,
             smooth(0, .15f, up) * (1 - up));
    }
}

void halo(Glow& sheet, float part, const Dye& dye) {
    sheet.spot({}, 44, dye.color, .3f, .1f, .5f);
    Heat heat(sheet);
    heat.ring({}, 44, 3, .8f);
    heat.ring({}, 28, 2.4f, .7f);
    heat.pour(sheet, dye, .85f);
    for (int i = 0; i < 8; ++i) {
        const float turn = (part + float(i)) * pi / 4;
        // From 3 at the back to 5 in front, as if the petals came nearer. They stay petals
        // whatever bits the dye has.
        bit(sheet, Bits::petals, {std::cos(turn) * 36, std::sin(turn) * 18, 0}, 4 + std::sin(turn), turn + pi / 2, dye,
            1);
    }
}

void dizzy(Glow& sheet, float part, const Dye& dye) {
    Heat heat(sheet);
    heat.ring({0, -4, 0}, 18, 2.2f, .6f, .36f);
    heat.pour(sheet, dye, .8f);
    for (int i = 0; i < 4; ++i) {
        float turn = part * pi / 2 + pi / 2 * float(i);
        star(sheet, {std::cos(turn) * 17, std::sin(turn) * 6 - 4, 0}, 7.5f, dye, 1);
    }
}

void ripple(Glow& sheet, float part, const Dye& dye) {
    for (int i = 0; i < 3; ++i) {
        // The rings are a third of a run apart; at its widest a ring has faded out, just before it
        // starts again in the middle.
        float out = std::fmod(part + float(i) / 3, 1.f);
        sheet.arc({}, 6 + out * 34, -pi, pi, 3, dye.glow, (1 - out) * .9f, .5f);
    }
    sheet.spot({std::sin(part * 2 * pi) * 12, std::cos(part * 2 * pi) * 5, 0}, 5, dye.color, .7f, .3f, 2.2f, pi / 2);
}

void smoke(Glow& sheet, float part, const Dye& dye) {
    const float left = 1 - smooth(.5f, 1, part);
    dust(sheet, part, {0, 30, 0}, 52, dye.color);
    // What leaves the body goes up.
    Heat heat(sheet);
    for (int i = 0; i < 10; ++i) {
        const float down = float(i) * 5.5f;
        // Ten spots make one wisp: 13 thick at the top and 4 at the tail, 49.5 below, where it
        // also sways most.
        heat.spot({std::sin(part * 8 - float(i) * .55f) * (4 + float(i) * .6f), 16 - part * 92 + down, 0},
                  13 - float(i), .8f);
    }
    heat.erode(.2f + part * .5f, 9, 14, part * 60);
    heat.pour(sheet, dye, .85f * left);
    for (int i = 0; i < 5; ++i)
        star(sheet, {std::sin(float(i) * 2.1f + part * 5) * 20, 24 - part * 70 - float(i) * 9, 0}, 4.5f, dye,
             left * smooth(0, .2f, part));
}

// A bank of cloud that stays beneath whoever walks on it; its puffs swell in turn.
void cloud(Glow& sheet, float part, const Dye& dye) {
    constexpr int puffs = 14;
    for (int i = 0; i < puffs; ++i) {
        // Steps of 2.4 radians, with the root of the number as distance, spread the puffs evenly
        // over the ellipse, without rings or spokes.
        float angle = float(i) * 2.4f, out = std::sqrt((float(i) + .5f) / puffs),
              swell = std::sin((part + float(i) * .31f) * 2 * pi);
        // Upper puffs lean toward `glow` and lower ones toward `color`, as if lit from above.
        sheet.spot({std::cos(angle) * out * 44 + swell * 2, std::sin(angle) * out * 11 - 2, 0}, 17 + swell * 2,
                   mix(dye.color, dye.glow, .5f - std::sin(angle) * .5f), .85f, .3f);
    }
}

// Around a cell with an item, 32 pixels wide: light runs along its edge.
void rim(Glow& sheet, float part, const Dye& dye) {
    constexpr float half = 14.4f;
    constexpr int steps = 96;
    for (int i = 0; i < steps; ++i) {
        // The whole part of `way` picks the side, the rest goes along it from -1 to 1. Step 24
        // gives side 1 and -1, the upper right corner, so the steps go clockwise.
        const float way = float(i) / steps * 4, along = (way - std::floor(way)) * 2 - 1;
        const Vec at[] = {{along, -1, 0}, {1, along, 0}, {-along, 1, 0}, {-1, -along, 0}};
        // The factor 2 makes two lights, which go half way round in a run and so change places.
        // The + 2 keeps the value from going below 0, and the cube leaves a bright head with a
        // short tail.
        const float behind = std::fmod(float(i) / steps * 2 - part + 2, 1.f), light = behind * behind * behind;
        const Vec place = at[int(way)] * half;
        sheet.spot(place, 3.2f, dye.color, .16f + .2f * light);
        sheet.spot(place, 1.3f, mix(dye.color, dye.glow, light), .3f + .6f * light, .3f);
    }
}

// Over such a cell: sparks that come and go.
void sparks(Glow& sheet, float part, const Dye& dye) {
    Chance chance(17);
    sheet.spot({}, 15, dye.color, .2f + .08f * std::sin(part * 2 * pi));
    for (int i = 0; i < 7; ++i) {
        const Vec at{chance.between(-12, 12), chance.between(-12, 12), 0};
        // Dark at age 0 and 1, so a spark can begin again unseen.
        const float age = std::fmod(part + chance.upTo(1), 1.f), light = std::sin(age * pi);
        star(sheet, at, 2.6f * light + .2f, dye, light * light);
    }
}

// The numbers of the enum go unchanged into the effectPosition of the action. The map is static
// because chosen() returns references into it.
const std::map<std::string, Painter>& painters() {
    // In the middle of the body, at the head, on the ground behind.
    enum { free = 0, middle = 1, top = 2, behind = 3, ground = 10 };
    static const std::map<std::string, Painter> all = {
        {"petals", {petals, 10, 2, 5, free, rgb(0x7fb85a), rgb(0xdcf2a0), 200, 240, {100, 140}, Bits::leaves}},
        {"flower", {flower, 6, 2, 0, free, rgb(0xf08aa6), rgb(0xfff0f2), 200, 240, {100, 140}, Bits::petals}},
        {"portal", {portal, 12, 3, 0, free, rgb(0x4fb8a8), rgb(0xd6fff0)}},
        {"halo", {halo, 8, 4, 0, behind, rgb(0xe8b040), rgb(0xfff0b8)}},
        {"dizzy", {dizzy, 6, 3, 0, top, rgb(0xf0c040), rgb(0xfff2b0)}},
        {"ripple", {ripple, 8, 4, 0, free, rgb(0x4a8fa0), rgb(0xeafcff)}},
        {"smoke", {smoke, 9, 2, 0, middle, rgb(0xa8a0d0), rgb(0xf0ecff)}},
        {"cloud", {cloud, 8, 4, 0, free, rgb(0xb4cce0), rgb(0xffffff)}},
        {"rim", {rim, 16, 2, 0, free, rgb(0x58c96a), rgb(0xe6ffc8)}},
        {"sparks", {sparks, 16, 2, 0, free, rgb(0xe8b040), rgb(0xfff0b8)}},
    };
    return all;
}

Bits bitsOf(const Record& source, Bits otherwise) {
    static const std::map<std::string, Bits> all = {
        {"sparks", Bits::sparks}, {"leaves", Bits::leaves}, {"embers", Bits::embers},
        {"stones", Bits::stones}, {"sand", Bits::sand},     {"bolts", Bits::bolts},
        {"shards", Bits::shards}, {"blades", Bits::blades}, {"petals", Bits::petals}};
    // Without a word about bits the painter's own are kept; an unknown word throws instead of
    // passing for them.
    if (!source.has("bits")) return otherwise;
    auto found = all.find(source.str("bits"));
    if (found == all.end()) throw Error("there are no bits like " + source.str("bits"));
    return found->second;
}

// The painter that a description names, and its colours.
std::pair<const Painter&, Dye> chosen(const Record& source) {
    std::string kind = source.str("kind");
    // The first table that has the kind wins, so a name in two tables would hide the later
    // painter.
    for (const auto* all : {&painters(), &strikePainters(), &missilePainters(), &blessingPainters(), &largePainters(),
                            &ambientPainters()}) {
        auto found = all->find(kind);
        if (found == all->end()) continue;
        const Painter& painter = found->second;
        return {painter,
                {readColor(source.get("color"), painter.color), readColor(source.get("glow"), painter.glow),
                 bitsOf(source, painter.bits)}};
    }
    throw Error("there are no effects of the kind " + kind);
}

// Words of gold that leap in, for banners.
void write(Image& picture, Point middle, const std::string& text, float part) {
    // From .85 the size falls to .5 by part .2, then stays: the drawing of 720 by 160 ends up 360
    // by 80.
    double size = .5 * (1 + .7 * (1 - double(smooth(0, .2f, part)))),
           shown = double(smooth(0, .12f, part) * (1 - smooth(.85f, 1, part)));
    Ref<Image> words = content::drawSvg(
        R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="720" height="160"><defs>
        <linearGradient id="g" x2="0" y2="1"><stop offset=".2" stop-color="#fffbe0"/><stop offset=".8" stop-color="#ffb62e"/></linearGradient></defs>
        <text x="360" y="112" font-family="Noto Serif CJK SC" font-weight="900" font-size="100" text-anchor="middle"
        fill="url(#g)" stroke="#5a1a08" stroke-width="14" stroke-linejoin="round" paint-order="stroke" opacity=")svg" +
        std::to_string(shown) + "\">" + text + "</text></svg>");
    // The middle of the drawing, at 360 and 80, lands on `middle` whatever the size, so the words
    // shrink in place.
    picture.draw(*words, {.matrix = {.a = size, .d = size, .tx = middle.x - 360 * size, .ty = middle.y - 80 * size},
                          .smoothing = true});
}

Ref<Image> pictureOf(const Record& source, const Painter& painter, const Dye& dye, float part) {
    Glow sheet(painter.width, painter.height, painter.origin);
    painter.paint(sheet, part, dye);
    Ref<Image> picture = sheet.image();
    // After image(), so that the words lie over the finished light.
    if (source.has("text")) write(*picture, painter.origin, source.str("text"), part);
    return picture;
}

}  // namespace

void drawEffect(const Record& source, const std::string& path) {
    constexpr int inHand = 4;  // over who faces the viewer, behind who turns his back
    if (source.str("kind") == "fishing-rod") return drawMotions(FishingRod(), inHand, path);
    // Must come before chosen(), which throws for kinds that aren't in its tables.
    if (drawLife(source, path)) return;
    auto [painter, dye] = chosen(source);
    jta::Action action{
        .index = 0, .speed = painter.speed, .fireFrame = painter.fireFrame, .effectPosition = painter.position};
    action.repeatDelay = source.integer("pause");
    jta::Direction direction{.index = 1};  // the client turns flying effects; they point up
    // All of the sheet, for who puts it somewhere by its corner and wants to know where its middle is.
    if (source.flag("whole"))
        direction.bounds = {-painter.origin.x, -painter.origin.y, double(painter.width), double(painter.height)};
    for (int i = 0; i < painter.frames; ++i) {
        // The middle of a frame's time, never 0 or 1: 8 frames give .0625 to .9375. So the step
        // from the last frame back to the first is as long as the others, which endless effects
        // need.
        float part = (float(i) + .5f) / float(painter.frames);
        direction.frames.push_back(jta::frameOf(*pictureOf(source, painter, dye, part), painter.origin));
    }
    action.directions.push_back(std::move(direction));
    files::write(path + ".jta", jta::write({{action}}).animation);
}

}  // namespace drawing
