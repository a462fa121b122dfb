#pragma once
#include <string>
#include <vector>

#include "Cliffs.h"
#include "Vec.h"
#include "stage/draw/Image.h"

namespace drawing {

// How far a point is from a line. On the ground, which is seen at a slant, ways up and down the picture are
// twice as long.
float toLine(const Vec& point, const Vec& from, const Vec& to);
// The same from a closed line, below 0 inside.
float toShore(const Vec& point, const std::vector<Vec>& shore);
// A soft curve through all points.
std::vector<Vec> rounded(const std::vector<Vec>& points, bool closed);

// The bare ground of a scene: meadow, paths, water and cliffs. Places are pixels of the picture.
struct Ground {
    struct Path {
        float width = 60;
        bool paved = false;
        std::vector<Vec> way;
    };
    // A part of the scene with colours of its own.
    struct Mood {
        Vec at, reach, color;
        float strength = .5f;
    };
    int width = 0, height = 0;
    uint32_t seed = 1;
    Vec meadow = rgb(0x9dbd74), shade = rgb(0x6f9d68), bloom = rgb(0xc9d48a);
    std::vector<std::vector<Vec>> waters;  // their shores
    std::vector<Path> paths;
    std::vector<Mood> moods;
    Cliffs cliffs;

    // Rounds the corners and prepares for the questions below; call it when all is filled in.
    void settle();

    // Distances to the shore and to the edge of the nearest path, below 0 inside.
    float fromWater(float x, float y) const { return look(water_, x, y); }
    float fromPath(float x, float y) const { return std::min(look(earth_, x, y), look(paved_, x, y)); }
    // Whether there is rock or air where one would walk. Paths go up by steps.
    bool steep(float x, float y) const;
    // 0 in the open, 1 where the scene ends in mist.
    float mist(float x, float y) const;

    stage::Ref<stage::Image> paint() const;

private:
    // Distances change slowly, so they are measured at every eighth pixel.
    static constexpr int step = 8;
    using Field = std::vector<float>;
    template <typename Measure>
    Field measure(Measure distance) const;
    float look(const Field& field, float x, float y) const;
    Vec color(int x, int y) const;
    Vec meadowColor(float x, float y, float fine) const;
    Vec waterColor(float x, float y, float shore) const;
    Vec rockColor(int x, int y, const Cliffs::Face& face) const;
    void drawGrass(stage::Image& image) const;

    Field water_, earth_, paved_, rim_;
    int columns_ = 0;
};

}  // namespace drawing
