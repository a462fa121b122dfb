#pragma once
#include "game/Pool.h"
#include "game/utils/Cell.h"
#include "game/world/thing/FastMoving.h"

namespace game {
class Env;
}

namespace mv {

using namespace stage;

class Critter;

// A leap to a cell, be it on another layer.
class QingGong : public Object, public game::Pooled, public game::FastMoving {
public:
    // The rider mounts when it lands. Critter sets it.
    bool iRideOnAtEnd = false;

    // The cell is one of `destination`, or without it of the creature's own layer.
    static void play(Critter& critter, game::Cell cell, game::Env* destination = nullptr);

    game::Cell finalPoint() const override;
    void dispose() override;
};

}  // namespace mv
