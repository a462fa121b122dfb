#pragma once
#include <string>
#include <vector>

#include "game/Pool.h"
#include "game/world/thing/CritterRef.h"
#include "stage/display/Container.h"

namespace mv {

using namespace stage;

class Critter;
class GraphicsText;

// Numbers and words that rise over a creature. The letter names a set of glyphs: R, Y, B, G or V. Several at once
// stand over each other: `popText` in the creature's record is the place of the next one.
class PopTextEffect : public Container, public game::Pooled {
public:
    PopTextEffect();
    ~PopTextEffect() override;

    static void showNumber(Critter& critter, int number, const std::string& glyphs = {});
    // Only over the player's own creature; a number other than 0 stands beside the word. What is important stays
    // longer, above all windows.
    static void showText(Critter& critter, const std::string& word, int number = 0, const std::string& glyphs = {},
                         bool important = false);

protected:
    void onMade() override;

private:
    void play(Critter& critter, const std::vector<std::string>& words, const std::string& glyphs, bool important);
    void frameScript();
    void end();

    Ref<GraphicsText> text_;
    game::CritterRef critter_;
    Point place_;  // where the creature was last seen, on the screen
    int start_ = 0, slot_ = 0, ticks_ = 0, duration_ = 0;
};

}  // namespace mv
