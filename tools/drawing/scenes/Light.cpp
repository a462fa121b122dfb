/*
 * Works out how light and shade lie in a picture. castBy() flattens a model into a small map of
 * its shadow; shade() and lamp() gather shadows and pools of light into byte maps of the whole
 * picture. fall() then darkens the ground and dusk() tints the finished picture, so all shade must
 * be gathered before fall() and all lamps before dusk(). Both read the maps by pixel index, which
 * fits only a picture of the size given to the constructor.
 */
#include "Light.h"

#include <algorithm>

namespace drawing {

using namespace stage;

namespace {

// Room for the blur to run out: the widest radius, 5, applied twice reaches 10 pixels.
constexpr int margin = 24;

struct Plane {
    int width, height;
    std::vector<float> values = std::vector<float>(size_t(width * height));

    void fill(const Vec& a, const Vec& b, const Vec& c) {
        // Twice the signed area. Dividing by it makes u and v right for either winding; near 0 the
        // triangle is seen edge-on and has nothing to fill.
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (std::abs(area) < 1e-4f) return;
        const int top = std::max(0, int(std::min({a.y, b.y, c.y}))),
                  bottom = std::min(height - 1, int(std::max({a.y, b.y, c.y})) + 1);
        const int left = std::max(0, int(std::min({a.x, b.x, c.x}))),
                  right = std::min(width - 1, int(std::max({a.x, b.x, c.x})) + 1);
        for (int y = top; y <= bottom; ++y)
            for (int x = left; x <= right; ++x) {
                const float px = float(x) + .5f - a.x, py = float(y) + .5f - a.y;
                const float u = (px * (c.y - a.y) - py * (c.x - a.x)) / area,
                            v = ((b.x - a.x) * py - (b.y - a.y) * px) / area;
                if (u >= 0 && v >= 0 && u + v <= 1) values[size_t(y * width + x)] = 1;
            }
    }

    // Twice along each axis comes close to a round brush.
    void blur(int radius) {
        std::vector<float> line;
        auto run = [&](float* first, int count, int step) {
            line.assign(size_t(count), 0);
            float sum = 0;
            // A running sum over 2 * radius + 1 values, so the cost does not grow with the radius.
            // It starts at -radius to have the window filled by the first value, and what lies
            // outside counts as 0. With radius 1 a single 1 becomes three times 1/3, and after the
            // second pass 1/9, 2/9, 3/9, 2/9, 1/9.
            for (int i = -radius; i < count; ++i) {
                if (i + radius < count) sum += first[(i + radius) * step];
                if (i - radius > 0) sum -= first[(i - radius - 1) * step];
                if (i >= 0) line[size_t(i)] = sum / float(2 * radius + 1);
            }
            for (int i = 0; i < count; ++i) first[i * step] = line[size_t(i)];
        };
        for (int pass = 0; pass < 2; ++pass) {
            for (int y = 0; y < height; ++y) run(&values[size_t(y * width)], width, 1);
            for (int x = 0; x < width; ++x) run(&values[size_t(x)], height, width);
        }
    }
};

// What is on the ground at this place when the sun stands in the upper left.
Vec fallen(const Vec& place) {
    const float high = std::max(0.f, place.z);
    // A corner 100 above the origin falls 42 to the right and 15 down. Model y points away from
    // the viewer and is halved for the slanting view; the height stays in z, by which castBy()
    // sorts the triangles.
    return {place.x + high * .42f, -(place.y - high * .3f) / 2, high};
}

}  // namespace

Cast castBy(const Model& model) {
    std::vector<Vec> places;
    Vec low, high;
    for (const Model::Corner& corner : model.corners()) {
        const Vec at = fallen(corner.place);
        places.push_back(at);
        low = {std::min(low.x, at.x), std::min(low.y, at.y), 0};
        high = {std::max(high.x, at.x), std::max(high.y, at.y), 0};
    }
    Cast cast{.left = int(low.x) - margin, .top = int(low.y) - margin};
    cast.width = int(high.x) + margin - cast.left;
    cast.height = int(high.y) + margin - cast.top;
    for (Vec& place : places) place = place - Vec{float(cast.left), float(cast.top), 0};

    constexpr struct {
        float from, to;
        int blur;
    } bands[] = {{0, 26, 1}, {26, 85, 3}, {85, 1e6f, 5}};
    std::vector<float> sun(size_t(cast.width * cast.height));
    const std::vector<uint32_t>& triangles = model.triangles();
    // The higher the band, the wider its blur. A triangle with a mean height of 20 is in the first
    // two, as 20 is below 26 and above 26 - 8.
    for (const auto& band : bands) {
        Plane plane{cast.width, cast.height};
        for (size_t i = 0; i < triangles.size(); i += 3) {
            const Vec &a = places[triangles[i]], &b = places[triangles[i + 1]], &c = places[triangles[i + 2]];
            const float up = (a.z + b.z + c.z) / 3;
            // Those above the limit close the gap to the next band.
            if (up >= band.from - 8 && up < band.to) plane.fill(a, b, c);
        }
        plane.blur(band.blur);
        for (size_t i = 0; i < sun.size(); ++i) sun[i] = std::max(sun[i], plane.values[i]);
    }
    Plane foot{cast.width, cast.height};
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const Vec &a = places[triangles[i]], &b = places[triangles[i + 1]], &c = places[triangles[i + 2]];
        if (std::max({a.z, b.z, c.z}) < 16) foot.fill(a, b, c);
    }
    foot.blur(5);
    for (size_t i = 0; i < sun.size(); ++i) {
        cast.sun.push_back(uint8_t(sun[i] * 255));
        cast.foot.push_back(uint8_t(foot.values[i] * 255));
    }
    return cast;
}

template <typename Use>
void Light::each(int left, int top, int width, int height, Use use) {
    const int bottom = int(sun_.size()) / width_;
    // Clips the rectangle to the picture, while x and y still count from its own corner: with left
    // = -10 the first x handed on is 10.
    for (int y = std::max(0, top); y < std::min(bottom, top + height); ++y)
        for (int x = std::max(0, left); x < std::min(width_, left + width); ++x)
            use(size_t(y * width_ + x), x - left, y - top);
}

void Light::shade(const Cast& cast, Vec at) {
    each(int(at.x) + cast.left, int(at.y) + cast.top, cast.width, cast.height, [&](size_t to, int x, int y) {
        const size_t from = size_t(y * cast.width + x);
        sun_[to] = std::max(sun_[to], cast.sun[from]);
        foot_[to] = std::max(foot_[to], cast.foot[from]);
    });
}

void Light::lamp(Vec at, float radius) {
    const int reach = int(radius);
    each(int(at.x) - reach, int(at.y) - reach / 2, 2 * reach, reach, [&](size_t to, int x, int y) {
        // The pool is half as high as it is wide: 15 pixels down count as much as 30 across. The
        // radius must be above 0, which paint() checks.
        const float out = std::hypot(float(x - reach), float(y * 2 - reach)) / radius;
        const float light = (1 - smooth(0, 1, out)) * 255;
        lamps_[to] = uint8_t(std::min(255.f, float(lamps_[to]) + light));
    });
}

namespace {
template <typename Change>
void repaint(Image& picture, Change change) {
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            uint32_t& pixel = picture.pixels()[y * picture.stride() + x];
            const Vec tone = change(rgb(pixel & 0xffffff), size_t(y * picture.width() + x));
            auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
            pixel = 0xff000000 | byte(tone.x) << 16 | byte(tone.y) << 8 | byte(tone.z);
        }
    picture.touched();
}
}  // namespace

void Light::fall(Image& ground) const {
    repaint(ground, [&](const Vec& color, size_t at) {
        if (!sun_[at] && !foot_[at]) return color;
        // Blue is lowered least, so shade turns bluish: at full strength red keeps .63 and blue
        // .79.
        const Vec shaded = color * mix({1, 1, 1}, {.58f, .62f, .76f}, float(sun_[at]) / 255 * .88f);
        return shaded * mix({1, 1, 1}, {.5f, .5f, .62f}, float(foot_[at]) / 255 * .6f);
    });
}

void Light::dusk(Image& picture, float late) const {
    if (late <= 0) return;
    repaint(picture, [&](const Vec& color, size_t at) {
        // Flames and lit windows keep their colour, as do flowers that shine.
        const float flame = smooth(.28f, .45f, color.x - color.z) * smooth(.86f, .97f, color.x),
                    glow = smooth(.85f, .95f, color.y) * smooth(.22f, .34f, color.y - color.x);
        const float lit = std::max({flame, glow, float(lamps_[at]) / 255 * .85f});
        const Vec night = color * mix({1, 1, 1}, {.4f, .55f, .82f}, late) + Vec{.02f, .05f, .1f} * late;
        const Vec warm = color * Vec{1.16f, .93f, .66f} + Vec{.05f, .02f, 0};
        // Far from lamps white turns to .42, .6, .92 at late = 1. Lamplight pulls colours toward
        // warm instead, but a pixel that counts as flame or glow is pulled back to its painted
        // colour.
        return mix(night, std::max(flame, glow) > .3f ? color : warm, lit);
    });
}

}  // namespace drawing
