#pragma once
#include "game/Pool.h"
#include "stage/base/Object.h"

namespace mv {

using namespace stage;

class Critter;

// Meditation: the creature sits in its light. `da_zuo_inst` in its record while it lasts.
class DaZuo : public Object, public game::Pooled {
public:
    static void play(Critter& critter);
    static void terminate(Critter& critter);

private:
    void begin(Critter& critter);
    void end();

    Critter* owner_ = nullptr;
};

}  // namespace mv
