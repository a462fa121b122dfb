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
    // What a search knows of a cell. It holds only while `search` is the number of the running one, so
    // that a new search begins without clearing anything.
    struct Node {
        uint32_t search = 0;
        int32_t parent = -1;
        int32_t cost = 0, total = 0;  // from the start; with the estimate to the goal
        int32_t place = -1;           // in the open list, -1 once closed
    };

    const PathInfo& grid_;
    uint32_t search_ = 0;
    std::vector<Node> nodes_;    // by row and column
    std::vector<int32_t> open_;  // a heap of nodes, the lowest total first
};

}  // namespace game
