#pragma once
#include <string>

#include "Figure.h"

namespace drawing {

// The head and shoulders of a figure as icons: small, and large for windows in which it speaks ("r1", "r1_b").
void drawPortraits(const Figure& figure, const std::string& path);

// The same figure for layouts of art: NAME.svg is all of it, NAME_head.svg its face. In the best of its clothes.
void drawSkins(const stage::Record& person, const std::string& path);

}  // namespace drawing
