/*
 * Slides the two bars in and out with a timer that moves one shared counter towards 80 or 0, from
 * which place() derives both positions.
 */
#include "app/WideScreen.h"

#include <algorithm>

#include "app/Game.h"
#include "game/Timers.h"

namespace app {

using game::Timers;

void WideScreen::setOn(bool on) {
    if (on == iOn) return;
    iOn = on;
    if (on)
        for (const Ref<Sprite>& bar : {iBorderTop, iBorderBottom}) Game::inst().add(bar);
    Timers::inst().add(1, 0, {this, &WideScreen::step});
}

void WideScreen::step() {
    // Sliding in gives 15, 30, 45, 60, 75, 80. The clamp shortens the last step, so the end value
    // is met exactly and the timer stops. Turning round midway simply continues from the current
    // value.
    iCounter = std::clamp(iCounter + (iOn ? ANI_STEP : -ANI_STEP), 0, WIDE_SCREEN_BORDER_HEIGHT);
    if (iCounter == (iOn ? WIDE_SCREEN_BORDER_HEIGHT : 0)) Timers::inst().remove({this, &WideScreen::step});
    if (iCounter == 0)
        for (const Ref<Sprite>& bar : {iBorderTop, iBorderBottom}) bar->removeFromParent();
    place();
}

void WideScreen::onResize() {
    for (const Ref<Sprite>& bar : {iBorderTop, iBorderBottom})
        bar->graphics().clear().fill(0).rect(0, 0, Game::inst().screenWidth(), WIDE_SCREEN_BORDER_HEIGHT).endFill();
    place();
}

void WideScreen::place() {
    iBorderTop->setY(iCounter - WIDE_SCREEN_BORDER_HEIGHT);
    iBorderBottom->setY(Game::inst().screenHeight() - iCounter);
}

}  // namespace app
