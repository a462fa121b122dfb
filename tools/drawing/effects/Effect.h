#pragma once
#include <string>

#include "stage/base/Value.h"

namespace drawing {

// Skill and scene effects. Written in practice/content/figures/effect: `kind` names the painter, `color` and `glow` dye
// it, and `bits` are what flies about.
void drawEffect(const stage::Record& source, const std::string& path);

}  // namespace drawing
