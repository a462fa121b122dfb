// Large frames are made of small pictures in the frame in which they first show, so this has to be quick.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

#include "stage/draw/Image.h"
#include "stage/draw/Pixels.h"

namespace stage {

namespace {

// Where a column or row comes from: two neighbours in the source and how much of the second there is, of 256.
struct Sample {
    int first, second;
    uint32_t weight;
};

// For each column or row: the ends keep their size, what lies between them takes the rest.
std::vector<Sample> samplesFor(int size, int source, double start, double end, bool smoothing) {
    double first = start, last = source - end;
    // Too small for both corners: they share the room.
    if (first + last > size) {
        first = std::round(size * first / (first + last));
        last = size - first;
    }
    const double from[] = {0, start, end, double(source)}, to[] = {0, first, size - last, double(size)};
    std::vector<Sample> samples;
    samples.reserve(size_t(size));
    for (int part = 0, i = 0; i < size; ++i) {
        const double middle = i + 0.5;
        while (part < 2 && middle > to[part + 1]) ++part;
        const double scale = (from[part + 1] - from[part]) / (to[part + 1] - to[part]);
        const double place = from[part] + (middle - to[part]) * scale - (smoothing ? 0.5 : 0);
        const int before = int(std::floor(place));
        const auto within = [source](int index) { return std::clamp(index, 0, source - 1); };
        const uint32_t weight = smoothing ? uint32_t(std::lround((place - before) * 256)) : 0;
        samples.push_back({within(before), within(before + 1), weight});
    }
    return samples;
}

// Two channels at a time.
uint32_t blend(uint32_t a, uint32_t b, uint32_t weight) {
    constexpr uint32_t even = 0x00FF00FF, half = 0x00800080;
    const uint32_t rest = 256 - weight;
    const uint32_t low = ((a & even) * rest + (b & even) * weight + half) >> 8 & even;
    const uint32_t high = ((a >> 8 & even) * rest + (b >> 8 & even) * weight + half) & ~even;
    return high | low;
}

uint32_t mixed(uint32_t a, uint32_t b, uint32_t weight) {
    if (a == b || weight == 0) return a;
    if (pixels::alphaOf(a) == pixels::alphaOf(b)) return blend(a, b, weight);
    // What is less transparent has more of its colour in the mixture.
    return pixels::straight(blend(pixels::premultiplied(a), pixels::premultiplied(b), weight));
}

}  // namespace

Ref<Image> Image::nineSlice(const Rect& grid, int width, int height, bool smoothing) const {
    auto made = make<Image>(width, height);
    const Rect middle = grid.intersection(rect());
    if (made->released() || middle.empty()) return made;
    const std::vector<Sample> columns = samplesFor(width, width_, middle.x, middle.right(), smoothing);
    const std::vector<Sample> rows = samplesFor(height, height_, middle.y, middle.bottom(), smoothing);

    std::vector<uint32_t> line(static_cast<size_t>(width_)), before;
    for (int y = 0; y < height; ++y) {
        const Sample& sample = rows[size_t(y)];
        const uint32_t *upper = row(sample.first), *lower = row(sample.second);
        std::transform(upper, upper + width_, lower, line.begin(),
                       [&](uint32_t a, uint32_t b) { return mixed(a, b, sample.weight); });
        uint32_t* out = made->row(y);
        // Most rows of a stretched part look like the one above.
        if (line == before)
            std::memcpy(out, made->row(y - 1), size_t(width) * 4);
        else
            std::transform(columns.begin(), columns.end(), out, [&](const Sample& column) {
                return mixed(line[size_t(column.first)], line[size_t(column.second)], column.weight);
            });
        before = line;
    }
    made->opaque_ = opaque_;
    return made;
}

}  // namespace stage
