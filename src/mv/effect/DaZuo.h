#pragma once
namespace mv {

class Critter;

// Meditation: the creature sits in its light. `da_zuo_inst` in its record while it lasts.
class DaZuo {
public:
    static void play(Critter& critter);
    static void terminate(Critter& critter);
};

}  // namespace mv
