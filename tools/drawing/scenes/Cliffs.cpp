/*
 * Works out how far each pixel of a picture lies below the edge of high ground, so that cliffs can
 * be painted there. settle() has to come before face(): it rounds the rims, walks down each column
 * and fills two tables, which face() reads. fromRim() measures against the rims themselves,
 * rounded once settle() has run. Without cliffs the tables stay empty and face() returns an empty
 * Face.
 */
#include "Cliffs.h"

#include <algorithm>

#include "Ground.h"
#include "Noise.h"

namespace drawing {

namespace {

// Blocks of rock with flat sides, seen from above.
float blocks(float x, uint32_t seed) {
    float sum = 0;
    for (auto [wide, deep] : {std::pair(58.f, 30.f), {21.f, 11.f}}) {
        // The sine makes the blocks uneven in width but is too weak to make this run backward.
        const float at = x / wide + .4f * std::sin(x / wide / 2.3f);
        const int left = int(std::floor(at));
        sum += (mix(speck(left, int(wide), seed), speck(left + 1, int(wide), seed), at - float(left)) - .5f) * deep;
    }
    return sum;
}

}  // namespace

void Cliffs::settle(int width, int height, uint32_t seed, const std::function<float(float, float)>& fromWay) {
    width_ = width;
    height_ = height;
    if (none()) return;
    down_.assign(size_t(width * height), 0);
    heights_.assign(down_.size(), 0);
    for (Cliff& cliff : cliffs) {
        cliff.rim = rounded(cliff.rim, true);
        for (int x = 0; x < width; ++x) {
            // Where the column enters and leaves the high ground.
            std::vector<float> crossings;
            for (size_t i = 0, j = cliff.rim.size() - 1; i < cliff.rim.size(); j = i++) {
                const Vec &a = cliff.rim[i], &b = cliff.rim[j];
                const float at = float(x) + .5f;
                // Only one end of an edge counts when it lies on the column, so crossings come in
                // pairs and b.x - a.x can't be 0.
                if ((a.x > at) != (b.x > at)) crossings.push_back((b.y - a.y) * (at - a.x) / (b.x - a.x) + a.y);
            }
            std::sort(crossings.begin(), crossings.end());
            const float rough = blocks(float(x), seed + 70);
            const int high = int(cliff.height * (.92f + .16f * noise(float(x) / 70, 0, seed + 71)));
            for (size_t i = 1; i < crossings.size(); i += 2) {
                const float dry = smooth(-6, 24, fromWay(float(x), crossings[i]));
                const int rim = int(crossings[i] + rough * (.12f + .88f * dry));
                // Starting at rim + 1 leaves 0 free to mean no cliff.
                for (int y = std::max(0, rim + 1); y < std::min(height, rim + high + below); ++y) {
                    down_[size_t(y * width + x)] = uint16_t(y - rim);
                    heights_[size_t(y * width + x)] = uint8_t(std::min(high, 255));
                }
            }
        }
    }
}

Cliffs::Face Cliffs::face(int x, int y) const {
    if (none() || x < 0 || y < 0 || x >= width_ || y >= height_) return {};
    const size_t at = size_t(y * width_ + x);
    Face face{float(down_[at]), float(heights_[at])};
    constexpr int apart = 3;
    if (face.down > 0 && x >= apart && x + apart < width_) {
        const int left = down_[at - apart], right = down_[at + apart];
        // A neighbour of 0 is off the cliff and would fake a steep slope. Left 20 and right 14
        // give 1.
        if (left && right) face.slope = float(left - right) / (2 * apart);
    }
    return face;
}

float Cliffs::fromRim(float x, float y) const {
    float nearest = 1e6f;
    for (const Cliff& cliff : cliffs) nearest = std::min(nearest, toShore({x, y, 0}, cliff.rim));
    return nearest;
}

}  // namespace drawing
