/*
 * Searches the grid in the manner of A*, with a binary heap of open cells ordered by cost so far
 * plus an estimate. findPath() opens the start, then keeps taking the lowest total and looking at
 * its eight neighbours until the goal is taken or the heap is empty. Marks, nodes and heap are
 * members that later searches use again, so one finder can run one search at a time.
 */
#include "game/mappath/PathFinder.h"

#include <algorithm>
#include <cstdlib>

#include "game/mappath/PathInfo.h"

namespace game {

bool PathFinder::findPath(Cell start, Cell goal, std::vector<Cell>& path, const IPathValueTest& tests) {
    if (!grid_.getPathValue(start) || !grid_.getPathValue(goal)) return false;
    tests_ = &tests;
    goal_ = goal;
    begin();

    const int first = placeOf(start), last = placeOf(goal);
    open(first, 0, 0);
    for (int current = -1; current != last; lookAround(current)) {
        // With just the unused entry 0 left, all that can be reached from the start is closed.
        if (heap_.size() == 1) return false;
        current = takeBest();
    }

    // Nodes know the step that led to them, so the walk is followed back from the goal and turned
    // round. The start is left out; a goal equal to the start gives an empty path.
    path.clear();
    for (int place = last; place != first; place -= nodes_[place].step) path.push_back(cellAt(place));
    std::reverse(path.begin(), path.end());
    return true;
}

// The border spares the neighbour checks any test of bounds. A grid 3 cells wide has rows of 5
// places: cell (0, 0) is place 6, and places 4 and 5 are the right border of one row and the left
// border of the next.
void PathFinder::begin() {
    row_ = grid_.pathWidth() + 2;
    const int rows = grid_.pathHeight() + 2;
    marks_.assign(static_cast<size_t>(row_) * rows, UNSEEN);
    std::fill_n(marks_.begin(), row_, BLOCKED);
    std::fill_n(marks_.end() - row_, row_, BLOCKED);
    for (int y = 1; y < rows; ++y) marks_[y * row_ - 1] = marks_[y * row_] = BLOCKED;
    // Old nodes need no clearing: they are read only for cells that open() has written in this
    // search.
    nodes_.resize(std::max(nodes_.size(), marks_.size()));
    heap_.resize(1);
}

// Asks the tests at most once per cell and search, and keeps the answer as the mark. Border places
// are marked beforehand and so never reach the grid's data.
inline PathFinder::Mark PathFinder::markOf(int place) {
    Mark& mark = marks_[place];
    if (mark == UNSEEN) {
        Cell cell = cellAt(place);
        mark = tests_->isBlockForPathFinder(grid_.pathData()[cell.y][cell.x]) ? BLOCKED : FREE;
    }
    return mark;
}

// Row by row. A diagonal step needs both cells beside it, so that nobody cuts a corner.
void PathFinder::lookAround(int from) {
    const bool up = markOf(from - row_) != BLOCKED, down = markOf(from + row_) != BLOCKED;
    const bool left = markOf(from - 1) != BLOCKED, right = markOf(from + 1) != BLOCKED;
    if (up && left) look(from, -row_ - 1, D_COST);
    if (up) look(from, -row_, HV_COST);
    if (up && right) look(from, -row_ + 1, D_COST);
    if (left) look(from, -1, HV_COST);
    if (right) look(from, 1, HV_COST);
    if (down && left) look(from, row_ - 1, D_COST);
    if (down) look(from, row_, HV_COST);
    if (down && right) look(from, row_ + 1, D_COST);
}

inline void PathFinder::look(int from, int step, int stepCost) {
    const int place = from + step, cost = nodes_[from].cost + stepCost;
    const Mark mark = markOf(place);
    // At equal cost the way found earlier stays, and closed cells are not opened again.
    if (mark == FREE || (mark == OPEN && cost < nodes_[place].cost)) open(place, step, cost);
}

void PathFinder::open(int place, int step, int cost) {
    Node& node = nodes_[place];
    if (marks_[place] != OPEN) {
        marks_[place] = OPEN;
        node.heapIndex = static_cast<int32_t>(heap_.size());
        heap_.emplace_back();
    }
    node.step = step;
    node.cost = cost;
    Cell cell = cellAt(place);
    // At cost 20, with the goal 3 columns and 1 row away, the total is 20 + 10 * 4 = 60. A cheaper
    // way only lowers a total, so an entry never has to sink here.
    rise(node.heapIndex, {cost + HV_COST * (std::abs(cell.x - goal_.x) + std::abs(cell.y - goal_.y)), place});
}

int PathFinder::takeBest() {
    const int best = heap_[1].place;
    marks_[best] = CLOSED;
    const Open last = heap_.back();
    heap_.pop_back();
    // The last entry fills the gap at the top, unless it was itself the one taken.
    if (heap_.size() > 1) sink(last);
    return best;
}

void PathFinder::put(int index, Open entry) {
    heap_[index] = entry;
    nodes_[entry.place].heapIndex = index;
}

// Entries of equal totals do not pass each other.
void PathFinder::rise(int index, Open entry) {
    for (; index > 1 && entry.total < heap_[index / 2].total; index /= 2) put(index, heap_[index / 2]);
    put(index, entry);
}

void PathFinder::sink(Open entry) {
    const int count = static_cast<int>(heap_.size());
    int index = 1;
    for (int child = 2; child < count; child = 2 * index) {
        // Of two equal children the left one moves up, which is part of the fixed order among
        // equal ways.
        if (child + 1 < count && heap_[child + 1].total < heap_[child].total) ++child;
        if (heap_[child].total >= entry.total) break;
        put(index, heap_[child]);
        index = child;
    }
    put(index, entry);
}

}  // namespace game
