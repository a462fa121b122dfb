#pragma once
#include "game/world/addin/Label.h"

namespace mv {

// Names and titles in the game's font, with room for a line each.
class LabelImpl : public game::Label {
protected:
    void staticInit() override;
};

}  // namespace mv
