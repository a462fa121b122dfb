/*
 * Lets the pointer pass through the bar, then calls init().
 */
#include "game/world/addin/HpBar.h"

namespace game {

void HpBar::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    init();
}

}  // namespace game
