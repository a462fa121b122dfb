/*
 * Turns a painted landscape into a map on old paper. The landscape is painted in full and halved
 * twice, then each pixel is blended with paper computed for the same spot. The distance to the
 * nearest border steers both the darkening of the paper and the place where the paint fades out.
 */
#include "WorldMap.h"

#include <algorithm>

#include "Landscape.h"
#include "Noise.h"

namespace drawing {

using namespace stage;

namespace {

constexpr uint32_t seed = 5;

// Fibres and stains, darker towards the edges.
Vec paperAt(float x, float y, float edge) {
    // Fibre noise is stretched ninefold along x, which gives level streaks. Each noise has a seed
    // of its own, so that fibres, stains and the rim of the paint don't follow the same pattern.
    const float fibre = clouds(x / 46, y / 5, 2, seed), stain = clouds(x / 150, y / 110, 3, seed + 1);
    const Vec paper = mix(rgb(0xf3e7c8), rgb(0xe3cd9d), stain * .7f + fibre * .18f);
    return mix(paper * Vec{.74f, .66f, .56f}, paper, smooth(-4, 22, edge));
}

}  // namespace

Ref<Image> paintMap(const Value& source) {
    Ref<Image> picture = Landscape(source).paint();
    for (int half = 0; half < 2; ++half) picture = picture->resized(picture->width() / 2, picture->height() / 2);
    const float width = float(picture->width()), height = float(picture->height());
    for (int y = 0; y < picture->height(); ++y)
        for (int x = 0; x < picture->width(); ++x) {
            const float px = float(x), py = float(y), edge = std::min({px, py, width - 1 - px, height - 1 - py});
            const Vec paper = paperAt(px, py, edge);
            // The paint ends in a wash with an uneven rim.
            const float wash = edge + (clouds(px / 34, py / 34, 3, seed + 2) - .5f) * 46;
            uint32_t& pixel = picture->pixels()[y * picture->stride() + x];
            const Vec paint = rgb(pixel & 0xffffff) * mix({1, 1, 1}, paper, .35f);
            const Vec tone = mix(paper, paint, smooth(16, 40, wash));
            // Without the clamp a value above 1 would spill into the next colour's bits.
            auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
            pixel = 0xff000000 | byte(tone.x) << 16 | byte(tone.y) << 8 | byte(tone.z);
        }
    picture->touched();
    return picture;
}

}  // namespace drawing
