/*
 * Turns shores, paths and cliffs into distances, and those into a painted picture. settle() rounds
 * the lines and samples their distances into coarse fields; look() reads the fields back for the
 * queries and for the painting alike. paint() asks color() for each pixel, which hands rock faces
 * to rockColor() and otherwise lays meadow, earth, paving, water and cliff foot over one another
 * in that order. Grass is dabbed on last. settle() has to run before anything that reads a field,
 * or look() would index empty vectors.
 */
#include "Ground.h"

#include <algorithm>

#include "Chance.h"
#include "Noise.h"

namespace drawing {

using namespace stage;

// Doubles y, projects the point onto the line and clamps to its ends, so a point past an end is
// measured to that end. From (0, 10) to a line from (-50, 0) to (50, 0), off becomes (50, 20),
// along is .5 and the result 20, not 10.
float toLine(const Vec& point, const Vec& from, const Vec& to) {
    Vec way = to - from, off = point - from;
    way.y *= 2;
    off.y *= 2;
    // The floor of 1e-3 keeps a line of no length from dividing 0 by 0; the distance is then that
    // to its one point.
    float along = std::clamp(off.dot(way) / std::max(way.dot(way), 1e-3f), 0.f, 1.f);
    return (off - way * along).length();
}

// Puts eight samples of a Catmull-Rom curve on each stretch. At t = 0 the formula leaves b alone,
// so the curve passes through the points given. A closed line of 5 points gives 40 and wraps
// round. An open one gives 33, repeats its end points as neighbours and needs at least one point,
// because points.back() is read.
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

// Finds the nearest side and, in the same round, flips inside for each side that a ray towards
// greater x crosses. j starts at the last point, so the line closes itself. With no points the
// loop doesn't run and the result is 1e6.
float toShore(const Vec& point, const std::vector<Vec>& shore) {
    float nearest = 1e6f;
    bool inside = false;
    for (size_t i = 0, j = shore.size() - 1; i < shore.size(); j = i++) {
        const Vec &a = shore[i], &b = shore[j];
        nearest = std::min(nearest, toLine(point, a, b));
        // The first test holds only where a and b lie on different sides of the ray, so the
        // division never meets a b.y equal to a.y.
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside ? -nearest : nearest;
}

template <typename Measure>
Ground::Field Ground::measure(Measure distance) const {
    // Rows and columns go on past the picture, so that look() finds a right and a lower neighbour
    // even at the far edges. At a width of 800 there are 102 columns, and x = 800 reads columns
    // 100 and 101.
    Field field;
    for (int y = 0; y < height + 2 * step; y += step)
        for (int x = 0; x < columns_; ++x) field.push_back(distance(Vec{float(x * step), float(y), 0}));
    return field;
}

// The order matters: measure() needs columns_, the fields need the rounded lines, and
// cliffs.settle() gets a function that reads the water and path fields. A second call would round
// the curves again.
void Ground::settle() {
    columns_ = width / step + 2;
    for (std::vector<Vec>& shore : waters) shore = rounded(shore, true);
    for (Path& path : paths) path.way = rounded(path.way, false);
    // The wobble is stored in the field, so the painting and fromWater() agree on one shore. Where
    // clouds gives .7, the distance grows by .2 * 46 = 9.2 and land pushes into the water.
    water_ = measure([&](const Vec& point) {
        float nearest = 1e6f;
        for (const std::vector<Vec>& shore : waters) nearest = std::min(nearest, toShore(point, shore));
        // Bays and tongues of land.
        return nearest + (clouds(point.x / 130, point.y / 65, 2, seed + 62) - .5f) * 46;
    });
    auto toPaths = [&](bool paved) {
        return measure([&, paved](const Vec& point) {
            // In the middle of a path 60 wide this comes to -30. As toLine() doubles y, a path
            // running sideways covers only 15 pixels above and below its middle line.
            float nearest = 1e6f;
            for (const Path& path : paths)
                for (size_t i = 0; path.paved == paved && i + 1 < path.way.size(); ++i)
                    nearest = std::min(nearest, toLine(point, path.way[i], path.way[i + 1]) - path.width / 2);
            return nearest;
        });
    };
    earth_ = toPaths(false);
    paved_ = toPaths(true);
    cliffs.settle(width, height, seed, [this](float x, float y) { return std::min(fromWater(x, y), fromPath(x, y)); });
    rim_ = measure([&](const Vec& point) { return cliffs.fromRim(point.x, point.y); });
}

// Blends the four samples around the place, so distances change smoothly between them. Places
// outside the picture are first moved to its edge. x = 20 becomes 2.5: half of column 2 and half
// of column 3.
float Ground::look(const Field& field, float x, float y) const {
    x = std::clamp(x, 0.f, float(width)) / step;
    y = std::clamp(y, 0.f, float(height)) / step;
    size_t left = size_t(x), top = size_t(y), at = top * size_t(columns_) + left, below = at + size_t(columns_);
    float u = x - float(left), v = y - float(top);
    return mix(mix(field[at], field[at + 1], u), mix(field[below], field[below + 1], u), v);
}

bool Ground::steep(float x, float y) const {
    // More than 8 inside a path is never steep, even across a face, where rockColor() draws steps.
    if (cliffs.none() || fromPath(x, y) < -8) return false;
    return cliffs.face(int(x), int(y)).wall() || std::abs(look(rim_, x, y)) < 16;
}

float Ground::mist(float x, float y) const {
    float edge = std::min({x, float(width) - x, y * 1.1f, (float(height) - y) * 1.25f});
    return 1 - smooth(0, 120, edge + (clouds(x / 210, y / 110, 4, seed + 90) - .5f) * 150);
}

Vec Ground::waterColor(float x, float y, float shore) const {
    const float depth = -shore;
    // Pebbles show through where it is shallow.
    float stone = 0;
    const float joint = paving(x / 13, y / 7, seed + 31, &stone);
    Vec bed = mix(rgb(0x7fae9c), rgb(0xb4cca8), stone) * (.82f + .2f * smooth(0, .2f, joint));
    Vec color = mix(bed, rgb(0x62b0a6), smooth(0, 34, depth));
    color = mix(color, rgb(0x35889a), smooth(24, 150, depth));
    color = mix(color, rgb(0x276a86),
                smooth(.4f, .75f, clouds(x / 260, y / 110, 3, seed + 30)) * smooth(50, 200, depth) * .75f);
    // A net of light, and long strokes where the sky is mirrored.
    const float warp = noise(x / 50, y / 24, 5) * 2;
    const float net = paving(x / 44 + warp, y / 15 + warp, seed + 34);
    color = mix(color, rgb(0xc8f0e2), (1 - smooth(.02f, .2f, net)) * .1f * smooth(8, 60, depth));
    const float wave = noise(x / 58 + noise(x / 90, y / 30, 5) * 3, y / 6, seed + 33);
    color = mix(color, rgb(0xe8f8ee), smooth(.84f, .94f, wave) * .42f * smooth(20, 70, depth));
    // Foam along the shore, torn into pieces.
    const float ring = std::sin(shore * .36f + clouds(x / 60, y / 30, 2, 8) * 6);
    // One turn of the sine takes 2 * pi / .36, about 17 of distance, so foam forms lines along the
    // shore that far apart; fading it out by a depth of 36 leaves about two.
    color = mix(color, rgb(0xf4fcf4),
                smooth(.7f, 1, ring) * (1 - smooth(4, 36, depth)) * smooth(.35f, .6f, noise(x / 17, y / 8, 9)) * .7f);
    return mix(color, rgb(0xf8fdf6), (1 - smooth(1, 5, depth)) * .75f);
}

Vec Ground::rockColor(int px, int py, const Cliffs::Face& face) const {
    const float x = float(px), y = float(py), part = face.down / face.height;
    // Where the rim above this pixel is in the picture: at y = 300 and 40 down it is 260. The
    // water is looked up 3 pixels higher, on the ground the stream comes from.
    const float rim = y - face.down;
    // A stream that reaches the edge falls over it.
    if (float shore = look(water_, x, rim - 3); shore < -4) {
        const float streak = noise(x / 2.7f + noise(x / 11, y / 60, 72) * 2, y / 46, seed + 73);
        Vec fall = mix(rgb(0x6fb4c4), rgb(0xf6fdfc), smooth(.25f, .7f, streak));
        fall = mix(fall, {1, 1, 1}, std::max(1 - smooth(0, 9, face.down), smooth(.72f, 1, part) * .8f));
        return mix(rgb(0x58767a), fall, smooth(-4, -13, shore));
    }
    const float way = std::min(look(earth_, x, y), look(paved_, x, y));
    if (way < 0) {
        // Steps, between low walls.
        const float step = std::fmod(face.down, 10.f);
        // Each step takes 10 pixels: 6 of tread, the first 1.2 of them lighter, then 4 of darker
        // front. 23 down is 3 into the third step, so it is tread.
        const Vec slab = mix(rgb(0xc6c2b0), rgb(0xdcd6c4), noise(x / 19, std::floor(face.down / 10), 74));
        if (way > -9) return rgb(0x9aa098) * (way > -2 ? .6f : 1.05f);
        return step < 6 ? slab * (1 + (step < 1.2f ? .08f : 0)) : slab * .66f;
    }
    const float light = smooth(-1.1f, 1.1f, face.slope + (noise(x / 9, y / 30, 75) - .5f) * .5f);
    Vec rock = mix(rgb(0x6f7480), rgb(0xc9c3ae), light);
    // Each block has layers and fissures of its own.
    const float block = noise(x / 46, 0, seed + 85) * 90, tilt = y + block + (noise(x / 33, y / 40, 77) - .5f) * 9;
    rock = rock * (.9f + .13f * noise(x / 60, tilt / 6, seed + 76) + .07f * noise(x / 4, y / 9, seed + 83));
    const float fissure = std::abs(noise(x / 19 + noise(x / 26, y / 30, 78) * .35f, y / 210, seed + 78) - .5f);
    rock = mix(rock * .68f, rock, smooth(.003f, .045f, fissure));
    // Layers repeat every 43 pixels of tilt. Adding 1000 keeps the value above 0 near the top of
    // the picture, as fmod of a negative number is negative. At tilt 76, 1076 leaves 1, which
    // falls in the dark line below 2.2.
    const float ledge = std::fmod(tilt + 1000, 43.f);
    if (noise(x / 21, std::floor((tilt + 1000) / 43) * 3, seed + 84) > .45f)
        rock = ledge < 2.2f ? rock * .74f : mix(rock * 1.12f, rock, smooth(2, 9, ledge));
    // Moss, thickest under the rim, from which grass hangs.
    const float moss = clouds(x / 30, y / 24, 3, seed + 79) - part * .3f;
    rock = mix(rock, mix(rgb(0x547e54), rgb(0x8faa62), light), smooth(.48f, .62f, moss) * .75f);
    const float hang = 5 + 13 * noise(x / 4.5f, 0, seed + 80) * noise(x / 31, 0, seed + 81) * 1.6f;
    if (face.down < hang) rock = mix(shade, meadow, .3f) * (.74f + .22f * (1 - face.down / hang));
    return rock * mix({1, 1, 1}, {.66f, .7f, .82f}, smooth(.55f, 1, part) * .7f);
}

Vec Ground::meadowColor(float x, float y, float fine) const {
    const float wash = clouds(x / 340, y / 170, 4, seed) + (noise(x / 23, y / 12, seed + 21) - .5f) * .08f;
    Vec color = mix(meadow, shade, smooth(.4f, .68f, wash) * .8f);
    color = mix(color, bloom, (1 - smooth(.3f, .48f, wash)) * .8f);
    for (const Mood& mood : moods) {
        // This is 1 on the border of an ellipse with reach as its half axes, so neither may be 0.
        // Later moods go over earlier ones.
        const float out = std::hypot((x - mood.at.x) / mood.reach.x, (y - mood.at.y) / mood.reach.y);
        const float here =
            (1 - smooth(.45f, 1.1f, out + (clouds(x / 150, y / 75, 3, seed + 22) - .5f) * .8f)) * mood.strength;
        color = mix(color, mood.color * (.9f + .2f * wash), here);
    }
    // Strokes of a dry brush.
    const float stroke = noise(x / 5 + noise(x / 40, y / 40, 3) * 8, y / 11, seed + 20);
    return color * (.94f + .08f * fine + .05f * stroke);
}

Vec Ground::color(int px, int py) const {
    float x = float(px), y = float(py);
    const Cliffs::Face face = cliffs.face(px, py);
    if (face.wall()) return rockColor(px, py, face);
    float fine = clouds(x / 34, y / 17, 3, seed + 10);
    Vec color = meadowColor(x, y, fine);

    float rough = (fine - .5f) * 30 + (noise(x / 6, y / 4, 77) - .5f) * 9;
    float earth = look(earth_, x, y) + rough, paved = look(paved_, x, y) + rough * .35f;
    if (earth < 22) {
        Vec sand = mix(rgb(0xd8c294), rgb(0xb99c70), smooth(.3f, .7f, clouds(x / 90, y / 45, 3, seed + 40)));
        // Worn light in the middle, with pebbles here and there.
        sand = mix(sand, rgb(0xe8d6ac), smooth(-12, -32, earth) * .55f);
        float stone = 0, joint = paving(x / 13, y / 7, seed + 41, &stone);
        if (stone > .86f)
            sand =
                mix(sand, mix(rgb(0xa8a494), rgb(0xf2e8d0), smooth(.1f, .5f, joint)), smooth(.12f, .24f, joint) * .8f);
        sand = sand * (.95f + .1f * noise(x / 3, y / 2, 43));
        color = mix(color, mix(color, sand, .35f) * .9f, 1 - smooth(4, 22, earth));
        color = mix(sand, color, smooth(-7, 3, earth));
    }
    if (paved < 8) {
        float stone = 0, joint = paving(x / 38, y / 19, seed + 50, &stone);
        Vec slab = mix(rgb(0xaeb4aa), rgb(0xdcd4c0), stone) * (.93f + .11f * noise(x / 4, y / 2, 51));
        // Moss in the joints, light on one edge of each stone.
        slab = mix(mix(rgb(0x7c8c70), rgb(0x8f9484), noise(x / 60, y / 30, 52)), slab, smooth(.03f, .1f, joint));
        slab = mix(slab, slab * 1.08f, smooth(.1f, .16f, joint) * (1 - smooth(.16f, .3f, joint)));
        slab = mix(slab, slab * Vec{.88f, .95f, .82f}, smooth(.55f, .72f, clouds(x / 80, y / 40, 2, 53)));
        color = mix(color, color * .8f, 1 - smooth(2, 8, paved));
        color = mix(slab, color, smooth(-2.5f, .5f, paved));
    }
    float shore = look(water_, x, y) + (clouds(x / 40, y / 20, 2, seed + 60) - .5f) * 14;
    if (shore < 40) {
        // A bank of wet sand and stones, higher where it is seen from the front.
        float stone = 0, joint = paving(x / 15, y / 8, seed + 63, &stone);
        Vec bank = mix(rgb(0xa89a72), rgb(0xd0c298), noise(x / 9, y / 5, 61));
        if (stone > .6f) bank = mix(bank * .7f, mix(rgb(0x98a09c), rgb(0xcfc8b4), stone), smooth(.06f, .16f, joint));
        color = mix(color, bank, (1 - smooth(3, 17 + 20 * noise(x / 70, y / 35, 64), shore)) * .9f);
        // The same sum as shore, taken 11 pixels higher up, so the two have to change together. If
        // that place is still land, this water pixel shows the front of the bank and is coloured
        // as earth and stone. Otherwise the bank throws a shade that fades out by a distance of
        // 22.
        float above = look(water_, x, y - 11) + (clouds(x / 40, (y - 11) / 20, 2, seed + 60) - .5f) * 14;
        Vec water = waterColor(x, y, shore);
        if (above > 0)
            water = mix(water, mix(rgb(0x4c4a40), rgb(0x7c7460), stone), .8f);
        else
            water = mix(water, rgb(0x24545c), (1 - smooth(0, 22, -above)) * .45f);
        color = mix(water, color, smooth(-1, 1, shore));
    }
    if (face.down > 0) {
        // The foot of a cliff: foam under a fall, else shade and rubble.
        const float off = (face.down - face.height) / Cliffs::below;
        // off is 0 where the face ends and 1 after Cliffs::below more pixels, which lets foam and
        // shade run out without an edge.
        if (look(water_, x, y - face.down - 3) < -6) {
            const float spray = clouds(x / 11, y / 6, 3, seed + 82);
            return mix(color, {1, 1, 1}, smooth(off * .9f, off * .9f + .28f, spray) * (1 - off) * .95f);
        }
        color = color * mix({.56f, .6f, .72f}, {1, 1, 1}, smooth(0, 1, off));
    }
    return color;
}

// Blades in clumps, flowers in drifts; each takes its colour from the ground.
void Ground::drawGrass(Image& image) const {
    Chance chance(seed + 7);
    auto dab = [&](int x, int y, const Vec& color, float alpha) {
        if (x < 0 || y < 0 || x >= width || y >= height) return;
        uint32_t& pixel = image.pixels()[y * image.stride() + x];
        const Vec tone = mix(rgb(pixel & 0xffffff), color, alpha);
        auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
        pixel = 0xff000000 | byte(tone.x) << 16 | byte(tone.y) << 8 | byte(tone.z);
    };
    const Vec drifts[] = {rgb(0xfffdf0), rgb(0xffe27a), rgb(0xf7a8c0), rgb(0xc8b0f0)};
    for (int i = width * height / 150; i > 0; --i) {
        const int x = int(chance.upTo(float(width))), y = int(chance.upTo(float(height)));
        const float px = float(x), py = float(y), clump = clouds(px / 60, py / 30, 3, seed + 23);
        const float luck = chance.upTo(1), lean = chance.between(-.35f, .35f);
        if (luck > smooth(.34f, .62f, clump) || fromPath(px, py) < 2 || fromWater(px, py) < 15) continue;
        if (const Cliffs::Face face = cliffs.face(x, y); face.wall()) continue;
        const Vec ground = rgb(image.pixels()[y * image.stride() + x] & 0xffffff);
        const int high = 3 + int(clump * 9);
        const Vec tip = mix(ground * 1.13f, bloom * 1.1f, .35f);
        // The outer blades are a dab shorter, and each shifts sideways in proportion to its
        // height: with lean .1, the right one at up = 6 moves .48 * 6, rounded to 3.
        for (int blade = -1; blade <= 1; ++blade)
            for (int up = 0; up < high - std::abs(blade); ++up) {
                const float part = float(up) / float(high);
                const int side = int(std::lround((lean + float(blade) * .38f) * float(up)));
                dab(x + blade + side, y - up, mix(ground * .78f, tip, part), .85f);
            }
        const float drift = clouds(px / 170, py / 85, 2, seed + 24);
        if (drift < .56f || chance.upTo(1) > smooth(.56f, .7f, drift) * .5f) continue;
        const Vec petals = drifts[int(noise(px / 260, py / 130, seed + 25) * 7.99f) % 4];
        const int top = y - high;
        dab(x, top + 2, petals * .75f, .8f);
        for (int side : {-1, 0, 1}) dab(x + side, top, petals, .95f);
        dab(x, top - 1, petals, .95f);
        dab(x, top + 1, petals, .95f);
    }
}

Ref<Image> Ground::paint() const {
    Ref<Image> image = make<Image>(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Vec tone = color(x, y);
            // Colours multiplied by more than 1 can leave the range. Without the clamp a channel
            // would spill into its neighbour, and a negative value has no defined conversion to
            // unsigned.
            auto byte = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
            image->pixels()[y * image->stride() + x] =
                0xff000000 | byte(tone.x) << 16 | byte(tone.y) << 8 | byte(tone.z);
        }
    }
    // Grass takes its colours from finished pixels, and later rows would paint over it, so it
    // waits for the last row.
    drawGrass(*image);
    image->touched();
    return image;
}

}  // namespace drawing
