/*
 * Runs filters over an image's pixels in place, one after the other, so each works on what the one
 * before left. Glows and shadows first copy the alpha into a Shade and blur it there, then read
 * from it while they overwrite the pixels. reachOf() tells how much room the filters need around a
 * picture, and scaled() fits them to another size.
 */
#include "stage/draw/Filtering.h"

#include <cmath>
#include <cstddef>
#include <numbers>
#include <vector>

#include "stage/draw/Image.h"
#include "stage/draw/Pixels.h"

namespace stage {

namespace {
// How much of a glow or shadow lies on each pixel, 0 to 255.
struct Shade {
    int width, height;
    std::vector<float> values;
    float outside;  // what counts as lying beyond the edges

    // A running mean over `size` values of a row or column, shifted to one side by `back`.
    void average(float* line, int count, int step, int size, int back, std::vector<float>& before) const {
        // The line is overwritten from its start while the window still needs the old values, so
        // these are copied first.
        before.resize(size_t(count));
        for (int i = 0; i < count; ++i) before[i] = line[std::ptrdiff_t(i) * step];
        auto at = [&](int i) { return i < 0 || i >= count ? outside : before[i]; };
        double sum = 0;
        // The window of pixel i begins at i - back. With size 3 and back 1, pixel 5 takes in 4 to
        // 6; the step to pixel 6 then adds 7 and drops 4, so the cost doesn't grow with the size.
        for (int i = 0; i < size; ++i) sum += at(i - back);
        for (int i = 0; i < count; ++i) {
            line[std::ptrdiff_t(i) * step] = static_cast<float>(sum / size);
            sum += at(i + size - back) - at(i - back);
        }
    }

    // Two means in a row fall off evenly on all sides, also when the size is even.
    void blur(double blurX, double blurY) {
        std::vector<float> buffer;
        int across = int(std::lround(std::clamp(blurX, 0.0, 255.0)));
        int down = int(std::lround(std::clamp(blurY, 0.0, 255.0)));
        // Size 4 gives backs of 2 and 1: the first mean leans one way by half a pixel, the second
        // the other way. A size of 0 or 1 leaves the direction as it is.
        for (int back : {across / 2, (across - 1) / 2})
            for (int y = 0; across > 1 && y < height; ++y)
                average(&values[size_t(y) * width], width, 1, across, back, buffer);
        for (int back : {down / 2, (down - 1) / 2})
            for (int x = 0; down > 1 && x < width; ++x) average(&values[x], height, width, down, back, buffer);
    }

    uint32_t at(int x, int y, double strength) const {
        float value = x < 0 || y < 0 || x >= width || y >= height ? outside : values[size_t(y) * width + x];
        return pixels::toChannel(value * strength);
    }
};

// An inner glow comes from what is clear, so it takes the inverse, and the space beyond the image
// counts as fully clear, 255. That lets light in at the image's edges as well.
Shade shadeOf(const Image& image, bool inverse) {
    Shade shade{image.width(), image.height(), {}, inverse ? 255.f : 0.f};
    shade.values.reserve(size_t(shade.width) * shade.height);
    for (int y = 0; y < shade.height; ++y) {
        const uint32_t* row = image.pixels() + std::ptrdiff_t(y) * image.stride();
        for (int x = 0; x < shade.width; ++x)
            shade.values.push_back(
                static_cast<float>(inverse ? 255 - pixels::alphaOf(row[x]) : pixels::alphaOf(row[x])));
    }
    return shade;
}

// Each result is stored at once, so `change` must not count on finding the old values of other
// pixels in the image.
template <class F>
void eachPixel(Image& image, F change) {
    uint32_t* pixels = image.pixels();
    for (int y = 0; y < image.height(); ++y) {
        uint32_t* row = pixels + std::ptrdiff_t(y) * image.stride();
        for (int x = 0; x < image.width(); ++x) row[x] = change(row[x], x, y);
    }
}

uint32_t faded(uint32_t color, uint32_t shade, double alpha) {
    uint32_t visible = pixels::toChannel(shade * alpha);
    return visible ? visible << 24 | (color & 0xFFFFFF) : 0;
}

void apply(Image& image, const ColorMatrix& matrix) {
    std::array<float, 20> m;
    std::copy(matrix.values.begin(), matrix.values.end(), m.begin());
    // True if a clear pixel can't gain any alpha: no constant above 0 and nothing taken from the
    // colours. The factor m[18] doesn't matter, as it multiplies an alpha of 0.
    bool staysClear = m[19] <= 0 && m[15] == 0 && m[16] == 0 && m[17] == 0;
    eachPixel(image, [&](uint32_t pixel, int, int) {
        if (staysClear && !pixels::alphaOf(pixel)) return pixel;
        float r = pixels::redOf(pixel), g = pixels::greenOf(pixel), b = pixels::blueOf(pixel),
              a = pixels::alphaOf(pixel);
        auto row = [&](int i) {
            float value = m[i] * r + m[i + 1] * g + m[i + 2] * b + m[i + 3] * a + m[i + 4];
            return static_cast<uint32_t>(std::clamp(value, 0.f, 255.f) + 0.5f);
        };
        return pixels::pack(row(15), row(0), row(5), row(10));
    });
}

void apply(Image& image, const Glow& glow) {
    Shade shade = shadeOf(image, glow.inner);
    shade.blur(glow.blurX, glow.blurY);
    eachPixel(image, [&](uint32_t pixel, int x, int y) {
        uint32_t alpha = pixels::alphaOf(pixel), light = shade.at(x, y, glow.strength);
        // With knockout only the light is left: an inner glow where the picture is, an outer one
        // where it isn't. Under a pixel of alpha 255 an outer glow gets 0.
        uint32_t where = glow.inner ? alpha : 255 - alpha;
        uint32_t clipped = faded(glow.color, pixels::over255(light * where), glow.alpha);
        if (glow.knockout) return clipped;
        if (!glow.inner) return pixels::blended(faded(glow.color, light, glow.alpha), pixel);
        // Inside, the glow colours the pixel and leaves its alpha.
        uint32_t lit = pixels::blended(pixel | 0xFF000000, faded(glow.color, light, glow.alpha));
        return alpha << 24 | (lit & 0xFFFFFF);
    });
}

// Whole pixels, so that the shade can be read without mixing neighbours. Distance 4 at 45 degrees
// gives 2.83 both ways, rounded to 3 right and 3 down.
Point offsetOf(const DropShadow& shadow) {
    double angle = shadow.angle * std::numbers::pi / 180;
    return {std::round(std::cos(angle) * shadow.distance), std::round(std::sin(angle) * shadow.distance)};
}

void apply(Image& image, const DropShadow& shadow) {
    Shade shade = shadeOf(image, false);
    shade.blur(shadow.blurX, shadow.blurY);
    Point offset = offsetOf(shadow);
    int right = int(offset.x), down = int(offset.y);
    eachPixel(image, [&](uint32_t pixel, int x, int y) {
        // Looks back by the offset: with 3 to the right, the pixel at x 10 takes the shade at x 7.
        // Places outside the image give `outside`, here 0.
        return pixels::blended(faded(shadow.color, shade.at(x - right, y - down, shadow.strength), shadow.alpha),
                               pixel);
    });
}

struct Reach {
    double operator()(const ColorMatrix&) const { return 0; }
    double operator()(const Glow& glow) const { return glow.inner ? 0 : std::max(glow.blurX, glow.blurY); }
    double operator()(const DropShadow& shadow) const {
        // The 1 makes up for the rounding of the offset. A default shadow reaches 4 + 1 + 4 = 9
        // pixels.
        return std::abs(shadow.distance) + 1 + std::max(shadow.blurX, shadow.blurY);
    }
};
}  // namespace

double reachOf(const Filters& filters) {
    double reach = 0;
    // Reaches add up because a filter also spreads what earlier ones drew: a default glow and then
    // a default shadow need 6 + 9 = 15. The clamp limits the room a single filter can ask for.
    for (const Filter& filter : filters) reach += std::clamp(std::ceil(std::visit(Reach(), filter)), 0.0, 1024.0);
    return reach;
}

// Blurs follow their own direction, but the distance is one number for both and takes the
// geometric mean: x 4 and y 1 double it.
Filters scaled(Filters filters, double x, double y) {
    for (Filter& filter : filters) {
        if (auto* glow = std::get_if<Glow>(&filter)) glow->blurX *= x, glow->blurY *= y;
        if (auto* shadow = std::get_if<DropShadow>(&filter))
            shadow->blurX *= x, shadow->blurY *= y, shadow->distance *= std::sqrt(x * y);
    }
    return filters;
}

void Image::filter(const Filters& filters) {
    if (released() || filters.empty()) return;
    for (const Filter& filter : filters) std::visit([&](const auto& each) { apply(*this, each); }, filter);
    touched();
}

}  // namespace stage
