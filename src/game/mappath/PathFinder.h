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
    static constexpr int32_t UNSEEN = -1, CLOSED = 0;

    // What a search knows of a cell. It holds only while `search` is the number of the running one, so
    // that a new search begins without clearing anything.
    struct Node {
        uint32_t search = 0;
        bool free = false;
        int32_t parent = -1;
        int32_t cost = 0;        // from the start
        int32_t place = UNSEEN;  // in the open list, which counts from 1
    };
    struct Open {
        int32_t total;  // the cost, and the estimate to the goal
        int32_t node;
    };

    Node& reach(int x, int y);
    void lookAround(int from);
    void look(int from, int x, int y, int stepCost);
    int takeBest();
    void rise(int place, Open entry);
    void sink(Open entry);
    void put(int place, Open entry);

    const PathInfo& grid_;
    const IPathValueTest* tests_ = nullptr;
    Cell goal_;
    int width_ = 0, height_ = 0;
    uint32_t search_ = 0;
    std::vector<Node> nodes_;  // by row and column
    std::vector<Open> open_;   // a heap, the lowest total first; entry 0 is not used
};

}  // namespace game
