/*
 * Tests what the values in a grid's cells permit, from a single cell up to lines, steps and grids
 * laid over one another. Three rule sets answer the same four questions about a cell, and the
 * grid's line and step methods build on such answers. Floating grids then change the cells for a
 * while and give them back when lifted. Cells are compared as short strings, so a failure shows a
 * whole row or set of answers.
 */
#include <gtest/gtest.h>

#include "game/mappath/SkyTest.h"
#include "mv/MyPVTest.h"
#include "tests/support/PathGrids.h"

using namespace game;
using namespace test;
using mv::MyPVTest;

namespace {

// Which of a cell's four tests hold: alpha, skills pass, blocks, blocks the search.
std::string answers(const IPathValueTest& tests, int tag, int value) {
    PathValue cell{.tag = uint8_t(tag), .value = uint8_t(value)};
    std::string held;
    if (tests.isAlpha(cell)) held += 'a';
    if (tests.isSkillThrough(cell)) held += 's';
    if (tests.isBlock(cell)) held += 'b';
    if (tests.isBlockForPathFinder(cell)) held += 'f';
    return held;
}

// Shows values up to 9 as digits. The row has to lie in the grid, as the cells are used without a
// null check.
std::string row(const PathInfo& grid, int y) {
    std::string values;
    for (int x = 0; x < grid.pathWidth(); ++x) values += char('0' + grid.getPathValue({x, y})->value);
    return values;
}

}  // namespace

TEST(CellTests, DecideWhoMayPass) {
    struct Case {
        int tag, value;
        const char *ground, *sky, *game;
    };
    // On the ground, 1 is alpha, 2 blocks walkers but lets skills pass, and 3 stops both. In the
    // sky only tag 31 with value 7 blocks here. Tag 20 blocks a walker but not the search, and tag
    // 1 does the same under the third rule set alone.
    for (const Case& cell : {Case{0, 0, "s", "s", "s"},
                             {0, 1, "as", "s", "as"},
                             {0, 2, "sbf", "s", "sbf"},
                             {0, 3, "bf", "s", "bf"},
                             {31, 7, "sbf", "sbf", "sbf"},
                             {0, 13, "bf", "s", "bf"},
                             {20, 3, "b", "s", "b"},
                             {1, 0, "s", "s", "sb"},
                             {2, 0, "s", "s", "s"}}) {
        EXPECT_EQ(answers(GroundTest::inst(), cell.tag, cell.value), cell.ground) << cell.tag << ' ' << cell.value;
        EXPECT_EQ(answers(SkyTest::inst(), cell.tag, cell.value), cell.sky) << cell.tag << ' ' << cell.value;
        EXPECT_EQ(answers(MyPVTest::inst(), cell.tag, cell.value), cell.game) << cell.tag << ' ' << cell.value;
    }
    // The status is static and outlives the test. Ending with 2 leaves tag 2 passable, as the
    // table above expects it.
    for (auto [status, expected] : {std::pair(1, "sb"), {2, "s"}}) {
        MyPVTest::fishBridgeStatus = status;
        EXPECT_EQ(answers(MyPVTest::inst(), 2, 0), expected);
    }
}

TEST(Lines, AreBlockedByWallsOnThem) {
    auto grid = gridOf({".....", "..2..", "..3.."});
    EXPECT_TRUE(grid->isReachable({0, 0}, {4, 0}));
    EXPECT_FALSE(grid->isReachable({0, 1}, {4, 1}));
    // The line ends on a cell below the grid, and such cells block walkers. They let skills pass,
    // so the skill line down to (0, 9) holds.
    EXPECT_FALSE(grid->isReachable({0, 0}, {0, 3}));
    EXPECT_TRUE(grid->isSkillThroughLine({0, 1}, {4, 1}));
    EXPECT_FALSE(grid->isSkillThroughLine({0, 2}, {4, 2}));
    EXPECT_TRUE(grid->isSkillThroughLine({0, 0}, {0, 9}));
    // Ends this far apart must get an answer too, and it is no.
    EXPECT_FALSE(grid->isSkillThroughLine({0, 0}, {INT32_MAX, INT32_MIN}));

    // The distance from (0, 0) to (4, 0) is 4, so a range of 4 is just enough and 3 is not.
    EXPECT_TRUE(grid->isSkillReachable({0, 0}, {4, 0}, 4));
    EXPECT_FALSE(grid->isSkillReachable({0, 0}, {4, 0}, 3));
    EXPECT_FALSE(grid->isSkillReachable({0, 2}, {4, 2}, 9));
    // The 3 in this row stops the skill even within range, unless the last argument is 1.
    EXPECT_TRUE(grid->isSkillReachable({0, 2}, {4, 2}, 9, 1));
}

TEST(SteppingForward, TurnsAsideToTheSideThatWasFree) {
    // Direction 3 from (1, 2) leads to (2, 1); 2 and 4 are the cells beside that.
    auto grid = gridOf({"....", "..#.", "....", "...."});
    const Cell from{1, 2};
    EXPECT_EQ(grid->getForwardPoint(from, 5), (Cell{2, 3}));
    // The cell ahead is a wall and both sides are free, so direction 2 is taken first. The grid
    // remembers the side that worked, and it does so across decode(), which is why one grid is
    // used throughout.
    EXPECT_EQ(grid->getForwardPoint(from, 3), (Cell{1, 1}));
    grid->decode(gridFile({"....", "###.", "....", "...."}));
    // Direction 2 is now blocked as well, so the step goes to direction 4, which becomes the
    // remembered side.
    EXPECT_EQ(grid->getForwardPoint(from, 3), (Cell{2, 2}));
    grid->decode(gridFile({"....", "..#.", "....", "...."}));
    // The same cells as in the first grid, but the answer is now (2, 2) because direction 4 was
    // free last time.
    EXPECT_EQ(grid->getForwardPoint(from, 3), (Cell{2, 2}));
    grid->decode(gridFile({"....", "..#.", "..#.", "..#."}));
    EXPECT_EQ(grid->getForwardPoint(from, 3), (Cell{1, 1}));
    grid->decode(gridFile({"....", "###.", "..#.", "..#."}));
    // With the cell ahead and both sides blocked there is no step at all.
    EXPECT_FALSE(grid->getForwardPoint(from, 3));
}

TEST(FloatingGrids, ChangeTheGroundUntilTheyAreLifted) {
    const char* ground = "0001112223337";
    auto grid = gridOf({"0000000000000", ground});
    auto ship = gridOf({"777", "023"});  // each cell projects its own value
    for (int x = 0; x < 12; x += 3) grid->mergePath(*ship, 5, {0, 0, 3, 2}, {x, 0});
    EXPECT_EQ(row(*grid, 0), "0000000000000");
    // The higher value wins: over ground 1 the ship's 0, 2, 3 give 1, 2, 3, and over ground 3
    // nothing changes. The ship's upper row of 7 leaves the grid alone, so its cells get no owner
    // in env either.
    EXPECT_EQ(row(*grid, 1), "0231232233337");
    EXPECT_EQ(grid->getPathValue({4, 1})->env, 5);
    EXPECT_EQ(grid->getPathValue({4, 0})->env, 0);
    grid->mergePath(*ship, 5, {0, 0, 3, 2}, {0, 0});  // once more without lifting
    // Lifting under another number than the 5 used for merging changes nothing.
    grid->recoverPath(6, {0, 0, 13, 2});
    EXPECT_EQ(row(*grid, 1), "0231232233337");
    // Just the first two columns are lifted, and the part of the height beyond the grid is
    // ignored.
    grid->recoverPath(5, {0, 0, 2, 9});
    EXPECT_EQ(row(*grid, 1), "0031232233337");
    EXPECT_EQ(grid->getPathValue({1, 1})->env, 0);
    grid->recoverAll();
    // The ground comes back although the first ship was merged twice, so the second merge must not
    // have saved changed cells as ground.
    EXPECT_EQ(row(*grid, 1), ground);
}

TEST(FloatingGrids, TakeFromOthersOnlyWhatTheseLeaveFree) {
    auto grid = gridOf({"000000"}), first = gridOf({"001133"}), second = gridOf({"131313"});
    grid->mergePath(*first, 1, {0, 0, 6, 1}, {0, 0});
    grid->mergePath(*second, 2, {0, 0, 6, 1}, {0, 0});
    EXPECT_EQ(row(*grid, 0), "131333");
    // The second grid takes a cell where its value is higher: 1 over 0, and 3 over 0 or 1. On a
    // tie, as with 1 over 1 in the third cell, the first owner keeps it.
    std::string owners;
    for (int x = 0; x < 6; ++x) owners += char('0' + grid->getPathValue({x, 0})->env);
    EXPECT_EQ(owners, "221211");
    // Beyond either grid there is nothing to change.
    grid->mergePath(*second, 3, {-2, -2, 20, 20}, {INT32_MAX, -3});
    grid->recoverPath(1, {INT32_MAX, INT32_MAX, 3, 3});
    EXPECT_EQ(row(*grid, 0), "131333");
}
