/*
 * Converts between cells and pixels, measures distances and answers who may pass where. Questions
 * about a cell look it up first, with null beyond the grid, and then ask the exchangeable tests;
 * questions about a line put them to one cell after the other through everyCell(). findPath()
 * wraps the search of PathFinder with checks of start and area and with a substitute for a goal
 * that cannot be reached. Grids joined by createByRef() share their cells, so what is merged or
 * read into one shows in the other.
 */
#include "game/mappath/PathInfo.h"

#include <algorithm>
#include <cmath>

#include "game/mappath/UtilsDir.h"
#include "game/utils/LineGenerator.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

// Longer lines lead nowhere: they come from positions that no scene has.
constexpr int64_t longestLine = 4 * PathInfo::longestSide;

// Subtracts in 64 bits, so that extreme coordinates cannot overflow. The limit is 4 * 4096 = 16384
// cells along either axis.
bool tooFar(Cell a, Cell b) {
    return std::abs(int64_t{a.x} - b.x) > longestLine || std::abs(int64_t{a.y} - b.y) > longestLine;
}

// Whether the test holds for all cells of the straight line; it is not asked any more after it has failed.
template <class Test>
bool everyCell(Cell from, Cell to, Test&& test) {
    if (tooFar(from, to)) return false;
    LineGenerator line;
    line.start({double(from.x), double(from.y)}, {double(to.x), double(to.y)});
    for (Point cell; line.hasNext();) {
        line.next(cell);
        if (!test(Cell{whole(cell.x), whole(cell.y)})) return false;
    }
    return true;
}

}  // namespace

// Direction 0 stands still and 1 to 8 run clockwise from straight up. For cells of 40 by 20 the
// diagonal is about 44.7, so direction 2 gets about (0.89, -0.45).
void PathInfo::configCell(int width, int height) {
    cellWidth_ = width;
    cellHeight_ = height;
    double diagonal = std::hypot(width, height), across = width / diagonal, down = height / diagonal;
    weights_ = {
        {{0, 0}, {0, -1}, {across, -down}, {1, 0}, {across, down}, {0, 1}, {-across, down}, {-1, 0}, {-across, -down}}};
}

// Rows stay allocated for the next grid; with sizes of 0 each lookup gives null.
void PathInfo::clear() { pathWidth_ = pathHeight_ = mapWidth_ = mapHeight_ = 0; }

// Growing may move cells, so pointers from getPathValue() must not be kept across this call.
void PathInfo::allocMemory(int columns, int rows) {
    if (rows > static_cast<int>(rows_->size())) rows_->resize(rows);
    for (int y = 0; y < rows; ++y) {
        Row& row = (*rows_)[y];
        if (columns > static_cast<int>(row.size())) row.resize(columns);
    }
}

void PathInfo::createByRef(const PathInfo& other) {
    // The cells are shared but the sizes are copied as they are now, so this must be called again
    // after the other grid has read a new file. Scale and tests are not taken over.
    rows_ = other.rows_;
    configCell(other.cellWidth_, other.cellHeight_);
    pathWidth_ = other.pathWidth_;
    pathHeight_ = other.pathHeight_;
    mapWidth_ = other.mapWidth_;
    mapHeight_ = other.mapHeight_;
    connectedY_ = other.connectedY_;
    basePoint_ = other.basePoint_;
}

// With connectedY_ 10, cells of 40 by 20 and scale 1, cell (3, 8) gives across 5 and down 1, which
// is pixel (100, 10).
Point PathInfo::getRealPosition(Cell cell) const {
    double across = double(cell.x) - cell.y + connectedY_, down = double(cell.x) + cell.y - connectedY_;
    return {double(whole(across * cellWidth_ / 2 * scale_)), double(whole(down * cellHeight_ / 2 * scale_))};
}

// The way back for the same numbers: pixel (100, 10) gives across 2 and down 0.5, so the column is
// ceil(2.5) = 3 and the row 10 - ceil(1.5) = 8.
Cell PathInfo::getPathPosition(Point pixel) const {
    double across = double(whole(pixel.x)) / cellWidth_ - 0.5, down = double(whole(pixel.y)) / cellHeight_;
    return {whole(std::ceil(across + down)), whole(connectedY_ - std::ceil(across - down))};
}

// The weights 0.8 and 0.2 match cells twice as wide as high. Three columns apart is 3, while three
// columns and three rows is the root of 7.2, cut to 2. The cut comes before the height is added:
// distance 3 and height 4 give 5.
int PathInfo::getPathDistance(Cell a, Cell b, int height) {
    double x = double(a.x) - b.x, y = double(a.y) - b.y;
    double distance = std::trunc(std::sqrt(0.8 * (x - y) * (x - y) + 0.2 * (x + y) * (x + y)));
    return whole(height == 0 ? distance : std::sqrt(distance * distance + double(height) * height));
}

const PathValue* PathInfo::at(int64_t x, int64_t y) const {
    return x >= 0 && x < pathWidth_ && y >= 0 && y < pathHeight_ ? &(*rows_)[y][x] : nullptr;
}

const PathValue* PathInfo::getPathValue(Cell cell) const { return at(cell.x, cell.y); }

bool PathInfo::isBlock(Cell cell) const {
    const PathValue* value = getPathValue(cell);
    return !value || tests_->isBlock(*value);
}

bool PathInfo::isSkillThrough(Cell cell) const {
    const PathValue* value = getPathValue(cell);
    return !value || tests_->isSkillThrough(*value);
}

bool PathInfo::isAlpha(Cell cell) const {
    const PathValue* value = getPathValue(cell);
    return value && tests_->isAlpha(*value);
}

bool PathInfo::isSameArea(Cell a, Cell b) const {
    const PathValue *first = getPathValue(a), *second = getPathValue(b);
    return first && second && tests_->isSameArea(*first, *second);
}

bool PathInfo::isSkillThroughLine(Cell from, Cell to) const {
    return everyCell(from, to, [this](Cell cell) { return isSkillThrough(cell); });
}

bool PathInfo::isReachable(Cell from, Cell to) const {
    return everyCell(from, to, [this](Cell cell) { return !isBlock(cell); });
}

bool PathInfo::isSkillReachable(Cell from, Cell to, int range, int height) const {
    return getPathDistance(from, to, height) <= range && (height != 0 || isSkillThroughLine(from, to));
}

std::optional<Cell> PathInfo::getForwardPoint(Cell cell, int direction) {
    Cell ahead = UtilsDir::getNearbyCell(cell, direction);
    if (!isBlock(ahead)) return ahead;
    // Tries one and then two turns to the remembered side, then the same to the other. Remembering
    // the side that worked keeps a walker from swinging to and fro along an obstacle.
    for (bool clockwise : {clockwise_, !clockwise_}) {
        int turned = direction;
        for (int turns = 0; turns < 2; ++turns) {
            turned = clockwise ? UtilsDir::getNextDirection(turned) : UtilsDir::getPrevDirection(turned);
            Cell aside = UtilsDir::getNearbyCell(cell, turned);
            if (isBlock(aside)) continue;
            clockwise_ = clockwise;
            return aside;
        }
    }
    return {};
}

bool PathInfo::findPath(Cell start, Cell goal, std::vector<Cell>& path) {
    const PathValue* first = getPathValue(start);
    if (!first || tests_->isBlock(*first)) return false;

    auto inArea = [&](const PathValue* value) { return value && tests_->isSameAreaForPathFinder(*first, *value); };
    const PathValue* last = getPathValue(goal);
    std::vector<Cell> skipped;
    if (!inArea(last) || tests_->isBlockForPathFinder(*last)) {
        // The search goes to the first free cell on the line back to the start.
        if (tooFar(goal, start)) return false;
        // Called for what the lambda does, not for its answer: it moves the goal along the line
        // and collects the cells passed over. The start is free and in its own area, so the line
        // ends there at the latest.
        everyCell(goal, start, [&](Cell cell) {
            goal = cell;
            if (inArea(getPathValue(cell)) && !isBlock(cell)) return false;
            skipped.push_back(cell);
            return true;
        });
    }
    // The walker already stands on the nearest free cell; only the blocked cells in front of him,
    // if there are some, make a path.
    if (goal == start) {
        if (skipped.empty()) return false;
    } else {
        // The finder clears the vector it fills, whereas this method adds to what the caller's
        // path already holds.
        std::vector<Cell> way;
        if (!finder_.findPath(start, goal, way, *tests_)) return false;
        path.insert(path.end(), way.begin(), way.end());
    }
    // They were collected from the goal backwards. If goal G and then B were skipped before free
    // cell F, the path runs to F and on over B to G.
    path.insert(path.end(), skipped.rbegin(), skipped.rend());
    return true;
}

}  // namespace game
