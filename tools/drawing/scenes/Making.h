#pragma once
#include <map>
#include <string>
#include <vector>

#include "Chance.h"
#include "Model.h"
#include "Scenery.h"

// What the files that make scenery have in common.
namespace drawing {

using Knot = Model::Knot;

struct Making {
    Model& model;
    Chance chance;

    Vec shade(Vec dark, Vec bright) { return mix(dark, bright, chance.upTo(1)); }
};

struct Kind {
    Footprint (*make)(Making&);
    bool built = false;  // stands along the axes of the grid; its front is y < 0 before it is turned
};
using Kinds = std::map<std::string, Kind>;

const Kinds& trees();
const Kinds& plants();
const Kinds& stones();
const Kinds& houses();
const Kinds& walls();
const Kinds& street();
const Kinds& waterside();
const Kinds& belongings();

const Vec wood = rgb(0x8a4a38), darkWood = rgb(0x5c3830), paleWood = rgb(0xb98a58), plaster = rgb(0xf3e8d2),
          gold = rgb(0xe0ac48), red = rgb(0xc23a34), granite = rgb(0xb4b2a6);

// A crown of leaves: lumps in one soft shape, each covered with lighter and darker leaves.
void crown(Making& make, Vec center, Vec radii, Vec color, Vec bright, int lumps, float leaf);
void stone(Making& make, Vec at, Vec radii, Vec color);
void lantern(Making& make, Vec at, float size = 1);
// A tiled roof over a ground of this half size, its eaves turned up at the corners.
void roof(Making& make, float wide, float deep, float low, float rise, float ridge, Vec tile);
void window(Making& make, Vec at, float wide, float high, bool side);
// What also moves in scenes, at one moment of its round.
struct Wind {
    float turn = 0, strength = 0;
};
void willowTwigs(Making& make, int count, Wind wind = {});
void bambooStem(Making& make, Vec root, float high, float lean, Wind wind = {});
void millWheel(Model& model, float turn = 0);
// A wheel or a link of a chain: a ring through the ends of `a` and `b`.
void ring(Model& model, Vec center, Vec a, Vec b, float thick, Vec color);

}  // namespace drawing
