#pragma once
#include <string>
#include <vector>

#include "Figure.h"

namespace drawing {

// All that a figure does in one picture, to look at: a row for each action, its frames one direction after the other.
// None of `actions` means all of them.
void drawProof(const Figure& figure, const std::vector<int>& actions, const std::string& path);

}  // namespace drawing
