/*
 * Checks small helpers with no stage around them: walking a line over grid cells, a flag with
 * several holders, a list searched in a circle, and easing curves. Most of the tests make several
 * calls on one object, because what matters is the state an earlier call leaves behind.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "game/utils/Flags.h"
#include "game/utils/LineGenerator.h"
#include "game/utils/LoopList.h"
#include "game/utils/UtilsEase.h"
#include "stage/base/Bytes.h"

using namespace game;
using stage::Point;

namespace {
std::vector<Point> cells(LineGenerator& line) {
    std::vector<Point> found;
    for (Point cell; line.hasNext();) {
        line.next(cell);
        found.push_back(cell);
    }
    return found;
}
}  // namespace

TEST(Lines, GoFromCellToCell) {
    using Cells = std::vector<Point>;
    // A line has one cell per step of its longer axis, plus the first. Halves go up here: towards
    // (4, 2), x = 1 has y = 0.5 and gives 1, x = 3 has 1.5 and gives 2.
    const Cells lines[] = {{{0, 0}, {1, 1}, {2, 1}},
                           {{0, 0}, {1, 1}, {2, 1}, {3, 2}, {4, 2}},
                           {{0, 0}, {0, 1}, {1, 2}, {1, 3}},
                           {{2, 2}, {1, 1}, {0, 0}},
                           {{5, 5}}};
    LineGenerator line;
    for (const Cells& expected : lines) {
        // A start in the middle of a cell must give the same cells as its corner.
        line.start(expected.front() + Point{0.5, 0.5}, expected.back());
        EXPECT_EQ(line.count(), static_cast<int64_t>(expected.size()));
        EXPECT_EQ(cells(line), expected);
    }
}

TEST(Lines, SkipCellsButNotTheLast) {
    LineGenerator line;
    EXPECT_FALSE(line.hasNext());
    line.start({0, 0}, {6, 0});
    Point cell;
    line.next(cell);
    // Cell 0 is taken, 1 and 2 are skipped, so 3 follows. Skipping 10 more stops short of the end,
    // and 6 is still delivered.
    line.skip(2);
    line.next(cell);
    EXPECT_EQ(cell, (Point{3, 0}));
    line.skip(10);
    line.next(cell);
    EXPECT_EQ(cell, (Point{6, 0}));
    EXPECT_FALSE(line.hasNext());
    line.start({0, 0}, {6, 0});
    line.reset();
    EXPECT_FALSE(line.hasNext());
    EXPECT_EQ(line.count(), 0);
}

TEST(AFlag, IsOnWhileSomebodyHoldsIt) {
    Flags flag;
    auto owner = stage::make<stage::Blob>();
    flag.unset("faint");
    EXPECT_FALSE(flag.isTrue());
    flag.set("faint");
    // The same name as a literal and as a string is one holder, and holding twice counts once: a
    // single unset releases it, leaving just the owner.
    flag.set(std::string("faint"));
    flag.set(owner.get());
    flag.unset("faint");
    EXPECT_TRUE(flag.isTrue());
    flag.unset(owner.get());
    EXPECT_FALSE(flag.isTrue());
}

TEST(ALoopList, GoesRound) {
    LoopList<std::string> list;
    auto all = [](const std::string&) { return true; };
    EXPECT_EQ(list.next(all), "");
    for (const char* item : {"a", "b", "c"}) list.push(item);
    auto only = [](const std::string& item) { return item == "b"; };
    EXPECT_EQ(list.next(only), "b");
    // The search starts behind the last find and goes round, so it can come back to the same item.
    EXPECT_EQ(list.next(only), "b");
    EXPECT_EQ(list.next([](const std::string&) { return false; }), "");
    // The failed search has not moved the position: after "b" comes "c".
    for (const char* item : {"c", "a", "b"}) EXPECT_EQ(list.next(all), item);
    list.reset();
    list.push("x");
    list.push("y");
    EXPECT_EQ(list.next(all), "x");
}

TEST(Easing, StartsAndEndsExactly) {
    EXPECT_EQ(UtilsEase::easeOut(0, 3, 10, 8, 1, 1), 3);
    // The curve alone would end at 3 + 10 * (1 - 1/1024), about 12.99, so the end has to be met
    // exactly.
    EXPECT_EQ(UtilsEase::easeOut(8, 3, 10, 8, 1, 1), 13);
    for (int t = 1; t < 8; ++t)
        EXPECT_NEAR(UtilsEase::easeOut(t, 3, 10, 8, 1, 1), 3 + 10 * (1 - std::pow(2, -10.0 * t / 8)), 1e-9);
    EXPECT_GT(UtilsEase::easeOut(1, 0, 1, 8), 1);  // swings over
    EXPECT_EQ(UtilsEase::easeNone(4, 3, 10, 8), 8);
}
