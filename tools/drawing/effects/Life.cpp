// Animals and plants of a scene that move.
#include <algorithm>
#include <functional>

#include "Ambient.h"
#include "Colors.h"
#include "Ink.h"
#include "figures/Figure.h"
#include "jta/AnimationWriter.h"
#include "scenes/Making.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

constexpr int drawnDirections = 5;  // the client mirrors the others

// ---- Fish, seen through the water. `way` is where it swims: 0 to the right, turning clockwise.

void fish(Glow& sheet, float part, const Dye& dye, float way, bool shines) {
    const float turn = part * 2 * pi;
    // The .6 flattens both axes as the ground is seen from above at a slant.
    const Vec ahead{std::cos(way), std::sin(way) * .6f, 0}, aside{-std::sin(way), std::cos(way) * .6f, 0};
    // Turns a place on the body into one on the sheet, bent by the swimming. The sway is 0 at 9,
    // near the head, and reaches about 4.8 at -21, the end of the tail; fins placed through this
    // follow the body.
    auto at = [&](float along, float off) {
        return ahead * along + aside * (off + std::sin(turn - along * .13f) * (9 - along) * .16f);
    };
    // One that shines has a halo of its own light; the others cast a shadow, shifted down and to
    // the right as if on the bed below.
    if (shines)
        sheet.spot({}, 27, dye.color, .42f, .05f, .7f);
    else
        sheet.spot(at(-2, 0) + Vec{3, 9, 0}, 9, rgb(0x143c48), .22f, .1f, .6f);
    const float full = shines ? .95f : .8f;
    for (int i = 0; i < 9; ++i) {
        const float back = float(i) / 8;
        // The body is nine overlapping spots from 12 to -13. The sine makes them about 3.2 at the
        // nose, widest before the middle and 2 at the tail. Without shining, the third, sixth and
        // seventh take the second colour as patches.
        sheet.spot(at(12 - back * 25, 0), 5.2f * std::sin(.55f + back * 2.3f) + .5f,
                   shines ? mix(dye.glow, dye.color, back) : (i == 2 || i == 5 || i == 6 ? dye.glow : dye.color), full,
                   .6f);
    }
    for (float side : {-1.f, 1.f}) {
        sheet.spot(at(-17, side * 2.4f), 3, dye.glow, full * .75f, .2f);
        sheet.spot(at(-21, side * 4), 2.4f, dye.glow, full * .55f, .2f);
        sheet.spot(at(4, side * 6), 2.3f, dye.glow, full * .6f, .2f);
    }
}

// ---- Butterflies, dragonflies and white herons

void butterfly(Model& model, bool, float part, const Dye& dye) {
    // The wings start raised by .9 radians, are as far down at half time and come back. The
    // unnamed flag is ignored: it flutters at rest as well.
    const float open = std::cos(part * 2 * pi) * .9f, rise = 34 + std::sin(part * 2 * pi) * 2;
    const Vec middle{0, 0, rise};
    for (float side : {-1.f, 1.f}) {
        // `out` runs along the wing and `up` stands square on it, with z never negative on either
        // side, so both wings get their thickness upwards.
        const Vec out{side * std::cos(open), 0, std::sin(open)}, up{-out.z * side, 0, std::abs(out.x)};
        auto wing = [&](Vec at, float wide, float deep, Vec color) {
            model.tube({{at, out * wide, {0, deep, 0}, color}, {at + up * .6f, out * wide, {0, deep, 0}, color}});
        };
        wing(middle + out * 6 + Vec{0, 3, 0}, 6, 4.4f, dye.color);
        wing(middle + out * 4.4f + Vec{0, -4, 0}, 4.4f, 3.4f, dye.color * .85f);
        // Lifted by .8, more than the wing's thickness of .6, or the mark would sink into it.
        wing(middle + out * 7 + Vec{0, 3.4f, .8f}, 2.4f, 2, dye.glow);
    }
    model.limb({{middle + Vec{0, -5, 0}, 1}, {middle + Vec{0, 5, 0}, 1.1f}}, rgb(0x3a2c30));
}

void dragonfly(Model& model, bool, float part, const Dye& dye) {
    const Vec middle{0, 0, 26 + std::sin(part * 2 * pi)};
    model.lined = false;
    const float beat = std::sin(part * 4 * pi) * .3f;
    // Two roots on either side give four wings, each narrow at the root, broad in the middle and
    // pointed at the tip.
    for (float side : {-1.f, 1.f})
        for (float along : {1.5f, 5.f})
            model.limb({{middle + Vec{0, along, 1}, .8f},
                        {middle + Vec{side * 7, along + 1, 1 + beat * 7}, 1.8f},
                        {middle + Vec{side * 13, along, 1 + beat * 12}, .6f}},
                       dye.glow, .3f);
    model.limb({{middle + Vec{0, -14, 0}, .9f}, {middle + Vec{0, 0, 0}, 1.3f}, {middle + Vec{0, 6, 0}, 2}}, dye.color);
    model.ball(middle + Vec{0, 8, .4f}, 2.1f, dye.color * .7f);
}

// Stands in the shallows; when it moves on, it flies.
void heron(Model& model, bool flies, float part, const Dye& dye) {
    const Vec white = dye.color, beak = rgb(0xe0a040), leg = rgb(0x5a5248);
    const float turn = part * 2 * pi;
    if (!flies) {
        // The head dips in the first half of the loop and rests in the second. At the deepest,
        // `look` is 5: the head goes from 44 down to 34 and 5 forward.
        const float look = std::max(0.f, std::sin(turn)) * 5;
        for (float side : {-1.f, 1.f}) model.limb({{{side * 2, 0, 0}, .8f}, {{side * 2, -1, 15}, .9f}}, leg);
        model.limb({{{0, -12, 17}, 1.5f}, {{0, -4, 20}, 6}, {{0, 4, 23}, 5}}, white * .95f, white);
        model.limb({{{0, 6, 25}, 2.4f},
                    {{0, 10, 32}, 1.8f},
                    {{0, 6 + look * .4f, 39 - look}, 1.6f},
                    {{0, 9 + look, 44 - look * 2}, 2.3f}},
                   white);
        model.limb({{{0, 11 + look, 44 - look * 2}, 1.1f}, {{0, 20 + look, 42 - look * 2.6f}, .4f}}, beak);
        return;
    }
    // One beat for a loop: the tips move 19 up and down while the body rises and sinks by 2.
    const float beat = std::sin(turn);
    const Vec body{0, 0, 62 + beat * 2};
    model.limb({{body + Vec{0, -11, 0}, 1.6f}, {body, 5}, {body + Vec{0, 9, 1}, 3}, {body + Vec{0, 15, 3}, 2.2f}},
               white);
    model.limb({{body + Vec{0, 16, 3}, 1}, {body + Vec{0, 25, 2}, .4f}}, beak);
    model.limb({{body + Vec{0, -10, -1}, .8f}, {body + Vec{0, -24, -1}, .7f}}, leg);
    for (float side : {-1.f, 1.f})
        model.limb({{body + Vec{side * 3, 2, 2}, 4},
                    {body + Vec{side * 16, 2, 4 + beat * 9}, 5},
                    {body + Vec{side * 33, -4, 2 + beat * 19}, 1}},
                   white, mix(white, rgb(0x8a9098), .4f), .25f);
}

// `dye` is what a source gets that names no colours. `speed` is for moving; at rest twice the
// value is written.
struct Animal {
    void (*pose)(Model&, bool moves, float part, const Dye&);
    Dye dye;
    int frames, speed;
};
const std::map<std::string, Animal>& animals() {
    static const std::map<std::string, Animal> all = {
        {"butterfly", {butterfly, {rgb(0xf0a040), rgb(0xfff0c0)}, 4, 2}},
        {"dragonfly", {dragonfly, {rgb(0x2f8f9c), rgb(0xe0f8f8)}, 4, 1}},
        {"heron", {heron, {rgb(0xfbfaf4), rgb(0xffffff)}, 6, 3}},
    };
    return all;
}

// ---- What stands in a scene and moves there; it covers the same in the scene's picture

struct Moving {
    // `turn` goes from 0 towards 2 pi over the frames. A function may use it in whole sines or
    // cosines, or the loop will jump.
    void (*pose)(Making&, float turn);
    int frames, speed;
    // What is drawn with `blend_mode: multiply` is as dark as its surroundings, at any hour; this colour and all that
    // are brighter leave the picture as it is.
    Vec clear = {};
};
void willow(Making& make, float turn) { willowTwigs(make, 30, {turn, 7}); }
void bamboo(Making& make, float turn) {
    // Places, heights and leanings are drawn anew for each frame, but from the same seed, so the
    // stems stand still and differ between frames by `turn` alone.
    for (int stem = -1; stem <= 1; ++stem) {
        const Vec root{float(stem) * 17 + make.chance.between(-4, 4), make.chance.between(-9, 9), 0};
        bambooStem(make, root, make.chance.between(140, 185), make.chance.between(-8, 14), {turn, 6});
    }
}
void wheel(Making& make, float turn) {
    make.model.turn = pi / 4;
    // Six frames of 5 degrees make 30, and since the spokes are alike the next loop can start from
    // the beginning.
    millWheel(make.model, -turn / 12);  // as far as from spoke to spoke
}
// A star of light that comes and goes.
void twinkle(Model& model, float turn, Vec at) {
    // These stay off afterwards, so the star has to be the last thing drawn in a model.
    model.lined = model.lit = false;
    // Nothing but a dot of .3 remains in the second half of the loop; the star is largest, 8, at a
    // quarter.
    const float size = 8 * std::max(0.f, std::sin(turn));
    for (Vec ray : {Vec{size, 0, 0}, {0, 0, size}})
        model.limb({{at - ray, .2f}, {at, .3f + size * .16f}, {at + ray, .2f}}, rgb(0xfffbe0));
}
// A chest that somebody has half buried. A glint runs along its fittings.
void treasure(Making& make, float turn) {
    Model& model = make.model;
    model.box({0, 0, 8}, {15, 0, 0}, {0, 9, 0}, {0, 0, 9}, red * .8f);
    model.limb({{{-8, 0, 17}, 9}, {{8, 0, 17}, 9}}, red);
    for (float x : {-9.f, 9.f}) {
        model.box({x, -9, 8}, {1.6f, 0, 0}, {0, .8f, 0}, {0, 0, 9}, gold);
        ring(model, {x, 0, 17}, {0, 9, 0}, {0, 0, 9}, 1.6f, gold);
    }
    model.ball({0, -10, 15}, {3.4f, 1.6f, 4}, gold);
    model.roll(.2f);
    model.group = 1;
    // Lumps of earth on an oval of 22 by 14, each up to a tenth nearer or farther, hide the foot
    // of the chest.
    for (int i = 0; i < 13; ++i) {
        const float angle = float(i) * 2 * pi / 13, out = make.chance.between(.9f, 1.1f);
        model.ball({std::cos(angle) * 22 * out, std::sin(angle) * 14 * out, 0}, {9, 7, make.chance.between(5, 8)},
                   make.shade(rgb(0x7a5a3c), rgb(0x9c7850)));
    }
    model.group = 0;
    // The glint crosses from 9 to -9 while the star is lit and returns while it is dark, so it
    // seems to run in one direction.
    twinkle(model, turn, {std::cos(turn) * 9, -13, 24});
}
// Fox-tail grass, ripe to be picked: white-tipped tufts over long leaves.
void herb(Making& make, float turn) {
    Model& model = make.model;
    for (int i = 0; i < 9; ++i) {
        const float angle = float(i) * 2 * pi / 9 + make.chance.between(-.2f, .2f), far = make.chance.between(13, 19);
        const Vec out{std::cos(angle), std::sin(angle), 0};
        model.limb({{out * 2, 1.6f}, {out * far * .6f + Vec{0, 0, 12}, 2.6f}, {out * far + Vec{0, 0, 7}, .4f}},
                   make.shade(rgb(0x3f8a48), rgb(0x7fc05c)));
    }
    for (int stem = -1; stem <= 1; ++stem) {
        // The middle stem is taller, and the stem's own number shifts the sway, so that the three
        // don't nod in step.
        const float side = float(stem), high = stem ? 21 : 28, sway = std::sin(turn + side) * 2;
        const Vec foot{side * 5, side * 2, 0}, neck{side * 10 + sway * .6f, side * 3, high},
            tip{side * 14 + sway, side * 4, high + 15};
        model.limb({{foot, 1.2f}, {neck, 1}}, rgb(0x4f9048));
        model.limb({{neck, 2}, {mix(neck, tip, .4f), 5}, {mix(neck, tip, .75f), 4}}, rgb(0xf08a3c));
        model.limb({{mix(neck, tip, .7f), 4}, {tip, 1}}, rgb(0xfff6e4));
    }
    twinkle(model, turn, {std::cos(turn) * 7, -12, 40});
}
const std::map<std::string, Moving>& standing() {
    static const std::map<std::string, Moving> all = {{"willow", {willow, 8, 5, {.7f, .8f, .5f}}},
                                                      {"bamboo", {bamboo, 8, 5, {.5f, .65f, .4f}}},
                                                      {"wheel", {wheel, 6, 3}},
                                                      {"treasure", {treasure, 16, 3}},
                                                      {"herb", {herb, 16, 3}}};
    return all;
}

// ----

// To be multiplied with the picture below.
void thin(Image& image, const Vec& clear) {
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            uint32_t& pixel = image.pixels()[y * image.stride() + x];
            const Vec color = rgb(pixel & 0xffffff);
            // A channel as bright as `clear` or brighter becomes full and so changes nothing when
            // multiplied; with .7, a channel of .35 becomes about half. Dropping the two lowest
            // bits leaves 64 levels, full being 252. No part of `clear` may be 0, and alpha is
            // kept.
            auto byte = [](float value) { return uint32_t(std::min(value, 1.f) * 255) & ~3u; };
            pixel = (pixel & 0xff000000) | byte(color.x / clear.x) << 16 | byte(color.y / clear.y) << 8 |
                    byte(color.z / clear.z);
        }
    image.touched();
}

void save(const jta::Animation& animation, const std::string& path) {
    files::write(path + ".jta", jta::write(animation).animation);
}

// Calls `draw` for each direction, numbered from 1, and each frame. `part` stops short of 1: four
// frames are at 0, .25, .5 and .75, so the first isn't shown twice when the loop restarts.
jta::Action moving(int index, int frames, int speed, const std::function<jta::Frame(int direction, float part)>& draw) {
    jta::Action action{.index = index, .speed = speed};
    for (int direction = 1; direction <= drawnDirections; ++direction) {
        jta::Direction& drawn = action.directions.emplace_back();
        drawn.index = direction;
        for (int i = 0; i < frames; ++i) drawn.frames.push_back(draw(direction, float(i) / float(frames)));
    }
    return action;
}

}  // namespace

// Looks for the kind among fish, then animals, then what stands in a scene. For an unknown kind it
// returns false and writes nothing, so the caller can tell.
bool drawLife(const Record& source, const std::string& path) {
    const std::string kind = source.str("kind");
    if (kind == "fish") {
        const Dye dye{readColor(source.get("color"), rgb(0xe8683c)), readColor(source.get("glow"), rgb(0xfff4e0))};
        auto draw = [&](int direction, float part) {
            Glow sheet(64, 56, {32, 28});
            // Direction 3 swims to the right, 1 straight up the picture and 5 straight down, in
            // steps of 45 degrees.
            fish(sheet, part, dye, float(direction - 3) * pi / 4, source.flag("shines"));
            return jta::frameOf(*sheet.image(), sheet.origin());
        };
        save({{moving(action::stand, 4, 5, draw), moving(action::walk, 5, 2, draw)}}, path);
        return true;
    }
    if (auto found = animals().find(kind); found != animals().end()) {
        const Animal& animal = found->second;
        const Dye dye{readColor(source.get("color"), animal.dye.color), readColor(source.get("glow"), animal.dye.glow)};
        auto draw = [&](bool moves) {
            // `moves` is copied because it belongs to the outer call, which is over before the
            // drawing starts. The animal and the dye are referred to, and outlive the saving
            // below.
            return [&, moves](int direction, float part) {
                Model model;
                animal.pose(model, moves, part, dye);
                const Drawing drawing = ink(model, {.turn = float(direction - 1) * 45, .height = 30});
                return jta::frameOf(*drawing.image, drawing.ground);
            };
        };
        save({{moving(action::stand, animal.frames, animal.speed * 2, draw(false)),
               moving(action::walk, animal.frames, animal.speed, draw(true))}},
             path);
        return true;
    }
    auto found = standing().find(kind);
    if (found == standing().end()) return false;
    const Moving& moved = found->second;
    // These have one action and one direction, since nobody walks around them.
    jta::Action action{.index = action::stand, .speed = moved.speed};
    jta::Direction& direction = action.directions.emplace_back();
    direction.index = 1;
    for (int i = 0; i < moved.frames; ++i) {
        Model model;
        // A fresh generator with the same seed for every frame: sharing one would give each frame
        // other leaves and stems, and the picture would flicker.
        Making making{model, Chance(8)};
        moved.pose(making, 2 * pi * float(i) / float(moved.frames));
        const Drawing drawing = ink(model, {.turn = 0, .height = 30});
        // Has to come before the frame is made from the image. Without a `clear` colour, its x is
        // 0 and the picture stays as inked.
        if (moved.clear.x > 0) thin(*drawing.image, moved.clear);
        direction.frames.push_back(jta::frameOf(*drawing.image, drawing.ground));
    }
    save({{action}}, path);
    return true;
}

}  // namespace drawing
