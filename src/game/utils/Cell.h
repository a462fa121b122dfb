#pragma once
#include <cstdint>
#include <vector>

#include "stage/base/Value.h"

namespace game {

// A cell of a scene's path grid. In messages and the calls that they lead to it is a record with `x` and `y`.
struct Cell {
    int32_t x = 0, y = 0;
    friend bool operator==(const Cell&, const Cell&) = default;
};

inline Cell cellOf(const stage::Value& record) { return {record["x"].integer(), record["y"].integer()}; }
inline stage::Value valueOf(Cell cell) { return stage::makeRecord({{"x", cell.x}, {"y", cell.y}}); }

// A walk as a shared object, so that a Value can carry it.
class CellPath : public stage::Object {
public:
    CellPath() = default;
    explicit CellPath(std::vector<Cell> cells) : cells(std::move(cells)) {}
    std::vector<Cell> cells;
};

}  // namespace game
