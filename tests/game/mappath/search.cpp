/*
 * Checks the path search of a grid on small maps drawn as rows of text. Searches go through walk,
 * which folds the result and the path into one value to compare, except where a path that is
 * already planned is extended. A found path leaves out the start cell.
 */
#include <gtest/gtest.h>

#include "game/mappath/SkyTest.h"
#include "tests/support/PathGrids.h"

using namespace game;
using namespace test;

namespace {

using Path = std::vector<Cell>;

// The path that is found, or one of the cell (-1, -1) for none.
Path walk(const Ref<PathInfo>& grid, Cell from, Cell to) {
    Path path;
    return grid->findPath(from, to, path) ? path : Path{{-1, -1}};
}

const Path none{{-1, -1}};

}  // namespace

TEST(WalkingPaths, GoDiagonallyFirst) {
    auto grid = gridOf(GridRows(5, "....."));
    EXPECT_EQ(walk(grid, {0, 0}, {3, 3}), (Path{{1, 1}, {2, 2}, {3, 3}}));
    // Two diagonal steps use up the 2 columns, and the 2 rows left of the 4 are walked straight.
    EXPECT_EQ(walk(grid, {0, 0}, {2, 4}), (Path{{1, 1}, {2, 2}, {2, 3}, {2, 4}}));
    EXPECT_EQ(walk(grid, {2, 2}, {2, 0}), (Path{{2, 1}, {2, 0}}));
    EXPECT_EQ(walk(grid, {2, 2}, {2, 2}), none);
    EXPECT_EQ(walk(grid, {5, 0}, {2, 2}), none);
}

TEST(WalkingPaths, GoAroundWallsWithoutCuttingCorners) {
    // The step from (0, 1) to (1, 0) would cut the corner of the wall, so the way goes through (0,
    // 0).
    EXPECT_EQ(walk(gridOf({"...", ".#.", "..."}), {0, 1}, {2, 1}), (Path{{0, 0}, {1, 0}, {2, 0}, {2, 1}}));
    EXPECT_EQ(walk(gridOf({".#", "#."}), {0, 0}, {1, 1}), none);
    EXPECT_EQ(walk(gridOf({".#.", ".p.", ".#."}), {0, 0}, {2, 1}), (Path{{0, 1}, {1, 1}, {2, 1}}));
    EXPECT_EQ(walk(gridOf({"#.", ".."}), {0, 0}, {1, 1}), none);
}

TEST(WalkingPaths, LeadToTheNearestCellInFrontOfAGoalOutOfReach) {
    auto grid = gridOf({"....#bb", "....#bb"});
    EXPECT_EQ(walk(grid, {1, 0}, {6, 0}), (Path{{2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}}));
    EXPECT_EQ(walk(grid, {3, 0}, {5, 0}), (Path{{4, 0}, {5, 0}}));
    EXPECT_EQ(walk(grid, {1, 0}, {-1, 0}), (Path{{0, 0}, {-1, 0}}));
    // The distance to this goal does not fit in 32 bits.
    EXPECT_EQ(walk(grid, {1, 0}, {INT32_MAX, INT32_MIN}), none);
    grid->setTestProvider(SkyTest::inst());
    EXPECT_EQ(walk(grid, {3, 0}, {6, 0}), (Path{{4, 0}, {5, 0}, {6, 0}}));
}

TEST(WalkingPaths, AreAddedToWhatIsPlanned) {
    auto grid = gridOf({"...."});
    Path path{{0, 0}};
    EXPECT_TRUE(grid->findPath({0, 0}, {2, 0}, path));
    EXPECT_EQ(path, (Path{{0, 0}, {1, 0}, {2, 0}}));
    // A search that finds nothing leaves the path as it was.
    EXPECT_FALSE(grid->findPath({2, 0}, {2, 0}, path));
    EXPECT_EQ(path.size(), 3u);
}
