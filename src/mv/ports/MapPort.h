#pragma once
#include "game/Port.h"

namespace mv {

// The map window.
struct MapPort : game::Port<MapPort> {
    virtual void onMapMoved() {}
    virtual void notifyNPCListUpdated() {}
};

}  // namespace mv
