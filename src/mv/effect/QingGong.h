#pragma once
#include "game/Pool.h"
#include "game/utils/Cell.h"
#include "game/world/thing/FastMoving.h"
#include "stage/display/Geometry.h"

namespace game {
class Env;
}

namespace mv {

using namespace stage;

class Critter;

// A leap to a cell, be it on another layer. However it ends, the creature then stands on that cell.
class QingGong : public Object, public game::Pooled, public game::FastMoving {
public:
    static constexpr int SPEED = 48;

    // The rider mounts when it lands. Critter sets it.
    bool iRideOnAtEnd = false;

    // The cell is one of `destination`, or without it of the creature's own layer.
    static void play(Critter& critter, game::Cell cell, game::Env* destination = nullptr);

    game::Cell finalPoint() const override { return landing_; }
    void dispose() override;

private:
    void begin(Critter& critter, game::Cell cell, game::Env* destination);
    void walkScript();
    void release(Critter& critter);

    Ref<Critter> critter_;         // null once it has ended
    game::Cell landing_, target_;  // in the creature's layer, and in the one where it lands
    game::Env* destination_ = nullptr;
    Point start_, way_;
    int iTime = 0, ticks_ = 0;  // of the walk timer
    bool rises_ = false;
};

}  // namespace mv
