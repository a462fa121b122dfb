/*
 * Tests how grid files are read, at once with decode() or over several ticks with decodeAsync(). A
 * file is a header of 60 bytes and the cells behind it, packed as a whole; the tests build such
 * files byte by byte and spoil them in known places. A file that is refused leaves an empty grid
 * and not the former one. For the later reading, tick() moves the virtual clock and beats a frame,
 * and the answers gather in a Map object.
 */
#include <gtest/gtest.h>

#include "game/Timers.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "tests/support/PathGrids.h"

using namespace game;
using namespace test;

namespace {

// 3 x 2 cells on a map of 256 x 128 pixels, connectedY 7, base point (-2, 300).
Bytes header(uint8_t version, uint8_t cellWidth = 0, uint8_t cellHeight = 0) {
    // Numbers have their highest byte first. Columns start at byte 0, rows at 4, the map's size at
    // 8 and 12, connectedY at 16 and the version at 20; 0xFFFE at byte 24 is -2 and 0x012C at 26
    // is 300. The tests below overwrite these positions.
    Bytes bytes{0,   0, 0, 3, 0, 0, 0, 2, 0,       0,    1,    0, 0,    0,         0,
                128, 0, 0, 0, 7, 0, 0, 0, version, 0xFF, 0xFE, 1, 0x2C, cellWidth, cellHeight};
    bytes.resize(60);
    return bytes;
}

Bytes file(uint8_t version, const Bytes& cells) {
    Bytes bytes = header(version);
    bytes.insert(bytes.end(), cells.begin(), cells.end());
    return packed(bytes);
}

// Two planes of six cells, two bytes a cell. The first has the area and a byte of tag and value,
// the second the real area and the same for the projection. Such a byte is tag * 8 + value: 163 is
// tag 20 with value 3.
const Bytes twoPlanes{5, 0, 6, 2,  7, 255, 8, 163, 9, 9,  250, 1,  //
                      1, 0, 2, 27, 3, 255, 4, 2,   5, 16, 6,   1};

using Fields = std::array<int, 6>;
Fields fields(const PathInfo& grid, int x, int y) {
    const PathValue* cell = grid.getPathValue({x, y});
    // A cell outside gives -1 and five zeros, which none of the expected cells matches.
    if (!cell) return {-1};
    return {cell->area, cell->realArea, cell->tag, cell->value, cell->projectionTag, cell->projectionValue};
}

struct Map : Object {
    std::vector<std::string> answers;
    void onRead(const std::string& error) { answers.push_back(error); }
};

struct ReadingLater : testing::Test {
    ReadingLater() {
        Clock::makeVirtual();
        Timers::inst();
    }
    // Moves the clock before the beat, so that work waiting on a timer finds its time has come.
    void tick() {
        Clock::advance(42);
        Frames::beat();
    }
    Ref<PathInfo> grid = make<PathInfo>();
    Ref<Map> map = make<Map>();
};

}  // namespace

TEST(GridFiles, AreReadInEveryVersion) {
    struct Case {
        uint8_t version;
        Bytes cells;
        std::array<Fields, 6> expected;
    };
    // Version 0 has one byte a cell: 0x35 is area 3 and value 5. The low half 14 stands for value
    // 3, and 15 for tag 31 with value 7. Version 1 reads both planes but sets the real area to the
    // area, 5 for the first cell; version 2 takes it from the second plane, which says 1.
    const Case cases[] = {{0,
                           {0x3E, 0x3F, 0x35, 0x00, 0xF7, 0x1D},
                           {{{3, 3, 0, 3, 0, 0},
                             {3, 3, 31, 7, 0, 0},
                             {3, 3, 0, 5, 0, 0},
                             {0},
                             {15, 15, 0, 7, 0, 0},
                             {1, 1, 0, 13, 0, 0}}}},
                          {1,
                           twoPlanes,
                           {{{5, 5, 0, 0, 0, 0},
                             {6, 6, 0, 2, 3, 3},
                             {7, 7, 31, 7, 31, 7},
                             {8, 8, 20, 3, 0, 2},
                             {9, 9, 1, 1, 2, 0},
                             {250, 250, 0, 1, 0, 1}}}},
                          {2,
                           twoPlanes,
                           {{{5, 1, 0, 0, 0, 0},
                             {6, 2, 0, 2, 3, 3},
                             {7, 3, 31, 7, 31, 7},
                             {8, 4, 20, 3, 0, 2},
                             {9, 5, 1, 1, 2, 0},
                             {250, 6, 0, 1, 0, 1}}}}};
    for (const Case& each : cases) {
        auto grid = make<PathInfo>();
        grid->decode(file(each.version, each.cells));
        EXPECT_EQ(grid->pathWidth(), 3);
        EXPECT_EQ(grid->pathHeight(), 2);
        EXPECT_EQ(grid->mapWidth(), 256);
        EXPECT_EQ(grid->mapHeight(), 128);
        EXPECT_EQ(grid->basePoint(), (Cell{-2, 300}));
        // connectedY is 7 in the header, so cell (0, 7) lies at the origin.
        EXPECT_EQ(grid->getRealPosition({0, 7}), Point());
        for (int i = 0; i < 6; ++i)
            EXPECT_EQ(fields(*grid, i % 3, i / 3), each.expected[i]) << +each.version << ' ' << i;
    }
}

TEST(GridFiles, NameTheSizeOfTheirCells) {
    // A cell size counts when both numbers are given and the caller wants it used. A step along x
    // is then half the size, (16, 8) for 32 by 16; in the other cases it is (20, 10).
    for (auto [width, height, inUse, expected] : {std::tuple(0, 0, true, Point{20, 10}),
                                                  {32, 0, true, {20, 10}},
                                                  {0, 16, true, {20, 10}},
                                                  {32, 16, true, {16, 8}},
                                                  {32, 16, false, {20, 10}}}) {
        Bytes bytes = header(0, uint8_t(width), uint8_t(height));
        // The header and six cells of one byte, as version 0 has them.
        bytes.resize(66);
        auto grid = make<PathInfo>();
        grid->decode(packed(bytes), inUse);
        EXPECT_EQ(grid->getRealPosition({1, 7}), expected) << width << ' ' << height;
    }
}

TEST(GridFiles, BrokenOnesAreRefused) {
    // Builds a whole file of version 3 with 24 bytes of cells and overwrites it from the given
    // position on, so that each file is wrong in one respect.
    auto with = [](size_t at, Bytes bytes) {
        Bytes whole = header(3);
        whole.resize(60 + 24);
        std::copy(bytes.begin(), bytes.end(), whole.begin() + at);
        return packed(whole);
    };
    Bytes good = with(0, {}), cut = good, damaged = good;
    cut.resize(cut.size() / 2);
    // Spoils the checksum at the very end while the cells themselves stay readable.
    damaged.back() ^= 1;
    // So long a tail that the checksum isn't read along with the cells.
    Bytes longer = header(3);
    longer.resize(60 + 24 + 1000);
    // The cells end at byte 84, and what follows varies, so that it doesn't shrink to almost
    // nothing.
    for (size_t i = 84; i < longer.size(); ++i) longer[i] = static_cast<uint8_t>(i * i);
    Bytes damagedBehind = packed(longer);
    damagedBehind.back() ^= 1;
    Bytes half = header(3);
    // One byte less than the 24 that six cells take.
    half.resize(60 + 23);
    // Some numbers are wrong for their size: 127 in the highest byte makes over two thousand
    // million columns, and 4096 by 4096 makes over 16 million cells. The last entry's 200 is
    // negative as a signed byte.
    const std::pair<const char*, Bytes> broken[] = {
        {"empty", {}},
        {"not packed", header(3)},
        {"cut", cut},
        {"damaged", damaged},
        {"damaged behind the cells", damagedBehind},
        {"a byte short", packed(half)},
        {"version 4", with(23, {4})},
        {"version -1", with(20, {255, 255, 255, 255})},
        {"no columns", with(3, {0})},
        {"negative rows", with(4, {255})},
        {"many columns", with(0, {127})},
        {"many cells", with(0, {0, 0, 16, 0, 0, 0, 16, 0})},
        {"no map", with(8, {0, 0, 0, 0})},
        {"huge map", with(12, {127})},
        {"negative cell", with(28, {200, 20})},
    };
    auto grid = make<PathInfo>();
    for (const auto& [name, bytes] : broken) {
        // A good file goes before each broken one, so that the checks for an empty grid below
        // prove something.
        grid->decode(good);
        EXPECT_EQ(grid->pathWidth(), 3);
        EXPECT_THROW(grid->decode(bytes), Error) << name;
        EXPECT_EQ(grid->pathWidth(), 0) << name;
        EXPECT_EQ(grid->getPathValue({0, 0}), nullptr) << name;
    }
}

TEST(GridFiles, HaveAMillionCellsAtMost) {
    // 1000 is written as the two bytes 3 and 232. Version 0 needs a byte for each cell, hence 1000
    // * rows more bytes.
    auto withRows = [](int rows) {  // of 1000 cells each
        Bytes bytes = header(0);
        bytes[2] = 1000 >> 8, bytes[3] = 1000 & 255;
        bytes[6] = static_cast<uint8_t>(rows >> 8), bytes[7] = static_cast<uint8_t>(rows);
        bytes.resize(bytes.size() + 1000 * rows);
        return packed(bytes);
    };
    auto grid = make<PathInfo>();
    grid->decode(withRows(1000));
    EXPECT_EQ(grid->pathHeight(), 1000);
    // 1,000,000 cells are still read; one more row makes 1,001,000 and is refused.
    EXPECT_THROW(grid->decode(withRows(1001)), Error);
}

TEST(Grids, ShowOnlyTheirOwnCellsOfTheSharedMemory) {
    auto grid = gridOf({"333", "333", "333"}), sky = make<PathInfo>();
    // The memory has room for 5 by 5 cells and the grid read next has just 2 by 2. Cell (2, 0)
    // therefore lies in memory but must not be found.
    grid->allocMemory(5, 5);
    grid->decode(gridFile({"..", ".."}));
    sky->createByRef(*grid);
    for (Cell beyond : {Cell{2, 0}, {0, 2}, {-1, 0}, {0, -1}}) {
        EXPECT_EQ(grid->getPathValue(beyond), nullptr);
        // Cells outside the grid block walkers, let skills pass and are not alpha.
        EXPECT_TRUE(grid->isBlock(beyond) && grid->isSkillThrough(beyond) && !grid->isAlpha(beyond));
    }
    // The same pointer, not an equal value: a change in one grid shows in the other.
    EXPECT_EQ(sky->getPathValue({1, 1}), grid->getPathValue({1, 1}));
    EXPECT_EQ(sky->getRealPosition({1, 0}), grid->getRealPosition({1, 0}));
}

TEST_F(ReadingLater, CallsBackOnceWhenAllRowsAreThere) {
    PathInfo::cfg_decodeBatchTime = -1;  // a row each tick
    grid->decodeAsync(gridFile({"012", "345"}), {map.get(), &Map::onRead});
    EXPECT_TRUE(grid->asyncDecoding());
    EXPECT_EQ(grid->pathWidth(), 0);
    // Two rows take four ticks in all, and no answer may come before the fourth.
    for (int tickOfRow = 1; tickOfRow <= 4; ++tickOfRow) {
        EXPECT_TRUE(map->answers.empty());
        tick();
    }
    // An answer without an error text is the sign of success.
    EXPECT_EQ(map->answers, std::vector<std::string>{""});
    EXPECT_FALSE(grid->asyncDecoding());
    EXPECT_EQ(fields(*grid, 2, 1), (Fields{1, 1, 0, 5, 0, 5}));
    // Another tick must not call back a second time.
    tick();
    EXPECT_EQ(map->answers.size(), 1u);
}

TEST_F(ReadingLater, TellsWhatIsWrong) {
    grid->decodeAsync({1, 2, 3}, {map.get(), &Map::onRead});
    // The call neither throws nor answers at once, even for bytes that can't be read. The error
    // comes with a later tick, and the grid is free for another reading afterwards.
    EXPECT_TRUE(map->answers.empty());
    tick();
    tick();
    ASSERT_EQ(map->answers.size(), 1u);
    EXPECT_NE(map->answers[0], "");
    EXPECT_FALSE(grid->asyncDecoding());
}

TEST_F(ReadingLater, CanBeCancelled) {
    grid->decodeAsync(gridFile({"..."}), {map.get(), &Map::onRead});
    // Cancelled before the first tick, the reading neither calls back nor leaves cells behind.
    grid->cancelAsyncDecode();
    EXPECT_FALSE(grid->asyncDecoding());
    tick();
    EXPECT_TRUE(map->answers.empty());
    EXPECT_EQ(grid->pathWidth(), 0);
}
