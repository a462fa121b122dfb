/*
 * Turns angles, points and cells into the eight directions and back. Points go through getAngle()
 * and then getDirOfDeg(); cells take the same way and are then turned by one direction, because
 * the grid lies diagonally on the screen. Nothing here keeps state.
 */
#include "game/mappath/UtilsDir.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "stage/base/Numbers.h"

namespace game {

using stage::Point;
using stage::whole;

namespace {

// Indexed by direction; entry 0 only fills the place of "none".
constexpr std::array<Cell, 9> steps{{{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};
constexpr std::array<int, 9> artAngles{0, 0, 63, 80, 107, 180, 243, 270, 297};
// Up to these angles to the right directions 1 to 5 reach; to the left it is the same, mirrored.
constexpr std::array<int, 5> limits{20, 69, 110, 159, 180};

bool isDirection(int direction) { return direction >= 1 && direction <= 8; }
int sign(int64_t value) { return (value > 0) - (value < 0); }
Point pointOf(Cell cell) { return {static_cast<double>(cell.x), static_cast<double>(cell.y)}; }

}  // namespace

int UtilsDir::getDirOfDeg(int angle) {
    if (angle < -180 || angle > 180) return 0;
    // 45 lies above 20 and not above 69, which gives 2; -45 is mirrored to 10 - 2 = 8. A limit
    // itself still belongs to the lower direction.
    int toTheRight =
        1 + static_cast<int>(std::lower_bound(limits.begin(), limits.end(), std::abs(angle)) - limits.begin());
    return angle >= 0 || toTheRight == 1 ? toTheRight : 10 - toTheRight;
}

int UtilsDir::getDegOfDir(int direction) { return isDirection(direction) ? artAngles[direction] : 0; }

int UtilsDir::getAngle(Point from, Point to) {
    int right = whole(to.x - from.x), up = whole(from.y - to.y);
    // atan2 counts from the right and against the clock, hence the 90 minus it. Down to the left
    // gives 225, which becomes -135.
    int angle = whole(90 - std::atan2(up, right) * 180 / std::numbers::pi);
    return angle > 180 ? angle - 360 : angle;
}

int UtilsDir::getDirectionOfTwoPoints(Point from, Point to) { return getDirOfDeg(getAngle(from, to)); }

int UtilsDir::getDirectionOfTwoCells(Cell from, Cell to) {
    return getNextDirection(getDirectionOfTwoPoints(pointOf(from), pointOf(to)));
}

int UtilsDir::getDirectionOfNearbyCells(Cell from, Cell to) {
    // In 64 bits, since the difference of two far coordinates may not fit an int.
    Cell step{sign(int64_t{to.x} - from.x), sign(int64_t{to.y} - from.y)};
    auto found = std::find(steps.begin() + 1, steps.end(), step);
    return found == steps.end() ? 2 : static_cast<int>(found - steps.begin());
}

Cell UtilsDir::getNearbyCell(Cell cell, int direction, int count) {
    if (!isDirection(direction)) return {};
    // Computed as double so that a huge count can't overflow; each coordinate stops at 0 by
    // itself.
    auto along = [&](double from, int step) { return std::max(0, whole(from + double(count) * step)); };
    return {along(cell.x, steps[direction].x), along(cell.y, steps[direction].y)};
}

}  // namespace game
