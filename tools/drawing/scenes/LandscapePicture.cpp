/*
 * Paints the scene in layers. paint() first collects the shade and lamps of all things and strews
 * leaves, then darkens the ground, adds reflections and at last sets the things down from back to
 * front. The result is kept in bare_, and inAir() lays mist and evening light over a copy of it,
 * for dusk_ as well as for night_. So paint() has to run before paintNight(), which needs bare_
 * and light_, and before grid(), which needs cover_.
 */
#include <algorithm>

#include "Landscape.h"
#include "Noise.h"

namespace drawing {

using namespace stage;

constexpr float seenFrom = 30;  // degrees above the ground

const Landscape::Drawn& Landscape::drawn(const Thing& thing) {
    // Things that share kind, look, turn and size share one model, made when it is first asked
    // for. A key looks like "peach2t1.500000". Map entries stay where they are when others are
    // added, so the returned reference stays valid.
    std::string name = thing.kind + std::to_string(thing.look) + (thing.turned ? "t" : "") + std::to_string(thing.size);
    auto [found, added] = drawn_.try_emplace(name);
    if (added) {
        Model model;
        found->second.foot = addScenery(model, thing.kind, thing.look, thing.turned, thing.size);
        View view{.turn = 0, .height = seenFrom};
        found->second.picture = ink(model, view);
        found->second.shade = castBy(model);
    }
    return found->second;
}

Ref<Image> Landscape::paint() {
    Ref<Image> picture = ground_.paint();
    cover_ = make<Image>(picture->width(), picture->height());
    // What carries people goes down first, whatever its place, because false sorts before true.
    // The rest follows from top to bottom, so that nearer things cover farther ones.
    std::stable_sort(things_.begin(), things_.end(), [](const Thing& a, const Thing& b) {
        return std::pair(!a.foot.carries, a.at.y) < std::pair(!b.foot.carries, b.at.y);
    });
    auto put = [&](const Drawing& drawing, const Thing& thing) {
        picture->copyFrom(*drawing.image, drawing.image->rect(),
                          {thing.at.x - drawing.ground.x, thing.at.y - drawing.ground.y}, true);
    };
    Light& light = light_.emplace(picture->width(), picture->height());
    for (const Thing& thing : things_) {
        light.shade(drawn(thing).shade, thing.at);
        if (thing.foot.shines > 0) light.lamp(thing.at, thing.foot.shines);
        scatterLeaves(*picture, thing);
    }
    // The leaves are already in the picture here, so shade falls on them as well. Nothing that
    // stands is there yet, or it would be darkened by shade meant for the ground.
    light.fall(*picture);
    for (const Thing& thing : things_) mirror(*picture, drawn(thing).picture, thing);
    for (const Thing& thing : things_) {
        const Drawing& drawing = drawn(thing).picture;
        put(drawing, thing);
        if (thing.foot.alongX <= 0 || thing.foot.carries) continue;
        // The colour is the y of the thing's foot, for grid() to compare. The opaque top byte
        // keeps a covered pixel from being 0 even when that y is 0.
        for (int y = 0; y < drawing.image->height(); ++y)
            for (int x = 0; x < drawing.image->width(); ++x)
                if (drawing.image->pixel(x, y) >> 24 > 100)
                    cover_->setPixel(x + int(thing.at.x - drawing.ground.x), y + int(thing.at.y - drawing.ground.y),
                                     0xff000000 | uint32_t(std::max(0.f, thing.at.y)));
    }
    bare_ = picture;
    return inAir(dusk_);
}

Ref<Image> Landscape::paintNight() const { return night_ > 0 ? inAir(night_) : nullptr; }

Ref<Image> Landscape::inAir(float late) const {
    Ref<Image> picture = bare_->copy();
    veil(*picture, late);
    light_->dusk(*picture, late);
    return picture;
}

// What trees have dropped around them.
void Landscape::scatterLeaves(Image& picture, const Thing& thing) {
    static const std::map<std::string, Vec> fallen = {
        {"peach", rgb(0xffc4d0)}, {"plum", rgb(0xffffff)}, {"maple", rgb(0xe87a40)}, {"ginkgo", rgb(0xffd860)}};
    auto found = fallen.find(thing.kind);
    if (found == fallen.end()) return;
    for (int i = 0; i < 150; ++i) {
        // The power of .7 draws leaves toward the trunk: half of them land within about 57 of the
        // 92 pixels, where an even spread would need 65.
        float turn = chance_.upTo(2 * pi), out = std::pow(chance_.upTo(1), .7f) * 92;
        int x = int(thing.at.x + 12 + std::cos(turn) * out), y = int(thing.at.y + 4 + std::sin(turn) * out * .5f);
        Vec tone = found->second * chance_.between(.84f, 1);
        if (ground_.steep(float(x), float(y))) continue;
        for (int side = 0; side < 2 + int(chance_.next() % 2); ++side)
            picture.setPixel(
                x + side, y,
                0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255));
    }
}

// In the water before it.
void Landscape::mirror(Image& picture, const Drawing& drawing, const Thing& thing) const {
    const Image& image = *drawing.image;
    const int high = int(drawing.ground.y), left = int(thing.at.x - drawing.ground.x);
    if (thing.foot.carries && thing.kind != "bridge") return;
    // Going down from the foot, the drawing is read upward: with the foot in row 100, down = 30
    // reads row 70 and mixes it in with .42 * .82, about .34.
    for (int down = 2; down < high; ++down) {
        const int y = int(thing.at.y) + down;
        const int shift = int(std::lround(std::sin(float(y) * .55f) * (1 + float(down) * .02f)));
        for (int x = 0; x < image.width(); ++x) {
            const int to = left + x;
            if (to < 0 || y < 0 || to >= picture.width() || y >= picture.height()) continue;
            const int from = x + shift;
            if (from < 0 || from >= image.width()) continue;
            const uint32_t seen = image.pixel(from, high - down);
            if (seen >> 24 < 128 || ground_.fromWater(float(to), float(y)) > -16) continue;
            if (ground_.cliffs.face(to, y).down > 0) continue;
            uint32_t& pixel = picture.pixels()[y * picture.stride() + to];
            const Vec tone = mix(rgb(pixel & 0xffffff), rgb(seen & 0xffffff) * Vec{.6f, .85f, .9f},
                                 .42f * (1 - .6f * float(down) / float(high)));
            pixel = 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255);
        }
    }
}

// Mist around the scene, and a little in its air.
void Landscape::veil(Image& picture, float late) const {
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            float mist = ground_.mist(float(x), float(y));
            if (haze_ > 0) {
                float drift = clouds(float(x) / 520, float(y) / 130, 4, ground_.seed + 97);
                // Drift up to .5 brings no mist, and the thicker of the two mists wins, so they do
                // not add up.
                mist = std::max(mist, smooth(.5f, .78f, drift) * haze_);
            }
            if (mist <= 0) continue;
            uint32_t& pixel = picture.pixels()[y * picture.stride() + x];
            Vec paper =
                mix(rgb(0xe9f0e6), rgb(0xcfe0da), clouds(float(x) / 300, float(y) / 90, 3, 95)) * (1 - late * .55f);
            Vec tone = mix(rgb(pixel & 0xffffff), paper, mist * .94f);
            pixel = 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255);
        }
    }
    picture.touched();
}

}  // namespace drawing
