#include "Ground.h"

#include <algorithm>

#include "Noise.h"

namespace drawing {

using namespace stage;

float toLine(const Vec& point, const Vec& from, const Vec& to) {
    Vec way = to - from, off = point - from;
    way.y *= 2;
    off.y *= 2;
    float along = std::clamp(off.dot(way) / std::max(way.dot(way), 1e-3f), 0.f, 1.f);
    return (off - way * along).length();
}

namespace {

// A soft curve through all points.
std::vector<Vec> rounded(const std::vector<Vec>& points, bool closed) {
    std::vector<Vec> curve;
    int count = int(points.size());
    auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
    for (int i = 0; i < count - (closed ? 0 : 1); ++i) {
        for (int j = 0; j < 8; ++j) {
            float t = float(j) / 8;
            Vec a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
            curve.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                .5f);
        }
    }
    if (!closed) curve.push_back(points.back());
    return curve;
}

float toShore(const Vec& point, const std::vector<Vec>& shore) {
    float nearest = 1e6f;
    bool inside = false;
    for (size_t i = 0, j = shore.size() - 1; i < shore.size(); j = i++) {
        const Vec &a = shore[i], &b = shore[j];
        nearest = std::min(nearest, toLine(point, a, b));
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside ? -nearest : nearest;
}

}  // namespace

template <typename Measure>
Ground::Field Ground::measure(Measure distance) const {
    Field field;
    for (int y = 0; y < height + 2 * step; y += step)
        for (int x = 0; x < columns_; ++x) field.push_back(distance(Vec{float(x * step), float(y), 0}));
    return field;
}

void Ground::settle() {
    columns_ = width / step + 2;
    for (std::vector<Vec>& shore : waters) shore = rounded(shore, true);
    for (Path& path : paths) path.way = rounded(path.way, false);
    water_ = measure([&](const Vec& point) {
        float nearest = 1e6f;
        for (const std::vector<Vec>& shore : waters) nearest = std::min(nearest, toShore(point, shore));
        return nearest;
    });
    auto toPaths = [&](bool paved) {
        return measure([&, paved](const Vec& point) {
            float nearest = 1e6f;
            for (const Path& path : paths)
                for (size_t i = 0; path.paved == paved && i + 1 < path.way.size(); ++i)
                    nearest = std::min(nearest, toLine(point, path.way[i], path.way[i + 1]) - path.width / 2);
            return nearest;
        });
    };
    earth_ = toPaths(false);
    paved_ = toPaths(true);
}

float Ground::look(const Field& field, float x, float y) const {
    x = std::clamp(x, 0.f, float(width)) / step;
    y = std::clamp(y, 0.f, float(height)) / step;
    size_t left = size_t(x), top = size_t(y), at = top * size_t(columns_) + left, below = at + size_t(columns_);
    float u = x - float(left), v = y - float(top);
    return mix(mix(field[at], field[at + 1], u), mix(field[below], field[below + 1], u), v);
}

float Ground::mist(float x, float y) const {
    float edge = std::min({x, float(width) - x, y * 1.1f, (float(height) - y) * 1.25f});
    return 1 - smooth(20, 190, edge + (clouds(x / 210, y / 110, 4, seed + 90) - .5f) * 210);
}

Vec Ground::waterColor(float x, float y, float shore) const {
    Vec color = mix(rgb(0x9ccfb6), rgb(0x3f8f94), smooth(0, 150, -shore));
    color = mix(color, rgb(0x2c6f80),
                smooth(.45f, .8f, clouds(x / 260, y / 110, 3, seed + 30)) * smooth(50, 200, -shore) * .6f);
    // Light on small waves, and rings along the shore.
    float wave = noise(x / 46 + noise(x / 90, y / 30, 5) * 3, y / 5.5f, seed + 33);
    color = mix(color, rgb(0xe4f6ea), smooth(.8f, .93f, wave) * .38f);
    float ring = std::sin(shore * .3f + clouds(x / 60, y / 30, 2, 8) * 5);
    return mix(color, rgb(0xf2fbf0), smooth(.86f, 1, ring) * (1 - smooth(4, 44, -shore)) * .5f);
}

Vec Ground::color(int px, int py) const {
    float x = float(px), y = float(py);
    float wash = clouds(x / 340, y / 170, 4, seed), fine = clouds(x / 34, y / 17, 3, seed + 10);
    Vec color = mix(meadow, shade, smooth(.42f, .66f, wash));
    color = mix(color, bloom, smooth(.56f, .3f, wash) * .0f + (1 - smooth(.3f, .46f, wash)) * .8f);
    // Strokes of a dry brush.
    float stroke = noise(x / 5 + noise(x / 40, y / 40, 3) * 8, y / 11, seed + 20);
    color = color * (.95f + .07f * fine + .045f * stroke);

    float rough = (fine - .5f) * 30 + (noise(x / 6, y / 4, 77) - .5f) * 9;
    float earth = look(earth_, x, y) + rough, paved = look(paved_, x, y) + rough * .35f;
    if (earth < 14) {
        Vec sand = mix(rgb(0xdcc69a), rgb(0xc3a87c), smooth(.35f, .7f, clouds(x / 90, y / 45, 3, seed + 40)));
        float stone = 0, joint = paving(x / 24, y / 12, seed + 41, &stone);
        if (stone > .72f) sand = mix(sand, rgb(0xefe2c4), smooth(.1f, .22f, joint) * .65f);
        sand = sand * (.96f + .08f * noise(x / 3, y / 2, 43));
        color = mix(color, color * .86f, 1 - smooth(4, 14, earth));
        color = mix(sand, color, smooth(-7, 4, earth));
    }
    if (paved < 8) {
        float stone = 0, joint = paving(x / 38, y / 19, seed + 50, &stone);
        Vec slab = mix(rgb(0xb9bdb0), rgb(0xd9d3c0), stone) * (.95f + .09f * noise(x / 4, y / 2, 51));
        slab = mix(rgb(0x8a9a80), slab, smooth(.03f, .1f, joint));
        slab = mix(slab, slab * 1.06f, smooth(.1f, .16f, joint) * (1 - smooth(.16f, .3f, joint)));
        color = mix(color, color * .82f, 1 - smooth(2, 8, paved));
        color = mix(slab, color, smooth(-2.5f, .5f, paved));
    }
    float shore = look(water_, x, y) + (clouds(x / 40, y / 20, 2, seed + 60) - .5f) * 14;
    if (shore < 34) {
        // A bank of earth and stones, higher where it is seen from the front.
        Vec bank = mix(rgb(0xa99a74), rgb(0xc9bd94), noise(x / 9, y / 5, 61));
        color = mix(color, bank, (1 - smooth(2, 24, shore)) * .75f);
        float above = look(water_, x, y - 11) + (clouds(x / 40, (y - 11) / 20, 2, seed + 60) - .5f) * 14;
        Vec water = waterColor(x, y, shore);
        if (above > 0)
            water = mix(water, rgb(0x5c5a48), .72f);
        else
            water = mix(water, rgb(0x2d5c60), (1 - smooth(0, 18, -above)) * .35f);
        color = mix(water, color, smooth(-1, 1, shore));
    }
    return color;
}

Ref<Image> Ground::paint() const {
    Ref<Image> image = make<Image>(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Vec tone = color(x, y);
            auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
            image->pixels()[y * image->stride() + x] =
                0xff000000 | byte(tone.x) << 16 | byte(tone.y) << 8 | byte(tone.z);
        }
    }
    image->touched();
    return image;
}

}  // namespace drawing
