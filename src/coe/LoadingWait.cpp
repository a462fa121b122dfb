#include "coe/LoadingWait.h"

#include <algorithm>

#include "core/SwfLib.h"

namespace coe {

void LoadingWait::onMade() {
    Sprite::onMade();
    spinner_ = core::SwfLib::createObject<Clip>("进度圆圈", "qie_tu");
    onRemoved();
    add(spinner_);
    draw();
    listen(Event::ADDED_TO_STAGE, {this, &LoadingWait::onAdded});
    listen(Event::REMOVED_FROM_STAGE, {this, &LoadingWait::onRemoved});
}

void LoadingWait::resizeWH(double width, double height) {
    if (width == width_ && height == height_) return;
    width_ = width;
    height_ = height;
    alpha_ = 0.1;
    draw();
}

void LoadingWait::leaveFree(const Rect& place) {
    const double left = std::clamp(place.x, 0.0, width_), top = std::clamp(place.y, 0.0, height_);
    const Rect free{left, top, std::clamp(place.right(), 0.0, width_) - left,
                    std::clamp(place.bottom(), 0.0, height_) - top};
    if (free == free_) return;
    free_ = free;
    draw();
}

void LoadingWait::draw() {
    const double below = height_ - free_.bottom(), beside = width_ - free_.right();
    graphics().clear();
    // Plain rectangles, each an area of its own, need no picture as large as the window.
    for (const Rect& side : {Rect{0, 0, width_, free_.y},
                             {0, free_.bottom(), width_, below},
                             {0, free_.y, free_.x, free_.height},
                             {free_.right(), free_.y, beside, free_.height}})
        if (!side.empty()) graphics().fill(0, alpha_).rect(side.x, side.y, side.width, side.height);
    spinner_->setPosition(width_ / 2, height_ / 2);
}

}  // namespace coe
