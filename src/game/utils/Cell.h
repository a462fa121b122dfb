#pragma once
#include <cstdint>
#include <vector>

#include "stage/base/Object.h"

namespace game {

// A cell of a scene's path grid, as positions travel in messages.
struct Cell {
    int32_t x = 0, y = 0;
    friend bool operator==(const Cell&, const Cell&) = default;
};

// A walk as a shared object, so that a Value can carry it.
class CellPath : public stage::Object {
public:
    CellPath() = default;
    explicit CellPath(std::vector<Cell> cells) : cells(std::move(cells)) {}
    std::vector<Cell> cells;
};

}  // namespace game
