#pragma once
#include "game/Port.h"
#include "game/utils/Cell.h"

namespace mv {

// Treasure hunting and the setup of auto-play.
struct PlayPort : game::Port<PlayPort> {
    virtual void toggleTanBao() {}
    // The window's handlers stand from its creation on.
    virtual void createTanBao() {}
    // The player chooses a cell for a treasure.
    virtual void cancelPicking() {}
    virtual void completePicking(game::Cell) {}

    virtual void toggleBotSetup() {}
    virtual void hideBotSetup() {}
};

}  // namespace mv
