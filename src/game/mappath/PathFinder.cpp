#include "game/mappath/PathFinder.h"

#include <algorithm>
#include <cstdlib>

#include "game/mappath/PathInfo.h"

namespace game {

bool PathFinder::findPath(Cell start, Cell goal, std::vector<Cell>& path, const IPathValueTest& tests) {
    if (!grid_.getPathValue(start) || !grid_.getPathValue(goal)) return false;
    tests_ = &tests;
    goal_ = goal;
    width_ = grid_.pathWidth();
    height_ = grid_.pathHeight();
    nodes_.resize(std::max(nodes_.size(), static_cast<size_t>(width_) * height_));
    open_.resize(1);
    ++search_;

    const int first = start.y * width_ + start.x, last = goal.y * width_ + goal.x;
    reach(start.x, start.y);
    open_.emplace_back();
    rise(1, {0, first});
    for (int current = -1; current != last; lookAround(current)) {
        if (open_.size() == 1) return false;
        current = takeBest();
    }

    path.clear();
    for (int cell = last; cell != first; cell = nodes_[cell].parent) path.push_back({cell % width_, cell / width_});
    std::reverse(path.begin(), path.end());
    return true;
}

PathFinder::Node& PathFinder::reach(int x, int y) {
    Node& node = nodes_[y * width_ + x];
    if (node.search != search_)
        node = {.search = search_, .free = !tests_->isBlockForPathFinder(grid_.pathData()[y][x])};
    return node;
}

// Row by row. A diagonal step needs both cells beside it, so that nobody cuts a corner.
void PathFinder::lookAround(int from) {
    const int x = from % width_, y = from / width_;
    const bool up = y > 0 && reach(x, y - 1).free, down = y + 1 < height_ && reach(x, y + 1).free;
    const bool left = x > 0 && reach(x - 1, y).free, right = x + 1 < width_ && reach(x + 1, y).free;
    if (up && left) look(from, x - 1, y - 1, D_COST);
    if (up) look(from, x, y - 1, HV_COST);
    if (up && right) look(from, x + 1, y - 1, D_COST);
    if (left) look(from, x - 1, y, HV_COST);
    if (right) look(from, x + 1, y, HV_COST);
    if (down && left) look(from, x - 1, y + 1, D_COST);
    if (down) look(from, x, y + 1, HV_COST);
    if (down && right) look(from, x + 1, y + 1, D_COST);
}

void PathFinder::look(int from, int x, int y, int stepCost) {
    Node& node = reach(x, y);
    const int cost = nodes_[from].cost + stepCost;
    if (!node.free || node.place == CLOSED || (node.place != UNSEEN && cost >= node.cost)) return;
    if (node.place == UNSEEN) {
        node.place = static_cast<int32_t>(open_.size());
        open_.emplace_back();
    }
    node.parent = from;
    node.cost = cost;
    const int estimate = HV_COST * (std::abs(x - goal_.x) + std::abs(y - goal_.y));
    rise(node.place, {cost + estimate, y * width_ + x});
}

int PathFinder::takeBest() {
    const int best = open_[1].node;
    nodes_[best].place = CLOSED;
    const Open last = open_.back();
    open_.pop_back();
    if (open_.size() > 1) sink(last);
    return best;
}

void PathFinder::put(int place, Open entry) {
    open_[place] = entry;
    nodes_[entry.node].place = place;
}

// Entries of equal totals do not pass each other.
void PathFinder::rise(int place, Open entry) {
    for (; place > 1 && entry.total < open_[place / 2].total; place /= 2) put(place, open_[place / 2]);
    put(place, entry);
}

void PathFinder::sink(Open entry) {
    const int count = static_cast<int>(open_.size());
    int place = 1;
    for (int child = 2; child < count; child = 2 * place) {
        if (child + 1 < count && open_[child + 1].total < open_[child].total) ++child;
        if (open_[child].total >= entry.total) break;
        put(place, open_[child]);
        place = child;
    }
    put(place, entry);
}

}  // namespace game
