/*
 * Uses the given position only if the game's screen has exactly the initial width and height, and
 * centres the window otherwise.
 */
#include "coe/placeOnReference.h"

#include "coe/Window.h"
#include "core/ports/GamePort.h"

namespace coe {

void placeOnReference(Window& window, double x, double y) {
    core::GamePort& game = core::GamePort::inst();
    const bool fits =
        game.screenWidth() == CoeConfig::INIT_SCREEN_WIDTH && game.screenHeight() == CoeConfig::INIT_SCREEN_HEIGHT;
    fits ? window.setXY(x, y) : window.setCenterPosition();
}

}  // namespace coe
