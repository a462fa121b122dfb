#pragma once
#include <string>
#include <vector>

#include "Vec.h"
#include "stage/draw/Image.h"

namespace drawing {

// How far a point is from a line. On the ground, which is seen at a slant, ways up and down the picture are
// twice as long.
float toLine(const Vec& point, const Vec& from, const Vec& to);

// The bare ground of a scene: meadow, paths and water. Places are pixels of the picture.
struct Ground {
    struct Path {
        float width = 60;
        bool paved = false;
        std::vector<Vec> way;
    };
    int width = 0, height = 0;
    uint32_t seed = 1;
    Vec meadow = rgb(0x9dbd74), shade = rgb(0x6f9d68), bloom = rgb(0xc9d48a);
    std::vector<std::vector<Vec>> waters;  // their shores
    std::vector<Path> paths;

    // Rounds the corners and prepares for the questions below; call it when all is filled in.
    void settle();

    // Distances to the shore and to the edge of the nearest path, below 0 inside.
    float fromWater(float x, float y) const { return look(water_, x, y); }
    float fromPath(float x, float y) const { return std::min(look(earth_, x, y), look(paved_, x, y)); }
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
    Vec waterColor(float x, float y, float shore) const;

    Field water_, earth_, paved_;
    int columns_ = 0;
};

}  // namespace drawing
