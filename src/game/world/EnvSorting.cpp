/*
 * Puts a layer's children in depth order. frameScript() decides on which ticks to sort, and
 * whether to take all things or just those near the player; sort() gives each candidate a weight,
 * stops if they are in order already, and otherwise hands the container a new order of child
 * indices.
 */
#include <algorithm>
#include <numeric>

#include "game/world/Env.h"
#include "game/world/addin/TerminalSign.h"
#include "game/world/thing/Thing.h"

namespace game {

namespace {

constexpr int nearPlayer = 300;  // pixels
// What lies on one line keeps its order.
constexpr double weightOfPlace = 10;

}  // namespace

void Env::frameScript() {
    int tick = ticks_++;
    if (tick % cfg_sortIntervalByFrame != 0) return;
    // With the defaults, a change flagged before tick 7 is sorted at tick 12, and everything is
    // sorted at ticks 0 and 120 even without a flag.
    bool all = tick % cfg_sortAllIntervalByFrame == 0;
    if (!iDepthChanged && !all) return;
    iDepthChanged = false;
    sort(all);
}

// Only what is sorted changes places, and only among its own.
void Env::sort(bool all) {
    sorted_.clear();
    for (int i = 0; i < count(); ++i) {
        DisplayObject* child = at(i);
        if (auto* thing = dynamic_cast<Thing*>(child)) {
            double weight = thing->sortWeight();
            // A weight of 0 keeps a thing out of the sorting.
            if (weight != 0 && (all || thing->iDistToPlayer <= nearPlayer))
                sorted_.push_back({weight + weightOfPlace * i, i});
        } else if (dynamic_cast<TerminalSign*>(child)) {
            sorted_.push_back({child->y() * 1000 + weightOfPlace * i, i});
        }
    }
    auto lower = [](const Sorted& a, const Sorted& b) {
        return a.weight != b.weight ? a.weight < b.weight : a.index < b.index;
    };
    if (std::is_sorted(sorted_.begin(), sorted_.end(), lower)) return;

    order_.resize(count());
    std::iota(order_.begin(), order_.end(), 0);
    places_.clear();
    for (const Sorted& each : sorted_) places_.push_back(each.index);
    std::sort(sorted_.begin(), sorted_.end(), lower);
    // If children 1, 3 and 4 sort as 4, 1, 3, the whole order becomes 0, 4, 2, 1, 3.
    for (size_t i = 0; i < places_.size(); ++i) order_[places_[i]] = sorted_[i].index;
    reorder(order_);
}

}  // namespace game
