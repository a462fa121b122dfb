#include "coe/LoadingWait.h"

#include "core/SwfLib.h"

namespace coe {

void LoadingWait::onMade() {
    Sprite::onMade();
    spinner_ = core::SwfLib::createObject<Clip>("进度圆圈", "qie_tu");
    onRemoved();
    add(spinner_);
    draw(0);
    listen(Event::ADDED_TO_STAGE, {this, &LoadingWait::onAdded});
    listen(Event::REMOVED_FROM_STAGE, {this, &LoadingWait::onRemoved});
}

void LoadingWait::resizeWH(double width, double height) {
    if (width == width_ && height == height_) return;
    width_ = width;
    height_ = height;
    draw(0.1);
}

void LoadingWait::draw(double alpha) {
    graphics().clear().fill(0, alpha).rect(0, 0, width_, height_);
    spinner_->setPosition(width_ / 2, height_ / 2);
}

}  // namespace coe
