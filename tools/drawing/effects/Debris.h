#pragma once
#include "Glow.h"

namespace drawing {

// The instant of a blow, over in two frames: without it nothing feels hit.
void flash(Glow& sheet, float part, Vec at, float size, const Dye& dye);
// The ring that it sends over the ground.
void shock(Glow& sheet, float part, Vec at, float reach, const Dye& dye);

void bit(Glow& sheet, Bits kind, Vec at, float size, float angle, const Dye& dye, float alpha);

// A sword by the place of its tip, which points down; up with a negative size.
void sword(Glow& sheet, Vec tip, float size, const Dye& dye, float alpha);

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
