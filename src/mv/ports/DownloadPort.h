#pragma once
#include "game/Port.h"

namespace mv {

// The deferred resource pack, without which some scenes can't be entered.
struct DownloadPort : game::Port<DownloadPort> {
    // Asks whether to fetch it now.
    virtual void open() {}
};

}  // namespace mv
