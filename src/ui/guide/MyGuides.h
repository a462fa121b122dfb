#pragma once
#include <string>

#include "game/world/thing/Thing.h"

namespace ui {

using namespace stage;

// When the tutorial points at what, as the world and the server tell of it. Screens place their own pointers.
class MyGuides {
public:
    static void enterScene();
    static void fubenCompleted();
    // What was still to be pointed at was for a role that was left.
    static void forget();
    // No hint follows from these.
    static void addNPC(game::Thing* /*npc*/) {}
    static void taskCompleted(const std::string& /*quest*/) {}

private:
    static void pointAtBot();
    static void pointAtExit();
    static void checkIdle();
    static inline bool idleHintShown_ = false;
};

}  // namespace ui
