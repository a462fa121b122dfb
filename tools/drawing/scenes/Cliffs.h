#pragma once
#include <functional>
#include <vector>

#include "Vec.h"

namespace drawing {

// High ground that breaks off toward the viewer. Places are pixels of the picture.
class Cliffs {
public:
    struct Cliff {
        float height = 100;
        std::vector<Vec> rim;  // around the high ground
    };
    // Where on a cliff a point is.
    struct Face {
        float down = 0;    // from the rim above it, in pixels; 0 is not on a cliff
        float height = 0;  // of the cliff there; `down` goes on a little below its foot
        float slope = 0;   // how the rim falls to the right: its rocks face the left
        bool wall() const { return down > 0 && down <= height; }
    };
    static constexpr int below = 46;

    // Rims are smooth where streams and paths cross them: it must be known how far the next one is.
    void settle(int width, int height, uint32_t seed, const std::function<float(float, float)>& fromWay);
    Face face(int x, int y) const;
    // Below 0 on the high ground.
    float fromRim(float x, float y) const;
    bool none() const { return cliffs.empty(); }

    std::vector<Cliff> cliffs;

private:
    int width_ = 0, height_ = 0;
    std::vector<uint16_t> down_;    // at each pixel
    std::vector<uint8_t> heights_;  // of the cliff above it
};

}  // namespace drawing
