#pragma once
#include <optional>

#include "game/utils/Cell.h"
#include "stage/base/Delegate.h"
#include "stage/loop/SystemTimer.h"

namespace ui {

using namespace stage;
using game::Cell;

// The frame that wanders over a board of prizes: at random for so many steps at least, and on until it shares a row
// or a column with the cell that the server chose; then straight to that one. Cells are numbered row by row.
class BoardWalk : public Object {
public:
    struct Rules {
        int columns, rows;
        int leastSteps;
        // Where the frame is taken to have come from after a step towards the chosen cell; -1 is as before it.
        int cameFromAtAim = -1;
    };
    // `moved` after each step, `ended` on the chosen cell.
    BoardWalk(Rules rules, Delegate<void()> moved, Delegate<void()> ended)
        : rules_(rules), moved_(std::move(moved)), ended_(std::move(ended)) {}

    void start();
    void stop();
    bool running() const { return timer_->running(); }
    // Where the server wants it; false for what is no cell of the board.
    bool aim(int index);
    bool aimed() const { return target_.has_value(); }
    // A newly dealt board: the walk counts its steps anew.
    void placeAt(Cell cell);
    Cell cell() const { return cell_; }

protected:
    void onMade() override;

private:
    void step();
    int wanderingDirection() const;
    bool leaves(int direction) const;
    std::optional<int> cornerDirection(int ahead) const;

    const Rules rules_;
    const Delegate<void()> moved_, ended_;
    Ref<SystemTimer> timer_;
    Cell cell_{0, 0};
    std::optional<Cell> target_;
    int steps_ = 0, cameFrom_ = 0;
};

}  // namespace ui
