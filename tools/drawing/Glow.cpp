/*
 * Paints soft coloured light into floating-point buffers and turns them into an image. Spots and
 * arcs share one loop that visits the pixels near a place, asks a callback for colour and alpha,
 * and lays the result over what is there. Colours stay multiplied by their alphas until image()
 * divides them again. Stars and petals are spots laid over each other, so the order of their calls
 * shows.
 */
#include "Glow.h"

#include <algorithm>

namespace drawing {

using namespace stage;

template <typename Paint>
void Glow::each(Vec at, float reach, Paint paint) {
    float cx = at.x + float(origin_.x), cy = at.y + float(origin_.y);
    // The bounds are cut to the sheet here because put() does not check its coordinates.
    for (int y = std::max(0, int(cy - reach)); y < std::min(height_, int(cy + reach) + 2); ++y) {
        for (int x = std::max(0, int(cx - reach)); x < std::min(width_, int(cx + reach) + 2); ++x) {
            auto [color, alpha] = paint(float(x) + .5f - cx, float(y) + .5f - cy);
            if (alpha <= 0) continue;
            put(x, y, color, alpha);
        }
    }
}

void Glow::put(int x, int y, Vec color, float alpha) {
    const auto i = size_t(y * width_ + x);
    colors_[i] = colors_[i] * (1 - alpha) + color * alpha;
    // Half over half gives .5 * .5 + .5 = .75, so alphas from 0 to 1 never add up beyond 1.
    alphas_[i] = alphas_[i] * (1 - alpha) + alpha;
}

void Glow::spot(Vec at, float radius, Vec color, float alpha, float core, float tall, float angle) {
    float c = std::cos(angle), s = std::sin(angle), reach = radius * std::max(1.f, tall);
    each(at, reach, [&](float dx, float dy) {
        // Turns the pixel back by the angle and presses the long axis, so that a circle's distance
        // serves: with `tall` 2, 20 pixels along it count as 10.
        float x = dx * c + dy * s, y = (dy * c - dx * s) / tall;
        return std::pair(color, alpha * (1 - smooth(core, 1, std::sqrt(x * x + y * y) / radius)));
    });
}

void Glow::arc(Vec at, float radius, float from, float to, float thick, Vec color, float alpha, float flat) {
    bool ring = to - from >= 2 * pi;
    each(at, (radius + thick) * std::max(1.f, flat), [&](float dx, float dy) {
        dy /= flat;
        float angle = std::atan2(dy, dx), middle = (from + to) / 2, half = (to - from) / 2;
        // The angle from the arc's middle, wrapped to half a turn and counted in halves of the
        // arc: -1 and 1 are its ends, where the width falls to 0.
        float off = std::remainder(angle - middle, 2 * pi) / half;
        float width = ring ? thick : thick * std::sqrt(std::max(0.f, 1 - off * off));
        float away = std::abs(std::sqrt(dx * dx + dy * dy) - radius);
        return std::pair(color,
                         (ring || std::abs(off) < 1) && width > 0 ? alpha * (1 - smooth(.25f, 1, away / width)) : 0.f);
    });
}

Ref<Image> Glow::image() const {
    Ref<Image> image = make<Image>(width_, height_);
    for (int i = 0; i < width_ * height_; ++i) {
        // Dropping two bits makes full alpha 252 and anything below 4 nothing; such pixels are
        // skipped, which also keeps the division below away from 0.
        uint32_t alpha = uint32_t(std::clamp(alphas_[size_t(i)], 0.f, 1.f) * 255) & ~3u;
        if (!alpha) continue;
        Vec color = colors_[size_t(i)] * (1 / alphas_[size_t(i)]);
        auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255) & ~3u; };
        image->pixels()[i / width_ * image->stride() + i % width_] =
            alpha << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
    }
    image->touched();
    return image;
}

void star(Glow& sheet, Vec at, float size, const Dye& dye, float alpha) {
    sheet.spot(at, size * 1.6f, dye.glow, alpha * .5f);
    sheet.spot(at, size * .35f, {1, 1, 1}, alpha, .2f, 4.5f);
    // The same thin ellipse a quarter turn on makes a cross. Its arms reach .35 * 4.5 = 1.575
    // sizes, just within the halo's 1.6.
    sheet.spot(at, size * .35f, {1, 1, 1}, alpha, .2f, 4.5f, pi / 2);
}

void petal(Glow& sheet, Vec at, float size, float angle, const Dye& dye, float alpha) {
    sheet.spot(at, size, mix(dye.color, {}, .25f), alpha * .5f, .75f, 2, angle);
    sheet.spot(at, size * .82f, dye.color, alpha, .7f, 2, angle);
    sheet.spot(at + Vec{-size * .2f, -size * .3f, 0}, size * .4f, dye.glow, alpha * .8f, .2f, 2, angle);
}

}  // namespace drawing
