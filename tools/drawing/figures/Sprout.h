/*
 * Describes a hopping mushroom by its size and the colour of its cap: motions() tells which
 * actions it has, and pose() builds the body for a moment of one.
 */
#pragma once
#include "Figure.h"

namespace drawing {

// A mushroom that has learnt to hop.
class Sprout : public Figure {
public:
    Sprout(float size, Vec cap) : size_(size), cap_(cap) {}

    std::vector<Motion> motions() const override {
        return {{action::stand, 4, 7},
                {action::walk, 6, 3},
                {action::attack, 5, 3, 3},
                {action::attacked, 2, 4},
                {action::die, 4, 4, 0, {0, 0, 0, 100}}};
    }
    void pose(Model& model, int action, float part) const override;

private:
    float size_;
    Vec cap_;
};

}  // namespace drawing
