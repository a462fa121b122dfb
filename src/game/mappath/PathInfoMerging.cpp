// How floating scenes change the ground beneath them.
#include "game/mappath/PathInfo.h"

namespace game {

namespace {

// Needs a cell that has been merged into: value2 is set there and holds the ground's own value. An
// env of 0 marks the cell as covered by nobody.
void recover(PathValue& cell) {
    cell.value = cell.value2;
    cell.env = 0;
}

// Ground that is harder to pass wins over the projection. Ground 2 stays 2 under projection 1 but
// becomes 3 under 3; ground 0 takes whatever the projection has.
uint8_t covered(uint8_t ground, uint8_t projection) {
    switch (ground) {
        case 1:
            return projection == 0 ? ground : projection;
        case 2:
            return projection == 3 ? projection : ground;
        case 3:
            return ground;
        default:
            return projection;
    }
}

void merge(const PathValue& source, int owner, PathValue& ground) {
    if (source.value == PathValue::OUTSIDE || ground.value == PathValue::OUTSIDE) return;
    if (ground.env != 0) {
        // Another scene keeps the cell, unless it leaves it free.
        bool yields = ground.value == 0 || (ground.value == 1 && source.value > 1);
        if (ground.env != owner && !yields) return;
        // Brings back the bare ground first. Otherwise value2 would save a merged value, and the
        // real one would be lost.
        recover(ground);
    }
    ground.value2 = ground.value;
    ground.env = owner;
    ground.value = covered(ground.value, source.projectionValue);
}

}  // namespace

// Parts that hang over the edge of either grid are left out, since at() gives null there. The
// 64-bit counters keep the sums from overflowing.
void PathInfo::mergePath(const PathInfo& source, int owner, const CellRect& part, Cell to) {
    for (int64_t y = 0; y < part.height; ++y) {
        for (int64_t x = 0; x < part.width; ++x) {
            const PathValue* above = source.at(part.x + x, part.y + y);
            PathValue* ground = at(to.x + x, to.y + y);
            if (above && ground) merge(*above, owner, *ground);
        }
    }
}

void PathInfo::recoverPath(int owner, const CellRect& area) {
    for (int64_t y = 0; y < area.height; ++y) {
        for (int64_t x = 0; x < area.width; ++x) {
            PathValue* cell = at(area.x + x, area.y + y);
            // A cell that another scene has taken over since then stays with its new owner.
            if (cell && cell->env == owner) recover(*cell);
        }
    }
}

void PathInfo::recoverAll() {
    for (int y = 0; y < pathHeight_; ++y)
        for (int x = 0; x < pathWidth_; ++x)
            if (PathValue& cell = (*rows_)[y][x]; cell.env != 0) recover(cell);
}

}  // namespace game
