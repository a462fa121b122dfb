/*
 * Lays a square grid of diamond cells over a map and packs it for a file. The constructor marks
 * the cells that the map does not hold whole, draw() sets the others from a plan, numberAreas()
 * gives connected walkable cells one number, and write() stores it all. Areas follow from values
 * and tags, so a later change leaves them stale until they are numbered again.
 */
#include "content/PathGrid.h"

#include <algorithm>

#include "content/Output.h"
#include "stage/base/Error.h"
#include "stage/draw/Pixels.h"

namespace content {

using namespace stage;

namespace {
constexpr int version = 3, lastArea = 255;

// A leapable cell counts although paint() also gives it BLOCKS_ALL, so the ground on both sides of
// it becomes one area.
bool walkable(const GridCell& cell) { return cell.tag == GridCell::LEAPABLE || cell.value < GridCell::BLOCKS_WALKING; }

// Colours that match no case, such as white or black, leave the cell as it was, so a second plan
// adds to the first.
void paint(GridCell& cell, uint32_t color) {
    if (pixels::alphaOf(color) < 128) return;
    bool red = pixels::redOf(color) > 127, green = pixels::greenOf(color) > 127, blue = pixels::blueOf(color) > 127;
    if (red && !green) {
        cell.value = GridCell::BLOCKS_ALL;
        if (blue) cell.tag = GridCell::LEAPABLE;
    } else if (blue && !red && !green) {
        cell.value = GridCell::BLOCKS_WALKING;
    } else if (green && !red && !blue) {
        cell.value = GridCell::HIDES;
    }
}
}  // namespace

PathGrid::PathGrid(int mapWidth, int mapHeight, int cellWidth, int cellHeight)
    : mapWidth_(mapWidth), mapHeight_(mapHeight), cellWidth_(cellWidth), cellHeight_(cellHeight) {
    if (cellWidth < 2 || cellHeight < 2 || cellWidth > 127 || cellHeight > 127)
        throw Error("the cells of a path grid are 2 to 127 pixels wide and high");
    Image::checkSize(mapWidth, mapHeight);
    connectedY_ = (mapWidth + cellWidth - 1) / cellWidth;
    size_ = connectedY_ + (mapHeight + cellHeight - 1) / cellHeight + 1;
    cells_.resize(static_cast<size_t>(size_) * static_cast<size_t>(size_));
    for (int row = 0; row < size_; ++row)
        for (int column = 0; column < size_; ++column) {
            Point middle = centre(column, row);
            double aside = cellWidth / 2.0, above = cellHeight / 2.0;
            if (middle.x >= aside && middle.x + aside <= mapWidth && middle.y >= above && middle.y + above <= mapHeight)
                continue;
            at(column, row) = {.tag = GridCell::OUTSIDE_TAG,
                               .value = GridCell::OUTSIDE,
                               .projectionTag = GridCell::OUTSIDE_TAG,
                               .projectionValue = GridCell::OUTSIDE};
        }
}

// A step in columns goes half a cell right and down, a step in rows half a cell left and down.
// With the default cells on a map of 400 by 300, column 5, row 6 lies at (5 - 6 + 10) * 20 = 180
// and (5 + 6 - 10) * 10 = 10.
Point PathGrid::centre(int column, int row) const {
    return {(column - row + connectedY_) * cellWidth_ / 2.0, (column + row - connectedY_) * cellHeight_ / 2.0};
}

void PathGrid::draw(const Image& plan) {
    for (int row = 0; row < size_; ++row)
        for (int column = 0; column < size_; ++column) {
            GridCell& cell = at(column, row);
            // Outside cells keep their mark. The centres of the others lie within the map, so the
            // pixel read below lies within the plan.
            if (cell.value == GridCell::OUTSIDE) continue;
            Point middle = centre(column, row);
            paint(cell, plan.pixel(static_cast<int>(middle.x * plan.width() / mapWidth_),
                                   static_cast<int>(middle.y * plan.height() / mapHeight_)));
        }
}

void PathGrid::numberAreas() {
    for (GridCell& cell : cells_) cell.area = 0;
    int area = 0;
    for (int row = 0; row < size_; ++row)
        for (int column = 0; column < size_; ++column)
            if (at(column, row).area == 0 && walkable(at(column, row)))
                // The last number stands for all further areas: a search there only takes longer.
                fillArea(column, row, area = std::min(area + 1, lastArea));
}

// One walks from corner to corner only where both cells beside are free, so sides alone connect.
void PathGrid::fillArea(int column, int row, int area) {
    std::vector<std::pair<int, int>> open{{column, row}};
    while (!open.empty()) {
        auto [x, y] = open.back();
        open.pop_back();
        // A cell can be in the list several times: the first visit numbers it, later ones stop
        // here. The bounds come first because at() does not check them.
        if (x < 0 || y < 0 || x >= size_ || y >= size_ || at(x, y).area != 0 || !walkable(at(x, y))) continue;
        at(x, y).area = area;
        open.insert(open.end(), {{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}});
    }
}

Bytes PathGrid::write() const {
    Output out;
    for (int number : {size_, size_, mapWidth_, mapHeight_, connectedY_, version})
        out.number(static_cast<uint32_t>(number), 4);
    out.number(static_cast<uint16_t>(baseColumn), 2);
    out.number(static_cast<uint16_t>(baseRow), 2);
    out.number(static_cast<uint8_t>(cellWidth_), 1);
    out.number(static_cast<uint8_t>(cellHeight_), 1);
    out.bytes.resize(60);  // the rest is reserved
    for (const GridCell& cell : cells_) {
        out.number(static_cast<uint8_t>(cell.area), 1);
        // The tag takes the upper five bits, the value the lower three: a leapable cell gives 20
        // << 3 | 3 = 163, an outside one 255.
        out.number(static_cast<uint8_t>(cell.tag << 3 | cell.value), 1);
    }
    for (const GridCell& cell : cells_) {
        out.number(static_cast<uint8_t>(cell.area), 1);
        out.number(static_cast<uint8_t>(cell.projectionTag << 3 | cell.projectionValue), 1);
    }
    return deflated(out.bytes);
}

}  // namespace content
