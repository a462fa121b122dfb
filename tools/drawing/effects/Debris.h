#pragma once
#include "Glow.h"

namespace drawing {

void bit(Glow& sheet, Bits kind, Vec at, float size, float angle, const Dye& dye, float alpha);

// Bits that fly apart: `reach` to the sides, `rise` upward before they fall.
struct Flight {
    int count = 12;
    float reach = 50, rise = 40, size = 4;
    Vec from = {};
    uint32_t seed = 3;
};
void scatter(Glow& sheet, float part, const Dye& dye, const Flight& flight);

// Dust that rolls outward over the ground.
void dust(Glow& sheet, float part, Vec at, float reach, Vec color);

}  // namespace drawing
