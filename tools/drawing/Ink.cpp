/*
 * Turns triangle models into inked pictures and shadows. Building a Plate projects the corners,
 * sizes the sheet to their bounds and fills a depth-tested grid of samples; drawing then tones and
 * inks those samples and averages them into pixels. A shadow takes the same way with a flattened
 * model, whose coverage is then blurred and faded. The corner and sample buffers are shared by all
 * plates, so one must be drawn before the next is built, and two threads must not draw at once.
 */
#include "Ink.h"

#include <algorithm>
#include <limits>

namespace drawing {

using namespace stage;

namespace {
constexpr int fine = 3;  // samples a pixel in each direction
// The lowest float, so that whatever falls on an empty sample is nearer than this.
constexpr float far = -std::numeric_limits<float>::max();
// Points towards the light, since a corner's brightness is the dot product of this and its normal.
const Vec light = Vec{-.45f, -.7f, .65f}.unit();
const Vec inkColor = rgb(0x2b2233), shade = {.72f, .64f, .74f};

// A corner after projection, measured in samples from the model's origin, with y down the screen.
// A greater depth is nearer to the viewer.
struct Spot {
    float x, y, depth;
    Vec color;
    float light;
};

// The nearest surface found so far; part -1 means that nothing covers the sample.
struct Sample {
    float depth = far;
    int part = -1;
    Vec color;
    float light = 0;
};

class Plate {
public:
    // The stroke is counted in samples: scale 1 gives 1, scale 4 gives 2, and from about 4.6 on it
    // stays at 3.
    Plate(const Model& model, const View& view) : model_(model), stroke_(std::clamp(int(view.scale * .65f), 1, fine)) {
        spots_.clear();
        Turn turned(view.turn * pi / 180);
        // At height 0 only z moves a place up the screen, at 90 only y does; in between both
        // share.
        float up = std::sin(view.height * pi / 180), flat = std::cos(view.height * pi / 180);
        for (const Model::Corner& corner : model.corners()) {
            // On the ground x is to the right of the screen and y away from the viewer.
            Vec place = turned(corner.place) * (view.scale * fine), normal = turned(corner.normal);
            Spot spot{place.x, -place.y * up - place.z * flat, -place.y * flat + place.z * up, corner.color,
                      std::max(-1.f, normal.dot(light))};
            // Thin sheets are seen from both sides.
            if (-normal.y * flat + normal.z * up < -.2f) spot.light = std::max(spot.light, -normal.dot(light) * .6f);
            left_ = std::min(left_, spot.x);
            right_ = std::max(right_, spot.x);
            top_ = std::min(top_, spot.y);
            bottom_ = std::max(bottom_, spot.y);
            spots_.push_back(spot);
        }
        // Rounded up to whole pixels, plus two. Those two are 6 samples, as far as line() looks
        // with the thickest stroke of 3, so at() can do without a bounds check. With left_ at -10
        // this is (4 + 2) * 3 = 18.
        originX_ = (int(std::ceil(std::max(0.f, -left_) / fine)) + 2) * fine;
        originY_ = (int(std::ceil(std::max(0.f, -top_) / fine)) + 2) * fine;
        width_ = originX_ + (int(std::ceil(std::max(0.f, right_) / fine)) + 2) * fine;
        height_ = originY_ + (int(std::ceil(std::max(0.f, bottom_) / fine)) + 2) * fine;
        // Resets every sample, as the buffer still holds the plate before, yet reuses its memory
        // when that is large enough.
        samples_.assign(size_t(width_) * size_t(height_), Sample());
        for (size_t i = 0; i < model.parts().size(); ++i)
            for (size_t at = model.parts()[i].first; at < model.parts()[i].last; at += 3) fill(at, int(i));
    }

    Drawing draw(int layer) const {
        Ref<Image> image = make<Image>(width_ / fine, height_ / fine);
        for (int y = 0; y < image->height(); ++y)
            for (int x = 0; x < image->width(); ++x) image->pixels()[y * image->stride() + x] = pixel(x, y, layer);
        image->touched();
        return {image, {double(originX_ / fine), double(originY_ / fine)}};
    }

private:
    // Around the drawing is room for a look at neighbours.
    const Sample& at(int x, int y) const { return samples_[size_t(y) * size_t(width_) + size_t(x)]; }

    // Fills one triangle. Each sample gets three weights, one for each corner, which sum to 1;
    // depth, colour and light are blended with them, and a negative weight means that the sample
    // lies outside.
    void fill(size_t first, int part) {
        const std::vector<uint32_t>& corners = model_.triangles();
        const Spot &a = spots_[corners[first]], &b = spots_[corners[first + 1]], &c = spots_[corners[first + 2]];
        // Twice the area, negative for one of the two windings. The weights are divided by it, so
        // both windings work, and a triangle seen edge-on has to be skipped.
        float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (std::abs(area) < 1e-5f) return;
        // From the first to the last sample whose middle can lie inside.
        auto from = [](float low, int origin) { return std::max(0, int(std::ceil(low - .5f)) + origin); };
        auto to = [](float high, int origin, int size) {
            return std::min(size - 1, int(std::floor(high - .5f)) + origin);
        };
        // For corners from x 2.3 to 4.6 these are the samples 2 to 4, whose middles lie at 2.5 to
        // 4.5.
        int left = from(std::min({a.x, b.x, c.x}), originX_), right = to(std::max({a.x, b.x, c.x}), originX_, width_);
        int top = from(std::min({a.y, b.y, c.y}), originY_), bottom = to(std::max({a.y, b.y, c.y}), originY_, height_);
        const int paint = model_.parts()[size_t(part)].paint;
        const Vec &ownA = model_.corners()[corners[first]].own, &ownB = model_.corners()[corners[first + 1]].own,
                  &ownC = model_.corners()[corners[first + 2]].own;
        // One sample to the right changes each weight by a fixed amount, so the inner loop adds
        // instead of solving anew.
        float stepB = (c.y - a.y) / area, stepC = (a.y - b.y) / area;
        for (int y = top; y <= bottom; ++y) {
            float px = float(left - originX_) + .5f - a.x, py = float(y - originY_) + .5f - a.y;
            float wb = (px * (c.y - a.y) - py * (c.x - a.x)) / area, wc = ((b.x - a.x) * py - (b.y - a.y) * px) / area;
            Sample* sample = &samples_[size_t(y) * size_t(width_) + size_t(left)];
            for (int x = left; x <= right; ++x, ++sample, wb += stepB, wc += stepC) {
                float wa = 1 - wb - wc;
                if (wa < 0 || wb < 0 || wc < 0) continue;
                float depth = a.depth * wa + b.depth * wb + c.depth * wc;
                // At equal depth the earlier triangle stays, so the order of the parts decides
                // between surfaces that coincide.
                if (depth <= sample->depth) continue;
                *sample = {depth, part, a.color * wa + b.color * wb + c.color * wc,
                           a.light * wa + b.light * wb + c.light * wc};
                // The paint gets the place in the shape's own coordinates, so a pattern stays with
                // the shape however that is turned or moved.
                if (paint >= 0)
                    sample->color = model_.paints()[size_t(paint)](ownA * wa + ownB * wb + ownC * wc, sample->color);
            }
        }
    }

    // Three soft tones, the darkest a little blue.
    static Vec toned(const Vec& color, float light) {
        Vec dark = color * shade, bright = mix(color, {1, .98f, .9f}, .16f);
        Vec tone = mix(dark, color, smooth(-.12f, .3f, light));
        return mix(tone, bright, smooth(.62f, .95f, light));
    }

    // How much ink falls on a sample: full at the figure's edge, less between its parts.
    float line(int x, int y, const Sample& here) const {
        const Model::Part& part = model_.parts()[size_t(here.part)];
        if (!part.lined) return 0;
        float most = 0;
        constexpr int reach[][2] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {2, 0},  {-2, 0},
                                    {0, 2}, {0, -2}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
        for (const int* step : reach) {
            const Sample& other = at(x + step[0] * stroke_, y + step[1] * stroke_);
            // Nothing further can outdo this: lines between parts reach .72 at most.
            if (other.part < 0) return .85f;
            if (other.part == here.part) continue;
            const Model::Part& next = model_.parts()[size_t(other.part)];
            // Positive when this sample is the nearer one. Only that side gets ink, so a border
            // between two parts is not drawn twice.
            float behind = here.depth - other.depth;
            // Parts of one group, unless that is 0, meet without a line until this one is at least
            // 12 pixels nearer.
            if (part.group && part.group == next.group && behind < 12 * fine) continue;
            if (behind > 0 && next.lined) most = std::max(most, behind > 6 * fine ? .72f : .5f);
        }
        return most;
    }

    // Averages the nine samples of one pixel, lines included.
    uint32_t pixel(int px, int py, int layer) const {
        Vec sum;
        int seen = 0;
        for (int y = py * fine; y < (py + 1) * fine; ++y) {
            for (int x = px * fine; x < (px + 1) * fine; ++x) {
                const Sample& here = at(x, y);
                if (here.part < 0) continue;
                const Model::Part& part = model_.parts()[size_t(here.part)];
                // The depth test ran over all layers, so what another layer hides is missing here
                // and leaves a gap.
                if (layer >= 0 && part.layer != layer) continue;
                Vec color = part.lit ? toned(here.color, here.light) : here.color;
                float inked = line(x, y, here);
                sum += inked > 0 ? mix(color, mix(color * color, inkColor, .7f), inked) : color;
                ++seen;
            }
        }
        if (!seen) return 0;
        // The mean is over covered samples only and the coverage goes into alpha, so edges do not
        // darken: 3 of 9 samples give the full colour with alpha 85.
        Vec color = sum * (1 / float(seen));
        // The lowest bits cost more room in the files than they are worth.
        auto byte = [](float value) { return std::min(255u, uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 2) & ~3u); };
        // In byte(), a full 1 becomes 257, then 256 without its low bits, and 255 by the limit;
        // without that it would spill into the next channel.
        return uint32_t(seen * 255 / (fine * fine)) << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
    }

    // Only a reference, so the model must outlive the plate.
    const Model& model_;
    // Kept from picture to picture: there are thousands, and making room took longer than drawing.
    static inline std::vector<Spot> spots_;
    static inline std::vector<Sample> samples_;
    // They start at 0 so that the model's origin is on the sheet even when all corners lie to one
    // side of it.
    float left_ = 0, right_ = 0, top_ = 0, bottom_ = 0;
    int stroke_;  // large pictures have thicker lines
    // In samples, and multiples of `fine`, so that they divide into pixels without a rest.
    int originX_, originY_, width_, height_;
};

// Means over 2 * reach + 1 values along each of so many lines.
void blur(std::vector<float>& values, size_t length, size_t step, size_t lines, size_t toNext, int reach) {
    // A copy, because the results overwrite the values that later means still need. `step` leads
    // along a line, `toNext` from one line to the next.
    std::vector<float> line(length);
    for (size_t i = 0; i < lines; ++i) {
        float* first = &values[i * toNext];
        for (size_t j = 0; j < length; ++j) line[j] = first[j * step];
        // Beyond the ends everything counts as 0.
        auto at = [&](int j) { return j < 0 || j >= int(length) ? 0 : line[size_t(j)]; };
        float sum = 0;
        // A running sum: it starts one value short, then one enters and one leaves at each step,
        // so a wide reach costs hardly more than a small one. With reach 1 it begins with the
        // values at -1 and 0.
        for (int j = -reach; j < reach; ++j) sum += at(j);
        for (int j = 0; j < int(length); ++j) {
            sum += at(j + reach);
            first[size_t(j) * step] = sum / float(2 * reach + 1);
            sum -= at(j - reach);
        }
    }
}

}  // namespace

// Must stay the same projection as in Plate, only in whole pixels instead of samples, or places
// would drift from the drawn model.
Point project(const Vec& place, const View& view) {
    Vec at = turned(place, view.turn * pi / 180) * view.scale;
    float height = view.height * pi / 180;
    return {std::round(at.x), std::round(-at.y * std::sin(height) - at.z * std::cos(height))};
}

Drawing ink(const Model& model, const View& view, int layer) { return Plate(model, view).draw(layer); }

Drawing shadow(const Model& model, const View& view, float strength) {
    // To the lower right of the picture, whichever way the model faces.
    Model flat = model.flattened(turned({.42f, -.3f, 0}, -view.turn * pi / 180));
    Drawing sharp = ink(flat, view);
    // Two passes of the blur carry darkness twice as far as one, hence the margin: at scale 1,
    // soft is 2 and the margin 4.
    const int soft = std::max(1, int(std::lround(view.scale * 2))), margin = soft * 2;
    const int width = sharp.image->width() + margin * 2, height = sharp.image->height() + margin * 2;
    std::vector<float> dark(size_t(width) * size_t(height), 0);
    for (int y = 0; y < sharp.image->height(); ++y)
        for (int x = 0; x < sharp.image->width(); ++x)
            dark[size_t(y + margin) * size_t(width) + size_t(x + margin)] =
                float(sharp.image->pixels()[y * sharp.image->stride() + x] >> 24);
    // On the ground's slant an edge is half as wide from above to below.
    for (int pass = 0; pass < 2; ++pass) {
        blur(dark, size_t(width), 1, size_t(height), size_t(width), soft);
        // The same along the columns: neighbours are a row apart in memory, and the lines one
        // value.
        blur(dark, size_t(height), size_t(width), size_t(width), 1, (soft + 1) / 2);
    }
    Drawing drawing{make<Image>(width, height), sharp.ground + Point{double(margin), double(margin)}};
    const float reach = 90 * view.scale;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // It fades with the way from what throws it. Coarse steps, which nobody sees, cost little room in files.
            float away = std::hypot(float(x - drawing.ground.x), float(y - drawing.ground.y) * 2) / reach;
            float alpha = dark[size_t(y) * size_t(width) + size_t(x)] * strength * (1.25f - .6f * std::min(1.f, away));
            // Rounds to the nearest multiple of 6, and below 3 to nothing. Full darkness at
            // strength .3 gives 95.6 at the ground point, thus 96, and 49.7 from the full reach
            // on, thus 48.
            uint32_t steps = uint32_t(alpha + 3) / 6 * 6;
            drawing.image->pixels()[y * drawing.image->stride() + x] = steps ? steps << 24 | 0x181c30 : 0;
        }
    }
    drawing.image->touched();
    return drawing;
}

}  // namespace drawing
