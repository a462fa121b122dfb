#pragma once
#include <string>

namespace mv {

class Critter;

// Numbers and words that rise over a creature. The letter names a set of glyphs: R, Y, B, G or V.
class PopTextEffect {
public:
    static void showNumber(Critter& critter, int number, const std::string& glyphs = {});
    // Only over the player's own creature; a number other than 0 stands beside the word.
    static void showText(Critter& critter, const std::string& word, int number = 0, const std::string& glyphs = {},
                         bool important = false);
};

}  // namespace mv
