#pragma once
#include "Figure.h"

namespace drawing {

// A crab as large as a hut; it walks sideways, so its front is one of its sides.
class Crab : public Figure {
public:
    Crab(float size, Vec shell) : size_(size), shell_(shell) {}

    std::vector<Motion> motions() const override {
        return {{action::stand, 4, 6},
                {action::walk, 6, 3},
                {action::attack, 6, 3, 4},
                {action::attacked, 2, 4},
                {action::die, 5, 4, 0, {0, 0, 0, 0, 100}}};
    }
    void pose(Model& model, int action, float part) const override;
    Vec firePoint() const override { return Vec{0, 40, 30} * size_; }

private:
    float size_;
    Vec shell_;
};

}  // namespace drawing
