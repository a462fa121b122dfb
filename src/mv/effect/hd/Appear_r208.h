#pragma once

namespace mv {

class Critter;

// The giant crab bursts into view.
class Appear_r208 {
public:
    static void show(Critter& critter);
};

}  // namespace mv
