/*
 * Moves a cell over the board by one step per timer tick and reports each move. Until enough steps
 * are done and the target lies in the same row or column, the direction is drawn at random, with
 * rules for edges and corners; after that each tick goes one cell nearer.
 */
#include "ui/BoardWalk.h"

#include "stage/loop/Clock.h"

namespace ui {

namespace {

constexpr double interval = 50;  // milliseconds
enum Direction { left, up, right, down, directions };
constexpr Cell ways[] = {{-1, 0}, {0, -1}, {1, 0}, {0, 1}};

constexpr int opposite(int direction) { return (direction + 2) % directions; }
// Directions are numbered clockwise, which this arithmetic relies on. Adding the count keeps the
// sum from going negative: left (0) turned by -1 gives 3, down.
constexpr int turned(int direction, int quarters) { return (direction + quarters + directions) % directions; }
constexpr int towards(int from, int to) { return (to > from) - (to < from); }

}  // namespace

void BoardWalk::onMade() { timer_ = make<SystemTimer>(interval, Delegate<void()>{this, &BoardWalk::step}); }

void BoardWalk::start() {
    steps_ = 0;
    target_.reset();
    timer_->start();
}

void BoardWalk::stop() { timer_->stop(); }

bool BoardWalk::aim(int index) {
    if (index < 0 || index >= rules_.columns * rules_.rows) return false;
    target_ = Cell{index % rules_.columns, index / rules_.columns};
    return true;
}

void BoardWalk::placeAt(Cell cell) {
    cell_ = cell;
    steps_ = 0;
    moved_();
}

void BoardWalk::step() {
    // Without a target it wanders on, however many steps are done. Once row or column is shared it
    // stays so for this target, as towards() gives 0 for the equal coordinate.
    const bool sees = target_ && (cell_.x == target_->x || cell_.y == target_->y);
    if (steps_ < rules_.leastSteps || !sees) {
        const int direction = wanderingDirection();
        ++steps_;
        cell_ = {cell_.x + ways[direction].x, cell_.y + ways[direction].y};
        cameFrom_ = opposite(direction);
        return moved_();
    }
    if (rules_.cameFromAtAim >= 0) cameFrom_ = rules_.cameFromAtAim;
    if (cell_ == *target_) {
        // Stopped before the callback, so that this may start the next walk. It comes one tick
        // after the move onto the target.
        stop();
        return ended_();
    }
    cell_.x += towards(cell_.x, target_->x);
    cell_.y += towards(cell_.y, target_->y);
    moved_();
}

bool BoardWalk::leaves(int direction) const {
    const int x = cell_.x + ways[direction].x, y = cell_.y + ways[direction].y;
    return x < 0 || y < 0 || x >= rules_.columns || y >= rules_.rows;
}

// In a corner there is one way to go on.
std::optional<int> BoardWalk::cornerDirection(int ahead) const {
    const bool atLeft = leaves(left), atTop = leaves(up);
    if (!(atLeft || leaves(right)) || !(atTop || leaves(down))) return {};
    const int alongRow = atLeft ? right : left, alongColumn = atTop ? down : up;
    if (ahead == opposite(alongRow)) return alongColumn;
    // Who was put there and faces elsewhere goes along the row, but for the lower left.
    return atLeft && !atTop && ahead != down ? alongColumn : alongRow;
}

int BoardWalk::wanderingDirection() const {
    constexpr int percent = 100, straightAbove = 20, leftAbove = 10;
    const int ahead = opposite(cameFrom_);
    const int drawn = Chance::between(0, percent - 1);
    if (const std::optional<int> only = cornerDirection(ahead)) return *only;
    // Of the draws 0 to 99, 21 to 99 go straight on, 11 to 20 turn left and 0 to 10 turn right.
    const int direction = drawn > straightAbove ? ahead : turned(ahead, drawn > leftAbove ? -1 : 1);
    if (!leaves(direction)) return direction;
    // Along the edge, not back.
    int choices[2] = {}, count = 0;
    // The blocked direction is ahead or to a side and so differs from cameFrom_, which leaves
    // exactly two to draw from.
    for (int other = 0; other < directions && count < 2; ++other)
        if (other != direction && other != cameFrom_) choices[count++] = other;
    return choices[Chance::between(0, 1)];
}

}  // namespace ui
