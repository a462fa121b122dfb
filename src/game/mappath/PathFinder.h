#pragma once
#include <vector>

#include "game/mappath/IPathValueTest.h"
#include "game/utils/Cell.h"

namespace game {

class PathInfo;

// Searches a grid for a walk. Among ways of equal cost the order in which neighbours are looked at and
// the order of the heap decide, so both are part of the behaviour: everybody's walks look alike.
class PathFinder {
public:
    // A diagonal step costs no more than a straight one: walks prefer them.
    static constexpr int HV_COST = 10, D_COST = 10;

    explicit PathFinder(const PathInfo& grid) : grid_(grid) {}

    // Fills the path with the cells from the first step to the goal. Without a way the answer is false
    // and the path stays as it was.
    bool findPath(Cell start, Cell goal, std::vector<Cell>& path, const IPathValueTest& tests);

private:
    enum Mark : uint8_t { UNSEEN, BLOCKED, FREE, OPEN, CLOSED };
    // Of a cell that is open or closed.
    struct Node {
        int32_t cost;  // from the start
        int32_t step;  // from the place of the cell before it
        int32_t heapIndex;
    };
    struct Open {
        int32_t total;  // the cost, and the estimate to the goal
        int32_t place;
    };

    // A place is an index by row and column, with a blocked border around the grid.
    int placeOf(Cell cell) const { return (cell.y + 1) * row_ + cell.x + 1; }
    Cell cellAt(int place) const { return {place % row_ - 1, place / row_ - 1}; }

    void begin();
    Mark markOf(int place);
    void lookAround(int from);
    void look(int from, int step, int stepCost);
    void open(int place, int step, int cost);
    int takeBest();
    void rise(int index, Open entry);
    void sink(Open entry);
    void put(int index, Open entry);

    const PathInfo& grid_;
    const IPathValueTest* tests_ = nullptr;
    Cell goal_;
    int row_ = 0;              // from a place to the one below it
    std::vector<Mark> marks_;  // apart from the nodes, since a search asks for them most
    std::vector<Node> nodes_;
    std::vector<Open> heap_;  // the open cells, the lowest total first; entry 0 is not used
};

}  // namespace game
