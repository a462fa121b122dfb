#pragma once
#include <cstdint>

#include "stage/display/Geometry.h"

namespace game {

// Walks the cells of a straight line on a grid, one at a time. One object serves many lines.
class LineGenerator {
public:
    // Fractions of cells are dropped.
    void start(stage::Point from, stage::Point to);
    int64_t count() const { return length_ + 1; }
    bool hasNext() const { return taken_ <= length_; }
    void next(stage::Point& cell);
    // Leaves out so many cells, but never the last one.
    void skip(int64_t cells);
    // Ends the line at once.
    void reset() { length_ = -1; }

private:
    void step();

    // Along the longer axis of the line, and across it.
    int64_t along_ = 0, across_ = 0, stepAlong_ = 1, stepAcross_ = 1;
    int64_t length_ = -1, width_ = 0, error_ = 0, taken_ = 0;
    bool alongX_ = true;
};

}  // namespace game
