#pragma once
#include "game/Port.h"

namespace game {
class Thing;
}

namespace mv {

// The tutorial and its pointers.
struct GuidePort : game::Port<GuidePort> {
    virtual void enterScene() {}
    virtual void addNPC(game::Thing* /*npc*/) {}
    // Takes away every pointer at the thing.
    virtual void hideOn(game::Thing* /*thing*/) {}
};

}  // namespace mv
