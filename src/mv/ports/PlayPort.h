#pragma once
#include "game/Port.h"
#include "game/utils/Cell.h"

namespace mv {

// Treasure hunting and the setup of auto-play.
struct PlayPort : game::Port<PlayPort> {
    // The player chooses a cell for a treasure.
    virtual void cancelPicking() {}
    virtual void completePicking(game::Cell) {}

    virtual void hideBotSetup() {}
};

}  // namespace mv
