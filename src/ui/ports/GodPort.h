#pragma once
#include "game/Port.h"

namespace ui {

// Gods: the list, and the window of those that the player has.
struct GodPort : game::Port<GodPort> {
    virtual void showList() {}
    virtual void refreshList() {}
    // Function 19: the second window, or both away when it is shown.
    virtual void toggle() {}
};

}  // namespace ui
