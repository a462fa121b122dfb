#pragma once
#include "coe/Window.h"

namespace ui {

using namespace stage;

// Lets a button repeat while it is held. A tap calls the handler once; a hold calls it after a second
// and then every half second, but not while its window waits for the server.
class PressOnHandler {
public:
    using Handler = Delegate<void(Event&)>;

    // Replaces what the control had.
    static void add(DisplayObject* control, const Handler& handler, coe::Window* window = nullptr);
};

}  // namespace ui
