#pragma once
#include <string>

namespace mv {

class Critter;

// Fishing: the creature sits and faces the nearest fishing spot. `diao_yu_inst` in its record while it lasts.
class DiaoYu {
public:
    static void play(Critter& critter);
    static void terminate(Critter& critter);
    // What the server says of the player's own fishing.
    static void playText(const std::string& text);
};

}  // namespace mv
