#include "Icons.h"

#include <algorithm>
#include <map>

#include "Colors.h"
#include "IconFile.h"
#include "Ink.h"
#include "effects/Effect.h"
#include "figures/Human.h"
#include "figures/Person.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

constexpr int side = 96;

// As large as fits.
Ref<Image> fitted(const Model& model, View view) {
    Rect seen = ink(model, view).image->visibleBounds();
    view.scale = float((side - 3) / std::max(seen.width, seen.height));
    Drawing drawing = ink(model, view);
    seen = drawing.image->visibleBounds();
    Ref<Image> icon = make<Image>(side, side);
    icon->copyFrom(*drawing.image, seen, {std::floor((side - seen.width) / 2), std::floor((side - seen.height) / 2)});
    return icon;
}

using Knot = Model::Knot;

// What lies in bags. `color` dyes what is typical of it.
void weapon(Model& model, const std::string& kind, Vec color) {
    // In an invisible hand.
    HumanLook look;
    look.weapon = kind;
    look.steel = color;
    HumanPose pose;
    pose.weapon = {.75f, 0, .7f};
    addWeapon(model, look, pose);
}

void robe(Model& model, Vec color) {
    const Vec trim = rgb(0xe0ac48);
    auto ring = [](float z, float wide, Vec tone) {
        return Model::Ring{{0, 0, z}, {wide, 0, 0}, {0, wide * .55f, 0}, tone};
    };
    model.tube({ring(0, 17, trim), ring(3, 16.6f, trim), ring(3.1f, 16.6f, color), ring(20, 11, color),
                ring(36, 12, color), ring(42, 6, color)},
               {7, .05f, 0});
    for (float end : {-1.f, 1.f})
        model.limb({{{end * 9, 0, 36}, 5}, {{end * 20, 1, 25}, 6.5f}, {{end * 25, 1, 17}, 8}}, color,
                   mix(color, trim, .5f));
    model.tube({ring(19, 11.8f, rgb(0xa83a32)), ring(23, 11.5f, rgb(0xa83a32))});
    for (float end : {-1.f, 1.f})
        model.limb({{{end * 5, 3, 42}, 1.8f}, {{0, 7.4f, 30}, 1.8f}, {{0, 7, 23}, 1.4f}},
                   end > 0 ? trim : rgb(0xf1e6cf));
}

void shield(Model& model, Vec color) {
    model.tube({{{0, -2, 0}, {20, 0, 0}, {0, 0, 24}, rgb(0x6a4a32)},
                {{0, 2, 0}, {20, 0, 0}, {0, 0, 24}, color},
                {{0, 5, 0}, {12, 0, 0}, {0, 0, 15}, mix(color, {1, 1, .9f}, .2f)}});
    model.ball({0, 6, 0}, Vec{5, 3, 5}, rgb(0xe0ac48));
}

void pill(Model& model, Vec color) {
    const Vec spots[] = {{-9, 0, 8}, {9, 2, 8}, {0, 8, 8}, {0, 3, 20}};
    for (const Vec& at : spots) model.ball(at, 8.6f, color);
}

void bottle(Model& model, Vec color) {
    auto ring = [](float z, float wide, Vec tone) { return Model::Ring{{0, 0, z}, {wide, 0, 0}, {0, wide, 0}, tone}; };
    model.tube({ring(0, 8, color), ring(5, 13, color), ring(14, 13, mix(color, {1, 1, 1}, .2f)), ring(22, 5, color),
                ring(29, 4.4f, color), ring(31, 6, color)});
    model.ball({0, 0, 34}, Vec{4.6f, 4.6f, 4.2f}, rgb(0xc23a34));
    model.tube({ring(21, 6, rgb(0xe0ac48)), ring(23.5f, 5.4f, rgb(0xe0ac48))});
}

void sweets(Model& model, Vec color) {
    model.limb({{{-14, 0, 0}, 1.2f}, {{13, 0, 44}, 1.2f}}, rgb(0xd8b57a));
    for (int i = 0; i < 5; ++i) model.ball(mix(Vec{-6, 0, 13}, Vec{11, 0, 41}, float(i) / 4), 5.6f, color);
}

void gem(Model& model, Vec color) {
    auto ring = [&](float z, float wide, float light) {
        return Model::Ring{{0, 0, z}, {wide, 0, 0}, {0, wide, 0}, mix(color * .7f, {1, 1, 1}, light)};
    };
    model.tube({ring(0, .5f, 0), ring(15, 15, .15f), ring(20, 15, .35f), ring(26, 8, .55f)}, {6, .06f, 0});
}

void shoot(Model& model, Vec color) {
    for (int i = 0; i < 6; ++i) {
        float z = float(i) * 6;
        model.tube({{{0, 0, z}, {10 - float(i), 0, 0}, {0, 10 - float(i), 0}, mix(rgb(0x9a7448), color, float(i) / 5)},
                    {{0, 0, z + 13},
                     {5 - float(i) * .7f, 0, 0},
                     {0, 5 - float(i) * .7f, 0},
                     mix(rgb(0xc89a60), color, float(i) / 5)}});
    }
}

void herb(Model& model, Vec color) {
    for (int i = -3; i <= 3; ++i) {
        float out = float(i) * 5;
        model.limb({{{0, 0, 0}, 1.4f}, {{out * .6f, 0, 20}, 3.4f}, {{out * 1.5f, 0, 38 - std::abs(out) * .5f}, .7f}},
                   rgb(0x4d8a4c), color, .4f, {0, 1, 0});
    }
    model.tube(
        {{{0, 0, 4}, {4.5f, 0, 0}, {0, 4, 0}, rgb(0xc23a34)}, {{0, 0, 8}, {5, 0, 0}, {0, 4.4f, 0}, rgb(0xc23a34)}});
}

void tooth(Model& model, Vec color) {
    model.limb({{{-9, 0, 34}, 7.4f}, {{2, 0, 22}, 6}, {{7, 0, 8}, 3.4f}, {{6, 0, 0}, .6f}}, color, {1, 1, 1});
    model.ball({-10, 0, 37}, Vec{8, 8, 4.5f}, rgb(0xe0ac48));
}

void fish(Model& model, Vec color) {
    model.limb({{{-20, 0, 12}, 2}, {{-10, 0, 16}, 9}, {{6, 0, 17}, 8}, {{18, 0, 20}, 2.4f}}, color,
               mix(color, {1, 1, .9f}, .4f), .5f, {0, 1, 0});
    for (float side : {-1.f, 1.f})
        model.limb({{{18, 0, 20}, 2}, {{28, 0, 20 + side * 9}, 4}}, color * .85f, .3f, {0, 1, 0});
    model.limb({{{-4, 0, 23}, 3}, {{5, 0, 28}, 2}}, color * .85f, .3f, {0, 1, 0});
    model.ball({-16, 5, 17}, 1.8f, rgb(0x2a1f2b));
}

void card(Model& model, Vec color) {
    const Vec gold = rgb(0xe0ac48);
    model.box({0, 0, 0}, {18, 0, 0}, {0, 1, 0}, {0, 0, 25}, gold);
    model.box({0, 1.4f, 0}, {15.5f, 0, 0}, {0, 1, 0}, {0, 0, 22.5f}, rgb(0xf6ead0));
    for (int i = 0; i < 6; ++i) {
        const float angle = pi / 3 * float(i);
        model.ball({std::cos(angle) * 6.4f, 3, std::sin(angle) * 6.4f + 2}, Vec{5, 1.5f, 5}, color);
    }
    model.ball({0, 4, 2}, Vec{3.4f, 2, 3.4f}, gold);
}

void talisman(Model& model, Vec color) {
    model.box({0, 0, 0}, {12.5f, 0, 0}, {0, .8f, 0}, {0, 0, 27}, color);
    const Vec cinnabar = rgb(0xb8281e);
    model.ball({0, 2, 19}, Vec{4, 1, 4}, cinnabar);
    for (float z : {9.f, 1.f, -7.f})
        model.limb({{{-8, 2, z - 2}, 1.1f}, {{0, 2, z + 2}, 1.7f}, {{8, 2, z - 2}, 1.1f}}, cinnabar);
    model.limb({{{0, 2, 14}, 1.4f}, {{0, 2, -10}, 1.6f}, {{-6, 2, -17}, 1.4f}, {{5, 2, -21}, 1}}, cinnabar);
}

void box(Model& model, Vec color) {
    const Vec gold = rgb(0xf0bc54);
    auto ring = [](float z, float wide, Vec tone) {
        return Model::Ring{{0, 0, z}, {wide, 0, 0}, {0, wide * .75f, 0}, tone};
    };
    model.tube({ring(0, 20, color), ring(17, 22, color), ring(17.1f, 23, gold), ring(20, 23, gold),
                ring(20.1f, 22, mix(color, {1, 1, 1}, .15f)), ring(29, 17, mix(color, {1, 1, 1}, .25f))});
    model.ball({0, 17, 18}, Vec{4.5f, 3, 5}, gold);
}

void collar(Model& model, Vec color) {
    constexpr int beads = 14;
    for (int i = 0; i < beads; ++i) {
        const float angle = 2 * pi * float(i) / beads;
        model.ball({std::cos(angle) * 19, 0, std::sin(angle) * 19 + 24}, i % 2 ? 4.6f : 3.8f,
                   i % 2 ? color : mix(color, {1, 1, 1}, .35f));
    }
    model.ball({0, 3, 1}, 7, rgb(0xf0bc54));
    model.ball({0, 9, -1}, 2, rgb(0x4a2a10));
}

// What lies around the body from below to above, as wide as deep.
Model::Ring hoop(Vec at, float wide, Vec color) { return {at, {wide, 0, 0}, {0, wide, 0}, color}; }

void hat(Model& model, Vec color) {
    model.tube({hoop({0, 0, 0}, 17, color * .7f), hoop({0, 0, 5}, 18, rgb(0xe0ac48)), hoop({0, 0, 8}, 16, color),
                hoop({0, 0, 18}, 12, mix(color, {1, 1, 1}, .15f)), hoop({0, 0, 23}, 3, color)});
    model.ball({0, 0, 26}, 4.5f, rgb(0xd8443c));
}

void boots(Model& model, Vec color) {
    for (float side : {-10.f, 10.f}) {
        model.tube({hoop({side, 0, 3}, 6, color), hoop({side, 0, 20}, 6.5f, color),
                    hoop({side, 0, 25}, 8, rgb(0xe0ac48)), hoop({side, 0, 28}, 7.5f, rgb(0xf1e6cf))});
        model.ball({side, 5, 3}, Vec{6.5f, 10, 5}, color * .85f);
    }
}

void gloves(Model& model, Vec color) {
    model.tube({hoop({0, 0, 0}, 10, rgb(0xe0ac48)), hoop({0, 0, 8}, 7.5f, color), hoop({0, 0, 12}, 9, color)});
    model.ball({0, 0, 18}, Vec{11, 6, 9}, color);
    for (float finger : {-8.f, -2.7f, 2.7f, 8.f}) model.ball({finger, 0, 29}, Vec{2.6f, 3, 8}, color);
    model.ball({13, 2, 19}, Vec{3, 3, 6}, mix(color, {1, 1, 1}, .15f));
}

void fingerRing(Model& model, Vec color) {
    constexpr int parts = 40;
    for (int i = 0; i < parts; ++i) {
        const float angle = 2 * pi * float(i) / parts;
        model.ball({std::cos(angle) * 14, 0, std::sin(angle) * 14 + 14}, 2.8f, rgb(0xe8b850));
    }
    model.ball({0, 2, 31}, Vec{7, 6, 6}, color);
}

void ore(Model& model, Vec color) {
    for (auto [at, size] : {std::pair(Vec{-9, 0, 8}, 11.f), {{9, 2, 7}, 10.f}, {{0, -2, 19}, 9.f}})
        model.tube({{at - Vec{0, 0, size}, {size * .6f, 0, 0}, {0, size * .6f, 0}, color * .6f},
                    {at, {size, 0, 0}, {0, size, 0}, color},
                    {at + Vec{0, 0, size}, {size * .35f, 0, 0}, {0, size * .35f, 0}, mix(color, {1, 1, 1}, .5f)}},
                   {5, .08f, 0});
}

Ref<Image> thing(const Record& source) {
    static const std::map<std::string, void (*)(Model&, Vec)> things = {
        {"robe", robe}, {"shield", shield},     {"pill", pill},     {"bottle", bottle},  {"sweets", sweets},
        {"gem", gem},   {"shoot", shoot},       {"herb", herb},     {"tooth", tooth},    {"fish", fish},
        {"card", card}, {"talisman", talisman}, {"box", box},       {"collar", collar},  {"ore", ore},
        {"hat", hat},   {"boots", boots},       {"gloves", gloves}, {"ring", fingerRing}};
    std::string kind = source.str("thing");
    Vec color = readColor(source.get("color"), rgb(0xdfe8ea));
    Model model;
    if (auto found = things.find(kind); found != things.end())
        found->second(model, color);
    else
        weapon(model, kind, color);
    if (model.parts().empty()) throw Error("there are no icons of " + kind);
    return fitted(model, {.turn = 180});
}

// An effect on a dark plate.
Ref<Image> skill(const Record& source) {
    Ref<Image> icon = make<Image>(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            float away = std::hypot(float(x) - side * .4f, float(y) - side * .35f) / side;
            Vec tone = mix(rgb(0x3c6a70), rgb(0x14262e), smooth(0, .85f, away));
            icon->setPixel(
                x, y, 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255));
        }
    Ref<Image> effect = effectPicture(source);
    Rect seen = effect->visibleBounds();
    double scale = (side - 4) / std::max({seen.width, seen.height, 1.0});
    Ref<Image> small =
        effect->copy(seen)->resized(std::max(1, int(seen.width * scale)), std::max(1, int(seen.height * scale)));
    icon->copyFrom(*small, small->rect(), {double((side - small->width()) / 2), double((side - small->height()) / 2)},
                   true);
    return icon;
}

}  // namespace

void drawIcons(const Record& list, const std::string& folder) {
    for (auto [category, draw] : {std::pair("item", &thing), {"skill", &skill}}) {
        const Record* icons = list.record(category);
        if (!icons) throw Error(std::string("there are no icons for ") + category);
        for (const Record::Entry& icon : *icons) {
            if (!icon.value.record()) throw Error("the icon " + std::string(icon.key.view()) + " is empty");
            saveIcon(*draw(*icon.value.record()), folder + "/" + category + "/" + std::string(icon.key.view()));
        }
    }
}

}  // namespace drawing
