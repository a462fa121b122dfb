#pragma once
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/display/Geometry.h"
#include "stage/draw/Image.h"

namespace content {

struct GridCell {
    enum Value { FREE, HIDES, BLOCKS_WALKING, BLOCKS_ALL, OUTSIDE = 7 };
    // Tags with a meaning; a bridge that is not there yet is planned across, but not entered.
    static constexpr int BRIDGE_TAG = 2, LEAPABLE = 20, OUTSIDE_TAG = 31;

    int area = 0;  // cells of different areas cannot be reached from each other
    int tag = 0, value = FREE;
    // What the grid of a floating scene makes of the ground beneath it.
    int projectionTag = 0, projectionValue = 0;
};

// Writes the grids on which people walk ("maps/NAME.dat"): diamond cells over a picture.
class PathGrid {
public:
    // All cells are free but those that the picture does not hold whole.
    PathGrid(int mapWidth, int mapHeight, int cellWidth = 40, int cellHeight = 20);

    int columns() const { return size_; }
    int rows() const { return size_; }
    GridCell& at(int column, int row) { return cells_[static_cast<size_t>(row * size_ + column)]; }
    stage::Point centre(int column, int row) const;

    // Takes the cells from a plan in the colours of the table in README.md. It covers the whole map in
    // any scale; the colour under the centre of a cell counts.
    void draw(const stage::Image& plan);
    // Numbers the areas; to be called after the last change.
    void numberAreas();

    // The cell of a floating scene's grid that lies on the scene's own cell of the ground.
    int baseColumn = 0, baseRow = 0;

    stage::Bytes write() const;

private:
    void fillArea(int column, int row, int area);

    int mapWidth_, mapHeight_, cellWidth_, cellHeight_;
    int connectedY_, size_;
    std::vector<GridCell> cells_;
};

}  // namespace content
