#pragma once
#include <string>

#include "Chance.h"
#include "Model.h"

namespace drawing {

// What stands on the ground of a scene. In these models x is to the right of the screen and y away.
struct Footprint {
    // Half sides of the blocked ground along the two axes of the grid, in pixels of the ground.
    float alongX = 0, alongY = 0;
    bool stopsSkills = false;
    bool carries = false;  // a bridge: its ground can be walked on, whatever lies below
    float shines = 0;      // how far it lights the ground in the evening
};

// Adds a thing of this kind; an Error names kinds that do not exist. `turned` things face the lower
// left in place of the lower right.
Footprint addScenery(Model& model, const std::string& kind, uint32_t seed, bool turned, float size);

}  // namespace drawing
