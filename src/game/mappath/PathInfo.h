#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/mappath/GroundTest.h"
#include "game/mappath/PathFinder.h"
#include "game/utils/Cell.h"
#include "stage/base/Bytes.h"
#include "stage/base/Delegate.h"
#include "stage/display/Geometry.h"

namespace game {

using namespace stage;

struct CellRect {
    int32_t x = 0, y = 0, width = 0, height = 0;
};

// The path grid on which a layer of a scene stands: diamond cells, addressed by column and row, and all
// that is asked of them: where a cell lies on the screen, how far two are apart, who may pass, which way
// leads where. Cells beyond the grid block walking and let skills pass.
class PathInfo : public Object {
public:
    using Row = std::vector<PathValue>;

    static constexpr int cfg_cellWidth = 40, cfg_cellHeight = 20;
    // How many milliseconds of a tick reading a grid may take.
    static inline int cfg_decodeBatchTime = 50;
    // Files of more cells along a side are broken.
    static constexpr int longestSide = 4096;

    PathInfo();
    ~PathInfo() override;

    // Sizes in cells and, of the map's picture, in pixels. A grid of width 0 has not been read.
    int pathWidth() const { return pathWidth_; }
    int pathHeight() const { return pathHeight_; }
    int mapWidth() const { return mapWidth_; }
    int mapHeight() const { return mapHeight_; }
    // For the grid of a floating scene: its cell that lies on the scene's own cell of the ground.
    Cell basePoint() const { return basePoint_; }
    // Rows and their cells only grow and are used again by the next scene: they may be larger than the grid.
    const std::vector<Row>& pathData() const { return *rows_; }

    void configCell(int width, int height);
    // The way on the screen, one pixel long, of a walker in that direction.
    Point cellXYWeight(int direction) const { return weights_[direction]; }
    // Of the positions that cells are given; finding the cell of a position takes no notice of it.
    double scale() const { return scale_; }
    void setScale(double scale) { scale_ = scale; }
    const IPathValueTest& testProvider() const { return *tests_; }
    // The tests must live as long as the grid.
    void setTestProvider(const IPathValueTest& tests) { tests_ = &tests; }

    void clear();
    void allocMemory(int columns, int rows);
    // Shares the cells of another grid from now on, and takes over its sizes.
    void createByRef(const PathInfo& other);

    // Reads a grid file (PathInfoReading.cpp). A broken one is an Error and leaves a grid that counts as
    // not read.
    void decode(const Bytes& file, bool useFileCellSize = true);
    // The same over several ticks. Calls back once, on a later tick, with an empty text or with what is
    // wrong with the file. The grid must not be used until then.
    void decodeAsync(Bytes file, const Delegate<void(const std::string& error)>& callback, bool useFileCellSize = true);
    void cancelAsyncDecode();
    bool asyncDecoding() const { return reading_ != nullptr; }

    // The centre of a cell, and the cell of a pixel, in whole pixels.
    Point getRealPosition(Cell cell) const;
    Cell getPathPosition(Point pixel) const;
    // In units of half a cell's diagonal; the height is that between two levels.
    static int getPathDistance(Cell a, Cell b, int height = 0);

    // Null beyond the grid.
    const PathValue* getPathValue(Cell cell) const;
    bool isBlock(Cell cell) const;
    bool isSkillThrough(Cell cell) const;
    bool isAlpha(Cell cell) const;
    bool isSameArea(Cell a, Cell b) const;

    // Along the straight line between two cells, both included.
    bool isSkillThroughLine(Cell from, Cell to) const;
    bool isReachable(Cell from, Cell to) const;
    // Near enough for a skill and, on one level, with nothing in between.
    bool isSkillReachable(Cell from, Cell to, int range, int height = 0) const;

    // The next cell for someone who keeps walking in a direction; he turns aside where that is blocked,
    // to the side that was free the last time.
    std::optional<Cell> getForwardPoint(Cell cell, int direction);

    // Adds a walk to the path: to the goal or, where that cannot be reached, to the nearest free cell in
    // front of it, followed by the blocked cells from there to the goal.
    bool findPath(Cell start, Cell goal, std::vector<Cell>& path);

    // Lays a part of a floating scene's grid over this one, and lifts it off again (PathInfoMerging.cpp).
    // The owner is the scene's index, never 0.
    void mergePath(const PathInfo& source, int owner, const CellRect& part, Cell to);
    void recoverPath(int owner, const CellRect& area);
    // Lifts everything off.
    void recoverAll();

private:
    struct Reading;  // a file that is being read
    void readOn();

    const PathValue* at(int64_t x, int64_t y) const;
    PathValue* at(int64_t x, int64_t y) { return const_cast<PathValue*>(std::as_const(*this).at(x, y)); }

    int pathWidth_ = 0, pathHeight_ = 0, mapWidth_ = 0, mapHeight_ = 0;
    int connectedY_ = 0;  // the row whose first cell lies at pixel (0, 0)
    Cell basePoint_;
    int cellWidth_ = 0, cellHeight_ = 0;
    std::array<Point, 9> weights_;
    double scale_ = 1;
    const IPathValueTest* tests_ = &GroundTest::inst();
    std::shared_ptr<std::vector<Row>> rows_ = std::make_shared<std::vector<Row>>();
    PathFinder finder_{*this};
    bool clockwise_ = false;  // the side to which getForwardPoint turns first
    std::unique_ptr<Reading> reading_;
};

}  // namespace game
