#pragma once
#include <string>
#include <vector>

#include "game/mappath/PathInfo.h"

namespace test {

// Path grids for tests, drawn as text, a character a cell: '.' free, '#' a wall, a digit for that value,
// 'p' a wall that the search may cross, 'b' free, but in another area.
using GridRows = std::vector<std::string>;

// The file of such a grid; its cells are 40 x 20 pixels.
stage::Bytes gridFile(const GridRows& rows, game::Cell basePoint = {});
stage::Ref<game::PathInfo> gridOf(const GridRows& rows, game::Cell basePoint = {});

// Packs the bytes of a grid file.
stage::Bytes packed(const stage::Bytes& bytes);

}  // namespace test
