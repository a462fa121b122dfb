/*
 * Gathers heat in a grid as large as the sheet and turns it into colour at the end. The shapes
 * hand a falloff function to `each`, which adds its result to the pixels within reach, so
 * overlapping shapes sum up and melt into one. `erode` and `cool` change what is there already, so
 * they belong after the shapes and before `pour`. Pouring leaves the grid as it is.
 */
#include "Heat.h"

#include <algorithm>

#include "Chance.h"
#include "Noise.h"

namespace drawing {

Heat::Heat(const Glow& sheet)
    : width_(sheet.width()),
      height_(sheet.height()),
      origin_{float(sheet.origin().x), float(sheet.origin().y), 0},
      values_(size_t(width_) * size_t(height_)) {}

template <typename Measure>
void Heat::each(Vec at, float reach, Measure measure) {
    // From here on places count from the corner of the grid. Both loops are clamped to it, so a
    // shape may lie partly or wholly outside the sheet.
    const Vec middle = at + origin_;
    for (int y = std::max(0, int(middle.y - reach)); y < std::min(height_, int(middle.y + reach) + 2); ++y)
        for (int x = std::max(0, int(middle.x - reach)); x < std::min(width_, int(middle.x + reach) + 2); ++x) {
            const float more = measure(float(x) + .5f - middle.x, float(y) + .5f - middle.y);
            if (more > 0) values_[size_t(y * width_ + x)] += more;
        }
}

void Heat::spot(Vec at, float radius, float strength, float tall, float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    each(at, radius * std::max(1.f, tall), [&](float dx, float dy) {
        const float x = dx * c + dy * s, y = (dy * c - dx * s) / tall;
        const float left = 1 - (x * x + y * y) / (radius * radius);
        return left > 0 ? strength * left * std::sqrt(left) : 0;
    });
}

void Heat::streak(Vec from, Vec to, float wide, float strength) {
    const Vec way = to - from;
    // The lower bound keeps the divisions below defined when both ends are the same place.
    const float length = std::max(way.length(), .01f);
    each((from + to) * .5f, length / 2 + wide, [&](float dx, float dy) {
        const Vec here = Vec{dx, dy, 0} + way * .5f;
        const float far = here.dot(way) / (length * length), along = std::clamp(far, 0.f, 1.f);
        const float width = std::max(.6f, wide * along);
        // It ends bluntly.
        const float away = (here - way * along).length() / width * (far > 1 ? 2.5f : 1);
        return away < 1 ? strength * (1 - away * away) * (.35f + .65f * along) : 0;
    });
}

void Heat::cut(Vec at, float radius, float from, float to, float thick, float strength, float flat, float turn) {
    const float c = std::cos(turn), s = std::sin(turn);
    each(at, radius + 3, [&](float dx, float dy) {
        const float x = dx * c + dy * s, y = (dy * c - dx * s) / flat, out = std::sqrt(x * x + y * y);
        float angle = std::atan2(y, x) - from;
        // Wraps the angle into one turn from `from`, so a cut may cross the seam of atan2. `to`
        // has to be greater than `from`.
        angle -= 2 * pi * std::floor(angle / (2 * pi));
        const float along = angle / (to - from);
        if (along > 1) return 0.f;
        const float width = thick * std::pow(along, .7f) * std::sqrt(1 - std::pow(along, 6.f)) + .4f;
        const float in = (radius - out) / width;
        if (in > 1) return 0.f;
        // Inwards the heat sinks from full at the edge to 15 percent; outwards it is gone after
        // 1.6 pixels. The last factor fades in the first fifth of the cut.
        return strength * (in > 0 ? 1 - in * .85f : std::max(0.f, 1 + in * width / 1.6f)) * std::min(1.f, along * 5);
    });
}

void Heat::ring(Vec at, float radius, float thick, float strength, float flat) {
    each(at, (radius + thick) * std::max(1.f, flat), [&](float dx, float dy) {
        dy /= flat;
        const float away = std::abs(std::sqrt(dx * dx + dy * dy) - radius) / thick;
        return away < 1 ? strength * (1 - away * away) : 0;
    });
}

void Heat::bolt(Vec from, Vec to, float wide, float strength, uint32_t seed) {
    Chance chance(seed);
    const Vec way = to - from, aside = Vec{-way.y, way.x, 0}.unit();
    const int joints = std::max(2, int(way.length() / 17));
    Vec last = from;
    for (int i = 1; i <= joints; ++i) {
        const Vec next = i == joints ? to : from + way * (float(i) / float(joints)) + aside * chance.between(-12, 12);
        each((last + next) * .5f, (next - last).length() / 2 + wide, [&](float dx, float dy) {
            const Vec step = next - last, here = Vec{dx, dy, 0} + step * .5f;
            const float along = std::clamp(here.dot(step) / std::max(.01f, step.dot(step)), 0.f, 1.f);
            const float away = (here - step * along).length() / wide;
            return away < 1 ? strength * (1 - away) : 0;
        });
        // A branch has half the width, and one of 3 or less doesn't branch again, which ends the
        // recursion: 8 gives 4, 4 gives 2, and there it stops.
        if (wide > 3 && i < joints && chance.upTo(1) < .4f)
            bolt(next, next + way.unit() * 20 + aside * chance.between(-26, 26), wide * .5f, strength * .8f,
                 chance.next());
        last = next;
    }
}

void Heat::erode(float much, float size, uint32_t seed, float drift) {
    if (much <= 0) return;
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            float& value = values_[size_t(y * width_ + x)];
            if (value > 0) value -= much * 1.7f * clouds(float(x) / size, (float(y) + drift) / size, 2, seed);
        }
}

void Heat::cool(float most) {
    for (float& value : values_) value = std::min(value, most);
}

void Heat::pour(Glow& sheet, const Dye& dye, float alpha) const {
    // Multiplying the colour by itself darkens it and keeps its hue.
    const Vec edge = mix(dye.color * dye.color, rgb(0x2b2233), .25f);
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            const float heat = values_[size_t(y * width_ + x)];
            if (heat <= .12f) continue;
            // The ramps are narrow so that flat tones lie between them: heat .4 is the plain
            // colour, .7 the glow, .95 white. A cap set by `cool` therefore decides which tones
            // can appear.
            Vec tone = mix(edge, dye.color, smooth(.24f, .34f, heat));
            tone = mix(tone, dye.glow, smooth(.5f, .62f, heat));
            tone = mix(tone, {1, 1, 1}, smooth(.8f, .92f, heat));
            sheet.put(x, y, tone, alpha * (.55f * smooth(.12f, .2f, heat) + .45f * smooth(.22f, .34f, heat)));
        }
}

}  // namespace drawing
