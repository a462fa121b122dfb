#pragma once
#include "game/world/thing/Thing.h"

namespace ui {

using namespace stage;

// When the tutorial points at what.
class MyGuides {
public:
    static void enterScene();
    static void addNPC(game::Thing* npc);
    static void fubenCompleted();
};

}  // namespace ui
