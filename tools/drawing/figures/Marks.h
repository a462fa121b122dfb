#pragma once
#include <vector>

#include "Model.h"

namespace drawing {

// An ellipse painted on a face: from its middle to the (figure's) right and up, along the skin. All faces are 14 wide
// on either side. `bend` raises its ends, `slant` its right one.
struct Mark {
    float x, z, wide, high;
    Vec color;
    float bend = 0, slant = 0, strength = 1;
    bool soft = false;

    Vec over(const Vec& below, float px, float pz) const;
};

class Marks {
public:
    void put(const Mark& mark) { all_.push_back(mark); }
    // On both sides, given for the right one.
    void both(const Mark& mark) {
        for (float side : {-1.f, 1.f}) on(side, mark);
    }
    void on(float side, Mark mark) {
        mark.x *= side;
        mark.slant *= side;
        all_.push_back(mark);
    }
    // For a skull that is so wide from its middle.
    Model::Paint on(float wide) const;

private:
    std::vector<Mark> all_;
};

}  // namespace drawing
