// Effects that need more room than a body: what fills an area, and the moments that a scene stops for.
#include "LargeEffects.h"

#include <algorithm>

#include "Chance.h"

namespace drawing {

namespace {

// The ground opens: earth flies, then a column of light in which somebody can rise.
void eruption(Glow& sheet, float part, const Dye& dye) {
    float light = smooth(.25f, .5f, part) * (1 - smooth(.8f, 1, part));
    sheet.spot({0, -70, 0}, 44, dye.glow, .55f * light, .1f, 2.1f);
    sheet.arc({}, 52, -pi, pi, 7, dye.glow, light, .5f);
    Chance chance(17);
    for (int i = 0; i < 30; ++i) {
        float angle = chance.upTo(2 * pi), speed = chance.between(50, 150), aside = std::cos(angle) * speed * part;
        float up = speed * 2.4f * part * (1.15f - part), grain = chance.between(3, 8);
        Vec earth = mix(dye.color, rgb(0x5a4028), chance.upTo(1));
        sheet.spot({aside, std::sin(angle) * 26 * part - up, 0}, grain, earth, 1 - smooth(.8f, 1, part), .75f, .8f,
                   angle);
    }
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * pi / 6, out = 30 + 50 * std::sqrt(part);
        sheet.spot({std::cos(angle) * out, std::sin(angle) * out * .5f - part * 14, 0}, 20 + 12 * part, dye.color,
                   .55f * (1 - smooth(.45f, 1, part)), .2f);
    }
}

// Water that bursts out of the ground and falls back, long enough for something large to come with it.
void geyser(Glow& sheet, float part, const Dye& dye) {
    float high = 190 * smooth(0, .35f, part) * (1 - smooth(.8f, 1, part));
    float fade = smooth(0, .08f, part) * (1 - smooth(.88f, 1, part));
    for (int i = 0; i < 4; ++i) {
        float out = std::fmod(part * 3 + float(i) / 4, 1.f);
        sheet.arc({}, 24 + out * 96, -pi, pi, 6, dye.glow, (1 - out) * fade, .5f);
    }
    for (float up = 0; up < high; up += 9) {
        float sway = std::sin(up / 26 - part * 40) * 6, wide = 27 + up * .07f;
        sheet.spot({sway, -up, 0}, wide, mix(dye.color, dye.glow, up / 260), .3f * fade, .4f);
    }
    Chance chance(23);
    for (int i = 0; i < 60; ++i) {
        float flight = std::fmod(part * 3 + chance.upTo(1), 1.f), way = chance.between(-110, 110);
        float up = high * .9f + 70 * flight - (high + 110) * flight * flight;
        sheet.spot({way * flight, -std::max(up, -20.f), 0}, chance.between(2.5f, 6.5f), dye.glow,
                   fade * (1 - flight * .6f), .35f, 1.5f);
    }
    for (int i = 0; i < 14; ++i) {
        float angle = float(i) * 2 * pi / 14 + part * 3;
        sheet.spot({std::cos(angle) * 44, std::sin(angle) * 20, 0}, 17, {1, 1, 1}, .5f * fade, .2f);
    }
}

// Black powder: a flash, fire, and smoke that fills the view.
void explosion(Glow& sheet, float part, const Dye& dye) {
    float out = 60 + 200 * std::sqrt(part), fire = 1 - smooth(.3f, .75f, part), smoke = 1 - smooth(.7f, 1, part);
    Chance chance(29);
    for (int i = 0; i < 46; ++i) {
        float angle = chance.upTo(2 * pi), far = out * std::sqrt(chance.upTo(1)), size = chance.between(34, 74);
        Vec at{std::cos(angle) * far * 1.15f, std::sin(angle) * far * .72f - part * 46, 0};
        float heat = std::max(0.f, 1 - far / out - part * .5f) * fire;
        Vec soot = mix(rgb(0x1c1820), rgb(0x6a5a58), chance.upTo(.8f));
        sheet.spot(at, size * (.6f + part * .6f), mix(soot, dye.color, std::min(1.f, heat * 2)), .8f * smoke, .25f);
        if (heat > .2f) sheet.spot(at, size * .5f, dye.glow, heat, .1f);
    }
    for (int i = 0; i < 40; ++i) {
        float angle = chance.upTo(2 * pi), far = out * chance.between(.7f, 1.3f);
        star(sheet, {std::cos(angle) * far * 1.1f, std::sin(angle) * far * .75f, 0}, chance.between(3, 8), dye, fire);
    }
    sheet.spot({}, 260 * (1 - part), {1, 1, .9f}, 1 - smooth(.05f, .3f, part), .3f, .75f);
}

// A sword of legend, spotted like a leopard, turns in its light.
void relic(Glow& sheet, float part, const Dye& dye) {
    float turn = part * 2 * pi, rise = std::sin(turn) * 6, shine = .8f + .2f * std::sin(turn * 2);
    for (int i = 0; i < 12; ++i) {
        float angle = turn / 12 + float(i) * pi / 6;
        sheet.spot({std::sin(angle) * 78, -std::cos(angle) * 78, 0}, 11, dye.glow, .3f * shine, 0, 7, angle);
    }
    sheet.spot({}, 112, dye.color, .42f * shine, .1f);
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

const std::map<std::string, Painter>& largePainters() {
    enum { free = 0, middle = 1, ground = 10 };
    static const std::map<std::string, Painter> all = {
        {"eruption", {eruption, 16, 2, 9, free, rgb(0x9a744a), rgb(0xffe6a0), 360, 320, {180, 240}}},
        {"geyser", {geyser, 24, 3, 0, free, rgb(0x3f94b8), rgb(0xe6fbff), 300, 330, {150, 260}}},
        {"explosion", {explosion, 18, 2, 0, free, rgb(0xe8541c), rgb(0xffd25a), 620, 420, {310, 210}}},
        {"relic", {relic, 16, 3, 0, free, rgb(0xe0a030), rgb(0xfff0b4), 440, 440, {220, 160}}},
        {"light-fish", {lightFish, 10, 3, 0, free, rgb(0x2f9ac8), rgb(0xc8ffff), 120, 80, {60, 40}}},
        {"banner", {glory, 20, 3, 0, free, rgb(0xb8541c), rgb(0xffe9a0), 360, 160, {180, 80}}},
    };
    return all;
}

}  // namespace drawing
