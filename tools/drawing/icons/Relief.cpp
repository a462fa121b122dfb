/*
 * Turns flat SVG forms into lit reliefs on a square canvas of colours and alphas, then reduces
 * that canvas to an image. For a raised form the drawn mask gives distances to its edge, these
 * give heights, and the slopes of the heights decide light, shine and colour. Flat marks and glows
 * skip the heights but go through the same blending. Each call paints over what earlier calls
 * left, so the order of calls is the order from back to front. The current transform applies to
 * whatever is drawn until it is changed.
 */
#include "Relief.h"

#include <algorithm>

#include "Noise.h"
#include "Svg.h"
#include "content/Pictures.h"

namespace drawing {

using namespace stage;

namespace {

// Points towards the light: up, left and out of the picture, as y grows downwards.
const Vec light = Vec{-.5f, -.62f, .6f}.unit();
// Halfway between the light and the viewer; a surface facing this way shines most. It uses light,
// so it has to be defined after it.
const Vec gleam = (light + Vec{0, 0, 1}).unit();
const Vec inkColor = rgb(0x2b2233), shade = {.5f, .43f, .62f}, sky = rgb(0x9fd0e6);

// The part of a field in which something is.
struct Box {
    // Right and bottom are one past the last sample.
    int left, top, right, bottom;
};

// How far each sample is from the nearest one of the other kind, along a row and then across all rows.
class Distances {
public:
    // With inside set, samples in the form start far away and the rest at zero, so each ends with
    // its distance to the nearest sample outside; without it the roles change.
    Distances(const std::vector<float>& mask, int wide, const Box& box, bool inside) : wide_(wide) {
        // Large but finite, because the passes subtract such values from each other, which
        // infinity would not survive.
        constexpr float far = 1e6f;
        squares_.assign(mask.size(), 0);
        for (int y = box.top; y < box.bottom; ++y)
            for (int x = box.left; x < box.right; ++x) {
                size_t at = size_t(y * wide + x);
                squares_[at] = (mask[at] > .5f) == inside ? far : 0;
            }
        // Squared distances along x and y simply add up, so a pass over rows followed by one over
        // columns gives the true distance in the plane.
        for (int y = box.top; y < box.bottom; ++y) pass(y * wide + box.left, 1, box.right - box.left);
        for (int x = box.left; x < box.right; ++x) pass(box.top * wide + x, wide, box.bottom - box.top);
    }
    float at(size_t sample) const { return std::sqrt(squares_[sample]); }

private:
    // The lower envelope of a parabola at each sample.
    void pass(int first, int step, int count) {
        // The buffers are kept between passes to save allocations. Count must be at least 1, as
        // the first entries are written without a check.
        values_.resize(size_t(count));
        hulls_.resize(size_t(count));
        from_.resize(size_t(count) + 1);
        for (int i = 0; i < count; ++i) values_[size_t(i)] = squares_[size_t(first + i * step)];
        auto value = [&](int i) { return values_[size_t(i)]; };
        int last = 0;
        hulls_[0] = 0;
        from_[0] = -1e9f;
        from_[1] = 1e9f;
        for (int i = 1; i < count; ++i) {
            float meet = 0;
            for (;; --last) {
                int other = hulls_[size_t(last)];
                // Where the parabola of i crosses that of an earlier sample. For two zeros at 0
                // and 4 it is (16 - 0) / 8 = 2, halfway between.
                meet = (value(i) + float(i * i) - value(other) - float(other * other)) / float(2 * (i - other));
                // If the new one takes over before the older one even begins, the older is never
                // lowest and is dropped. The first start of -1e9 stops this before the stack runs
                // empty.
                if (meet > from_[size_t(last)]) break;
            }
            ++last;
            hulls_[size_t(last)] = i;
            from_[size_t(last)] = meet;
            from_[size_t(last) + 1] = 1e9f;
        }
        // The starts ascend, so the hull only moves forward and the pass stays linear. In the
        // example sample 3 lies past 2 and belongs to 4, which gives a square of 1.
        for (int i = 0, hull = 0; i < count; ++i) {
            while (from_[size_t(hull) + 1] < float(i)) ++hull;
            int other = hulls_[size_t(hull)];
            squares_[size_t(first + i * step)] = float((i - other) * (i - other)) + value(other);
        }
    }

    int wide_;
    std::vector<float> squares_, values_, from_;
    std::vector<int> hulls_;
};

// Twice a mean over the neighbours, which is soft enough.
void blur(std::vector<float>& field, int wide, const Box& box, int reach) {
    // With no neighbours to take in, the field stays as it is.
    if (reach < 1) return;
    std::vector<float> line;
    auto pass = [&](int first, int step, int count) {
        line.resize(size_t(count));
        // Works from a copy, since the field is overwritten while older values are still needed.
        for (int i = 0; i < count; ++i) line[size_t(i)] = field[size_t(first + i * step)];
        float sum = 0;
        // Beyond the box counts as zero, so the field fades towards its border.
        auto value = [&](int i) { return i < 0 || i >= count ? 0 : line[size_t(i)]; };
        // Starts the sum one value short; each step then adds the one that enters and removes the
        // one that leaves, so the cost does not grow with the reach. With a reach of 1 the values
        // 0, 3, 0 become 1, 1, 1.
        for (int i = -reach; i < reach; ++i) sum += value(i);
        for (int i = 0; i < count; ++i) {
            sum += value(i + reach);
            field[size_t(first + i * step)] = sum / float(2 * reach + 1);
            sum -= value(i - reach);
        }
    };
    for (int time = 0; time < 2; ++time) {
        for (int y = box.top; y < box.bottom; ++y) pass(y * wide + box.left, 1, box.right - box.left);
        for (int x = box.left; x < box.right; ++x) pass(box.top * wide + x, wide, box.bottom - box.top);
    }
}

Box boxOf(const std::vector<float>& mask, int wide, int margin) {
    // Starts inside out. An empty mask leaves it so, and shape() stops on that, as long as the
    // canvas is wider than two margins.
    Box box{wide, wide, 0, 0};
    for (int y = 0; y < wide; ++y)
        for (int x = 0; x < wide; ++x)
            if (mask[size_t(y * wide + x)] > 0)
                box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1),
                       std::max(box.bottom, y + 1)};
    return {std::max(0, box.left - margin), std::max(0, box.top - margin), std::min(wide, box.right + margin),
            std::min(wide, box.bottom + margin)};
}

Vec colorOf(uint32_t pixel) { return rgb(pixel & 0xffffff); }

}  // namespace

Material cloth(Vec color) { return {color, 6, .06f, .05f, .04f}; }
Material paper(Vec color) { return {color, 1.6f, .05f, .1f, .05f}; }
Material wood(Vec color) { return {color, 4, .15f, 0, .09f}; }
Material lacquer(Vec color) { return {color, 6, .75f}; }
Material porcelain(Vec color) { return {color, 9, .9f, .2f}; }
Material jade(Vec color) { return {color, 7, .7f, .6f}; }
Material metal(Vec color) { return {color, 3.5f, .8f}; }
Material steel(Vec color) { return {color, 8, .7f, 0, 0, true}; }
Material stone(Vec color) { return {color, 9, .12f, 0, .14f, true}; }
Material skin(Vec color) { return {color, 11, .5f, .25f}; }

Relief::Relief() : colors_(size_t(wide) * wide), alphas_(size_t(wide) * wide) {}

// Draws with the current transform at fine times the icon's size, so forms are given in icon
// pixels.
Ref<Image> Relief::draw(const std::string& elements) const {
    return content::drawSvg(
        svg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="%" height="%"><g transform="%">%</g></svg>)", side, side,
            transform_.empty() ? "scale(1)" : transform_, elements),
        fine);
}

// A form that begins with "<" is taken as finished elements, anything else as path data. Only the
// alpha in the top byte counts, whatever the fill.
Relief::Field Relief::maskOf(const std::string& form) const {
    Ref<Image> drawn = draw(form.starts_with("<") ? form : svg(R"(<path d="%"/>)", form));
    Field mask(size_t(wide) * wide);
    for (int y = 0; y < wide; ++y)
        for (int x = 0; x < wide; ++x)
            mask[size_t(y * wide + x)] = float(drawn->pixels()[y * drawn->stride() + x] >> 24) / 255;
    return mask;
}

// Colours are kept multiplied by their alpha, and image() divides them again. Half-opaque paint
// put twice on an empty sample gives an alpha of .5 and then .75.
void Relief::put(int at, Vec color, float alpha) {
    colors_[size_t(at)] = colors_[size_t(at)] * (1 - alpha) + color * alpha;
    alphas_[size_t(at)] = alphas_[size_t(at)] * (1 - alpha) + alpha;
}

void Relief::shape(const std::string& form, const Material& material, const std::string& paint) {
    const Field mask = maskOf(form);
    // The margin leaves room for the line and the shadow, which lie outside the form.
    const Box box = boxOf(mask, wide, 6 * fine);
    if (box.left >= box.right) return;
    Ref<Image> painted = paint.empty() ? nullptr : draw(paint);
    Distances inside(mask, wide, box, true), outside(mask, wide, box, false);

    const float rise = material.round * fine;
    Field height(mask.size()), fall = mask;
    for (int y = box.top; y < box.bottom; ++y)
        for (int x = box.left; x < box.right; ++x) {
            size_t at = size_t(y * wide + x);
            // 0 at the edge and 1 from a depth of rise inwards, where the form becomes flat.
            float part = std::min(1.f, inside.at(at) / rise);
            // Ridged forms rise in a straight slope, others along a quarter circle: halfway in,
            // the circle is already at .87 of its full height.
            height[at] = rise * (material.ridged ? part * .6f : std::sqrt(part * (2 - part)) * .8f);
            if (material.grain > 0) height[at] += clouds(float(x) / 9, float(y) / 9, 3, 5) * material.grain * 16;
        }
    // Ridged forms are softened less, so their creases stay sharp.
    blur(height, wide, box, material.ridged ? 1 : 3);
    // The shadow is this softened mask, read 4 samples to the left and 6 above, so it falls to the
    // lower right, away from the light.
    blur(fall, wide, box, 2 * fine);

    // Leaves out the outermost samples, because the slope reads a neighbour on each side.
    for (int y = std::max(1, box.top); y < std::min(wide - 1, box.bottom); ++y)
        for (int x = std::max(1, box.left); x < std::min(wide - 1, box.right); ++x) {
            const int i = y * wide + x;
            const auto at = size_t(i);
            // Its shadow on what is beneath, and its line.
            if (x >= 4 && y >= 6) put(i, colors_[at] * .35f, .5f * fall[at - 4 - size_t(6 * wide)] * alphas_[at]);
            // Inside the form the distance is 0, so the ink lies there too; the tone then covers
            // it, and soft edges blend with ink instead of the background.
            if (float line = lines_ * (1 - smooth(1.f * fine, 1.6f * fine, outside.at(at))); line > 0)
                put(i, mix(material.color * material.color * .6f, inkColor, .65f), line * .95f);
            if (mask[at] <= 0) continue;

            // Paint replaces the colour only, so it is lit like the material around it.
            Vec color = material.color;
            if (painted)
                if (uint32_t pixel = painted->pixels()[y * painted->stride() + x]; pixel >> 24)
                    color = mix(color, colorOf(pixel), float(pixel >> 24) / 255);
            // The 2 is the distance between the two neighbours compared, so a level surface looks
            // straight at the viewer.
            const Vec normal =
                Vec{height[at - 1] - height[at + 1], height[at - size_t(wide)] - height[at + size_t(wide)], 2}.unit();
            const float lit = normal.dot(light), edge = 1 - normal.z;
            Vec tone = mix(color * mix(shade, Vec{.8f, .8f, .8f}, material.clear), color, smooth(-.05f, .62f, lit));
            tone = mix(tone, Vec{1, .97f, .86f}, .34f * smooth(.66f, .98f, lit));
            // Light that went through comes out on the other side; others catch a little of the sky there.
            const float away = std::max(0.f, -(normal.x * light.x + normal.y * light.y));
            tone = mix(tone, mix(color, {1, 1, .9f}, .45f), material.clear * smooth(.15f, .7f, away));
            tone = mix(tone, sky, .4f * (1 - material.clear) * smooth(.45f, .85f, away) * smooth(.2f, .5f, edge));
            const float shine = std::max(0.f, normal.dot(gleam));
            // Gloss also needs some tilt, so nearly level parts stay free of it.
            tone = mix(tone, {1, 1, 1}, material.gloss * smooth(.955f, .995f, shine) * .85f * smooth(.04f, .12f, edge));
            put(i, tone, mask[at]);
        }
}

// Unless outside is set, marks are weakened by the alpha already there and so stay on what has
// been drawn.
void Relief::mark(const std::string& elements, bool outside) {
    Ref<Image> drawn = draw(elements);
    for (int y = 0; y < wide; ++y)
        for (int x = 0; x < wide; ++x) {
            uint32_t pixel = drawn->pixels()[y * drawn->stride() + x];
            int at = y * wide + x;
            if (pixel >> 24) put(at, colorOf(pixel), float(pixel >> 24) / 255 * (outside ? 1 : alphas_[size_t(at)]));
        }
}

void Relief::glow(const std::string& form, Vec color, float reach, float alpha) {
    Field mask = maskOf(form);
    // The blur runs twice, so half the reach in each run spreads the light over the whole of it.
    blur(mask, wide, {0, 0, wide, wide}, int(reach * fine / 2));
    for (int i = 0; i < wide * wide; ++i)
        if (mask[size_t(i)] > 0) put(i, color, std::min(1.f, mask[size_t(i)] * 1.4f) * alpha);
}

// Averages blocks of samples by samples into one pixel; 1 keeps the full size.
Ref<Image> Relief::image(int samples) const {
    const int size = wide / samples;
    Ref<Image> image = make<Image>(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            Vec color;
            float alpha = 0;
            for (int i = 0; i < samples * samples; ++i) {
                auto at = size_t((y * samples + i / samples) * wide + x * samples + i % samples);
                color += colors_[at];
                alpha += alphas_[at];
            }
            // The lowest bits cost more room in the files than they are worth.
            auto byte = [](float value) {
                // Rounds to a multiple of 4: .5 becomes 128, and 1 becomes 256, which is then held
                // at 255.
                return std::min(255u, uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 2) & ~3u);
            };
            // Pixels that come out fully transparent are skipped, which also keeps the division by
            // alpha from meeting zero.
            if (uint32_t seen = byte(alpha / float(samples * samples))) {
                // Dividing by the summed alpha lets each sample count by its opacity, so empty
                // ones do not darken the edges.
                color = color * (1 / alpha);
                image->setPixel(x, y, seen << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z));
            }
        }
    return image;
}

// A soft halo with a white star of four points over it. Both follow the current transform, and the
// star may reach beyond what is drawn.
void glint(Relief& icon, float x, float y, float size, Vec color) {
    icon.glow(svg(R"(<circle cx="%" cy="%" r="%"/>)", x, y, size * .45f), color, size * .5f, .7f);
    icon.mark(svg(R"svg(<path fill="#fff" transform="translate(% %) scale(%)"
                  d="M0,-1 Q.1,-.1 1,0 Q.1,.1 0,1 Q-.1,.1 -1,0 Q-.1,-.1 0,-1 Z"/>)svg",
                  x, y, size),
              true);
}

}  // namespace drawing
