#pragma once
#include "Relief.h"
#include "stage/base/Value.h"

namespace drawing {

// A skill's icon: its motif on the ground of the sect that teaches it. `sect` names the ground; `motif` is one of the
// drawings in Motifs.cpp, and `as` repeats it in a figure; `behind` is another one, larger and dim; `round` makes a
// medal of it, for what one keeps up rather than strikes with.
void drawSkill(Relief& icon, const stage::Record& source);

}  // namespace drawing
