/*
 * Decides when the stage is painted. redrawSoon() sets a timer that ends in draw(), and draw()
 * stops that timer first, so a direct call takes the place of a waiting one.
 */
#include <algorithm>

#include "stage/display/Changes.h"
#include "stage/display/Stage.h"
#include "stage/draw/KeptImage.h"
#include "stage/draw/Screen.h"
#include "stage/loop/Clock.h"
#include "stage/loop/SystemTimer.h"

namespace stage {

bool Stage::outdated() const { return screen_ && changedAt_ > drawnAt_ && screen_->seen(); }

bool Stage::draw() {
    if (redraw_) redraw_->stop();
    if (!outdated()) return false;
    drawnAt_ = Changes::captured();
    lastDraw_ = Clock::running();
    paint(screen_->begin(color_));
    screen_->end();
    KeptImage::letGo();
    return true;
}

void Stage::redrawSoon() {
    constexpr double shortest = 1000.0 / 60;
    if (!outdated()) return;
    if (!redraw_) redraw_ = make<SystemTimer>(0, Delegate<void()>(this, &Stage::redraw));
    if (redraw_->running()) return;
    // If the last drawing began 10 ms ago, this waits about 6.7 ms; after 17 ms or more it waits
    // 0.
    redraw_->setPeriod(std::max(0.0, lastDraw_ + shortest - Clock::running()));
    redraw_->start();
}

void Stage::redraw() { draw(); }

}  // namespace stage
