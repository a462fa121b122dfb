#pragma once
#include "game/world/addin/Label.h"

namespace mv {

// Names and titles in the game's font, with room for a line each.
class LabelImpl : public game::Label {
public:
    // Nobody shows the name of who had the creature before.
    void create() override;

protected:
    void staticInit() override;
};

}  // namespace mv
