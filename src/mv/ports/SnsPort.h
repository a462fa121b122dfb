#pragma once
#include "game/Port.h"

namespace mv {

// The social window.
struct SnsPort : game::Port<SnsPort> {
    virtual void openTeam() {}
};

}  // namespace mv
