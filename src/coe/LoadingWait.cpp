/*
 * Draws a cover with a turning circle and decides from when on it takes presses. If no pointer is
 * down when it comes on stage, it does so at once; otherwise it waits for the release. The circle
 * turns only while the cover is on stage.
 */
#include "coe/LoadingWait.h"

#include "coe/Anywhere.h"
#include "coe/fillAround.h"
#include "core/SwfLib.h"
#include "stage/input/PointerInput.h"

namespace coe {

void LoadingWait::onMade() {
    Sprite::onMade();
    spinner_ = core::SwfLib::createObject<Clip>("进度圆圈", "qie_tu");
    // Called by hand to stop the circle, since the cover is not yet on stage.
    onRemoved();
    add(spinner_);
    draw();
    listen(Event::ADDED_TO_STAGE, {this, &LoadingWait::onAdded});
    listen(Event::REMOVED_FROM_STAGE, {this, &LoadingWait::onRemoved});
}

void LoadingWait::onAdded() {
    spinner_->play();
    takePresses(!Stage::inst().pointerInput().down());
    listenAnywhere(PointerEvent::RELEASE, {this, &LoadingWait::onReleased});
}

void LoadingWait::onRemoved() {
    spinner_->stop();
    unlistenAnywhere(PointerEvent::RELEASE, {this, &LoadingWait::onReleased});
}

void LoadingWait::takePresses(bool takes) {
    setTakesPointer(takes);
    setInsideTakesPointer(takes);
}

void LoadingWait::resizeWH(double width, double height) {
    // The same size again changes nothing, so it does not darken the cover either.
    if (width == width_ && height == height_) return;
    width_ = width;
    height_ = height;
    alpha_ = 0.1;
    draw();
}

void LoadingWait::leaveFree(const Rect& place) {
    if (place == free_) return;
    free_ = place;
    draw();
}

void LoadingWait::draw() {
    fillAround(graphics().clear(), free_, {0, 0, width_, height_}, 0, alpha_);
    spinner_->setPosition(width_ / 2, height_ / 2);
}

}  // namespace coe
