#pragma once
#include "Figure.h"

namespace drawing {

// A crane large enough to ride: it hovers, its legs trailing.
class Crane : public Figure {
public:
    explicit Crane(float size) : size_(size) {}

    // It strikes with its beak, and sinks down.
    std::vector<Motion> motions() const override {
        return {{action::stand, 6, 4},
                {action::walk, 6, 4, 0, {}, 2, 2},
                {action::attack, 4, 4, 2},
                {action::attacked, 2, 4},
                {action::die, 3, 5, 0, {0, 0, 100}}};
    }
    // With both wings.
    Frame face() const override { return {Vec{0, 14, 60} * size_, 64 * size_}; }
    void pose(Model& model, int action, float part) const override;
    Vec seat() const override { return Vec{0, -4, 62} * size_; }

private:
    float size_;
};

}  // namespace drawing
