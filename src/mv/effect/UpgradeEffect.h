/*
 * Declares one stateless call that shows the upgrade of a creature.
 */
#pragma once

namespace mv {

class Critter;

class UpgradeEffect {
public:
    static void play(Critter& critter);
};

}  // namespace mv
