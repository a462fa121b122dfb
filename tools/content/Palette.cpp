#include "content/Palette.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numeric>

#include "stage/draw/Pixels.h"

namespace content {

using namespace stage;

namespace {

constexpr size_t mostColors = 256;
// Mean squares of what a visible pixel may be off, all its channels together: what is aimed at, and how much more is
// let pass. In larger pictures one sees where soft transitions become steps, and the more so when nothing moves.
struct Look {
    double tolerance, area;
};
constexpr Look still{5, 100 * 100}, moving{60, 140 * 140};
constexpr double stillGood = 1.5;
// A picture with colours of its own may lack more, because they are mixed then.
constexpr double mixable = 40;

double toleranceOf(const std::vector<const Image*>& pictures) {
    const Look& look = pictures.size() > 1 ? moving : still;
    double largest = look.area;
    for (const Image* picture : pictures) largest = std::max(largest, double(picture->width()) * picture->height());
    return look.tolerance * look.area / largest;
}

// How a pixel looks on black and, as far as that is another matter, on white: differences that alpha hides don't count.
using Color = std::array<float, 4>;

Color colorOf(uint32_t pixel) {
    float alpha = float(pixels::alphaOf(pixel)), part = alpha / 255;
    return {float(pixels::redOf(pixel)) * part, float(pixels::greenOf(pixel)) * part,
            float(pixels::blueOf(pixel)) * part, alpha};
}

uint32_t pixelOf(const Color& color) {
    const double alpha = std::lround(color[3]);
    if (alpha == 0) return 0;
    auto channel = [&](float value) { return pixels::toChannel(double(value) * 255 / alpha); };
    return pixels::pack(uint32_t(alpha), channel(color[0]), channel(color[1]), channel(color[2]));
}

// What is opaque stays so, and what is transparent, too: the client draws and touches such pixels in another way.
enum class Kind { transparent, between, opaque };

Kind kindOf(const Color& color) {
    return color[3] == 0 ? Kind::transparent : color[3] == 255 ? Kind::opaque : Kind::between;
}

float distance(const Color& a, const Color& b) {
    const float alpha = a[3] - b[3];
    float sum = kindOf(a) == kindOf(b) ? 0 : 1e6F;
    for (size_t i = 0; i < 3; ++i) {
        const float onBlack = a[i] - b[i], onWhite = onBlack - alpha;
        sum += onBlack * onBlack + onWhite * onWhite;
    }
    return sum / 2;
}

struct Shade {
    Color color;
    uint32_t pixel;
    float count;
};
using Shades = std::vector<Shade>;

// A group of shades that one colour stands for.
struct Group {
    Shades::iterator begin, end;
    Color mean{};
    double count = 0, error = 0;
    size_t widest = 0;

    Group(Shades::iterator from, Shades::iterator to) : begin(from), end(to) {
        std::array<double, 4> sum{}, squares{};
        for (auto shade = begin; shade != end; ++shade) {
            count += double(shade->count);
            for (size_t i = 0; i < 4; ++i) sum[i] += double(shade->count) * double(shade->color[i]);
        }
        for (size_t i = 0; i < 4; ++i) mean[i] = float(sum[i] / count);
        for (auto shade = begin; shade != end; ++shade) {
            error += double(shade->count) * double(distance(shade->color, mean));
            for (size_t i = 0; i < 4; ++i) {
                const double off = double(shade->color[i] - mean[i]);
                squares[i] += double(shade->count) * off * off;
            }
        }
        widest = size_t(std::max_element(squares.begin(), squares.end()) - squares.begin());
    }
};

Shades shadesOf(const std::vector<const Image*>& pictures) {
    std::unordered_map<uint32_t, float> counts;
    for (const Image* picture : pictures)
        for (int y = 0; y < picture->height(); ++y) {
            const uint32_t* row = picture->pixels() + ptrdiff_t(y) * picture->stride();
            for (int x = 0; x < picture->width(); ++x) ++counts[row[x]];
        }
    Shades shades;
    for (auto [pixel, count] : counts) shades.push_back({colorOf(pixel), pixel, count});
    std::ranges::sort(shades, {}, &Shade::pixel);  // the same picture makes the same file
    return shades;
}

// Halves the group that looks the worst, again and again.
std::vector<Color> split(Shades& shades, double tolerance) {
    std::vector<Group> groups;
    double visible = 0, error = 0;
    auto worse = [](const Group& a, const Group& b) { return a.error < b.error; };
    auto add = [&](Shades::iterator from, Shades::iterator to) {
        if (from == to) return;
        error += groups.emplace_back(from, to).error;
        std::ranges::push_heap(groups, worse);
    };
    auto from = shades.begin();
    for (Kind kind : {Kind::transparent, Kind::between, Kind::opaque}) {
        auto to = std::partition(from, shades.end(), [&](const Shade& shade) { return kindOf(shade.color) == kind; });
        add(from, to);
        if (kind != Kind::transparent)
            visible += std::accumulate(from, to, 0.0, [](double sum, const Shade& shade) { return sum + shade.count; });
        from = to;
    }
    while (groups.size() < mostColors && error > tolerance * visible) {
        std::ranges::pop_heap(groups, worse);
        const Group group = groups.back();
        groups.pop_back();
        auto middle = std::partition(group.begin, group.end, [&](const Shade& shade) {
            return shade.color[group.widest] < group.mean[group.widest];
        });
        error -= group.error;
        add(group.begin, middle);
        add(middle, group.end);
    }
    std::vector<Color> colors;
    for (const Group& group : groups) colors.push_back(group.mean);
    return colors;
}

size_t nearest(const std::vector<Color>& colors, const Color& color) {
    size_t best = 0;
    float least = std::numeric_limits<float>::max();
    for (size_t i = 0; i < colors.size(); ++i)
        if (float off = distance(colors[i], color); off < least) {
            least = off;
            best = i;
        }
    return best;
}

// Moves each colour to the middle of the shades that are nearest to it.
void settle(std::vector<Color>& colors, const Shades& shades) {
    std::vector<std::array<double, 5>> sums(colors.size());
    for (const Shade& shade : shades) {
        auto& sum = sums[nearest(colors, shade.color)];
        for (size_t i = 0; i < 4; ++i) sum[i] += double(shade.count * shade.color[i]);
        sum[4] += double(shade.count);
    }
    for (size_t i = 0; i < colors.size(); ++i)
        for (size_t j = 0; j < 4 && sums[i][4] > 0; ++j) colors[i][j] = float(sums[i][j] / sums[i][4]);
}

}  // namespace

Palette::Palette(const std::vector<const Image*>& pictures) {
    Shades shades = shadesOf(pictures);
    const double tolerance = toleranceOf(pictures);
    std::vector<Color> colors = split(shades, tolerance);
    for (int i = 0; i < 2 && colors.size() < shades.size(); ++i) settle(colors, shades);
    std::ranges::sort(colors, {}, [](const Color& color) { return std::pair(kindOf(color), color); });
    std::ranges::transform(colors, std::back_inserter(colors_), pixelOf);

    double error = 0, visible = 0;
    for (const Shade& shade : shades) {
        const size_t index = nearest(colors, shade.color);
        indexes_[shade.pixel] = uint8_t(index);
        if (kindOf(shade.color) == Kind::transparent) continue;
        error += double(shade.count) * double(distance(colors[index], shade.color));
        visible += double(shade.count);
    }
    good_ = error <= stillGood * tolerance * visible;
    mixes_ = !good_ && pictures.size() == 1 && error <= mixable * visible;
    good_ = good_ || mixes_;
}

Bytes Palette::indexesOf(const Image& picture) const {
    Bytes indexes;
    indexes.reserve(size_t(picture.width()) * size_t(picture.height()));
    if (mixes_) {
        mix(picture, indexes);
        return indexes;
    }
    for (int y = 0; y < picture.height(); ++y) {
        const uint32_t* row = picture.pixels() + ptrdiff_t(y) * picture.stride();
        std::transform(row, row + picture.width(), std::back_inserter(indexes),
                       [&](uint32_t pixel) { return indexes_.at(pixel); });
    }
    return indexes;
}

// Most of what a pixel lacks its neighbours to the right and below get; all of it would add up to specks in colours
// that are far off.
void Palette::mix(const Image& picture, Bytes& indexes) const {
    constexpr float kept = .9F;
    std::vector<Color> colors;
    std::ranges::transform(colors_, std::back_inserter(colors), colorOf);
    const auto width = size_t(picture.width());
    std::vector<Color> lacks(width + 2), below(width + 2);  // with a place beyond each end
    for (int y = 0; y < picture.height(); ++y) {
        std::swap(lacks, below);
        std::ranges::fill(below, Color{});
        const uint32_t* row = picture.pixels() + ptrdiff_t(y) * picture.stride();
        for (size_t x = 0; x < width; ++x) {
            Color color = colorOf(row[x]);
            const Kind kind = kindOf(color);
            if (kind == Kind::transparent) {
                indexes.push_back(indexes_.at(row[x]));
                continue;
            }
            for (size_t i = 0; i < 3; ++i) color[i] = std::clamp(color[i] + lacks[x + 1][i], 0.F, 255.F);
            if (kind == Kind::between) color[3] = std::clamp(color[3] + lacks[x + 1][3], 1.F, 254.F);
            const size_t index = nearest(colors, color);
            indexes.push_back(uint8_t(index));
            for (size_t i = 0; i < 4; ++i) {
                const float lack = (color[i] - colors[index][i]) / 16 * kept;
                lacks[x + 2][i] += lack * 7;
                below[x][i] += lack * 3;
                below[x + 1][i] += lack * 5;
                below[x + 2][i] += lack;
            }
        }
    }
}

}  // namespace content
