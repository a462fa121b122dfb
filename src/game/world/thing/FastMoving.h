#pragma once
#include "game/utils/Cell.h"

namespace game {

// A move that takes a creature over for a while: a knock-back, a leap. The creature only points to it, so
// it must tell the creature when it ends by itself (terminateFastMoving with `silent`).
class FastMoving {
public:
    // Where the creature will stand; for the server it stands there already.
    virtual Cell finalPoint() const = 0;
    // The creature cuts the move short.
    virtual void dispose() = 0;
    // The creature was hit: what a knock-back waits for.
    virtual void onHit() {}

protected:
    ~FastMoving() = default;
};

}  // namespace game
