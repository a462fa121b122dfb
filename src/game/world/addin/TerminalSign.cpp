/*
 * Draws the marker as a translucent black ellipse that ignores the pointer.
 */
#include "game/world/addin/TerminalSign.h"

namespace game {

void TerminalSign::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    init();
}

void TerminalSign::init() { graphics().fill(0, 0.6).ellipse(0, 0, 10, 5); }

}  // namespace game
