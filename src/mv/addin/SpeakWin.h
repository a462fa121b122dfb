#pragma once
#include <string>

namespace mv {

class Critter;

// The speech bubble over a creature, one for each.
class SpeakWin {
public:
    static void speak(Critter& critter, const std::string& text, int seconds);
};

}  // namespace mv
