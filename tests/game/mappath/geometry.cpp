/*
 * Tests the geometry of the slanted grid: cells to pixels and back, distances, and the eight
 * directions. Directions count clockwise from 1, which is up on the screen, to 8, and a step in
 * direction 3 goes one cell along x and one back along y, which is straight to the right. Angles
 * are degrees clockwise from up.
 */
#include <gtest/gtest.h>

#include "game/mappath/UtilsDir.h"
#include "tests/support/PathGrids.h"

using namespace game;
using namespace test;

TEST(CellGeometry, TurnsCellsIntoPixelsAndBack) {
    auto grid = gridOf(GridRows(11, std::string(11, '.')));  // cell (0, 5) lies at pixel (0, 0)
    // With the base row 5, x is 20 * (cx - (cy - 5)) and y is 10 * (cx + (cy - 5)). Cell (7, 3)
    // gives 20 * 9 = 180 and 10 * 5 = 50.
    const std::pair<Cell, Point> centres[] = {
        {{0, 5}, {0, 0}}, {{1, 5}, {20, 10}}, {{0, 4}, {20, -10}}, {{7, 3}, {180, 50}}};
    for (auto [cell, centre] : centres) {
        EXPECT_EQ(grid->getRealPosition(cell), centre);
        EXPECT_EQ(grid->getPathPosition(centre), cell);
    }
    // Both pixels are corners where four cells meet. (20, 0) works out as cell (0.5, 4.5) and (0,
    // 10) as (0.5, 5.5): a half goes down in x and up in y.
    EXPECT_EQ(grid->getPathPosition({20, 0}), (Cell{0, 5}));
    EXPECT_EQ(grid->getPathPosition({0, 10}), (Cell{0, 6}));
    // The scale changes the pixels given out, but getPathPosition still expects unscaled ones.
    grid->setScale(0.5);
    EXPECT_EQ(grid->getRealPosition({7, 3}), (Point{90, 25}));
    EXPECT_EQ(grid->getPathPosition({180, 50}), (Cell{7, 3}));
}

TEST(CellGeometry, MeasuresDistances) {
    // The results fit the distance on the screen, measured in cell edges of about 22.36 pixels and
    // cut to a whole number. (10, -10) is 400 pixels, so 17.9 becomes 17; with height 10, the root
    // of 17² + 10² is 19.7 and becomes 19.
    for (auto [x, y, height, distance] : {std::array{1, 0, 0, 1},
                                          {1, 1, 0, 0},
                                          {1, -1, 0, 1},
                                          {5, 5, 0, 4},
                                          {10, -10, 0, 17},
                                          {0, 0, 1, 1},
                                          {10, -10, 10, 19}})
        EXPECT_EQ(PathInfo::getPathDistance({x + 3, y + 4}, {3, 4}, height), distance) << x << ' ' << y;
}

TEST(CellGeometry, GivesWalkersTheirWayOnTheScreen) {
    auto grid = make<PathInfo>();
    EXPECT_EQ(grid->cellXYWeight(0), Point());
    EXPECT_EQ(grid->cellXYWeight(7), (Point{-1, 0}));
    // A step of (20, 10) pixels brought to length 1. No grid has to be read for this.
    EXPECT_NEAR(grid->cellXYWeight(4).x, 0.894427, 1e-6);
    EXPECT_NEAR(grid->cellXYWeight(4).y, 0.447214, 1e-6);
}

TEST(Directions, ComeFromAngles) {
    // Straight directions take 20 degrees to either side, and the slanting ones get the wider
    // rest, such as 21 to 69 for direction 2. Beyond 180 either way the answer is 0.
    for (auto [angle, direction] : {std::pair(0, 1), {20, 1},   {-20, 1}, {21, 2},  {69, 2},   {70, 3},   {110, 3},
                                    {111, 4},        {159, 4},  {160, 5}, {180, 5}, {-180, 5}, {-160, 5}, {-159, 6},
                                    {-111, 6},       {-110, 7}, {-70, 7}, {-69, 8}, {-21, 8},  {181, 0},  {-181, 0}})
        EXPECT_EQ(UtilsDir::getDirOfDeg(angle), direction) << angle;
    // The coordinates count as whole numbers: (2.9, -1.9) becomes (2, -1), which gives 63 degrees
    // and not 56. Two equal points give 90.
    for (auto [to, angle] : {std::pair(Point{0, -5}, 0),
                             {{5, 0}, 90},
                             {{0, 5}, 180},
                             {{-5, 0}, -90},
                             {{5, 5}, 135},
                             {{-5, 5}, -135},
                             {{2.9, -1.9}, 63},
                             {{0, 0}, 90}})
        EXPECT_EQ(UtilsDir::getAngle({}, to), angle) << to.x << ' ' << to.y;
    // Not the reverse of getDirOfDeg: direction 4 gives 107, which that method would turn into 3.
    // Indexes 0 and 9 are no directions and give 0.
    const int art[] = {0, 0, 63, 80, 107, 180, 243, 270, 297, 0};
    for (int direction = 0; direction < 10; ++direction) EXPECT_EQ(UtilsDir::getDegOfDir(direction), art[direction]);
}

TEST(Directions, LeadFromCellToCell) {
    const Cell steps[] = {{4, 4}, {5, 4}, {6, 4}, {6, 5}, {6, 6}, {5, 6}, {4, 6}, {4, 5}};
    const Cell from{5, 5};
    for (int direction = 1; direction <= 8; ++direction) {
        Cell to = steps[direction - 1];
        EXPECT_EQ(UtilsDir::getNearbyCell(from, direction), to);
        EXPECT_EQ(UtilsDir::getDirectionOfTwoCells(from, to), direction);
        EXPECT_EQ(UtilsDir::getDirectionOfNearbyCells(from, to), direction);
        EXPECT_EQ(UtilsDir::getPrevDirection(UtilsDir::getNextDirection(direction)), direction);
    }
    EXPECT_EQ(UtilsDir::getDirectionOfNearbyCells(from, from), 2);
    EXPECT_EQ(UtilsDir::getNearbyCell(from, 3, 3), (Cell{8, 2}));
    // Coordinates don't fall below 0: a step to x -1 stays at 0, and nine steps up from (5, 5) end
    // at (0, 0). An unknown direction such as 9 gives (0, 0) too, whatever the start.
    EXPECT_EQ(UtilsDir::getNearbyCell({0, 5}, 8), (Cell{0, 5}));
    EXPECT_EQ(UtilsDir::getNearbyCell(from, 1, 9), (Cell{0, 0}));
    EXPECT_EQ(UtilsDir::getNearbyCell(from, 9), (Cell{0, 0}));
}
