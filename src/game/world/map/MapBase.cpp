/*
 * Keeps one container in place for maps drawn as a single object, from the view position, the
 * scale and the centring offset. A new offset moves nothing by itself; it shows with the next
 * setViewPos.
 */
#include "game/world/map/MapBase.h"

#include "stage/base/Numbers.h"

namespace game {

void MapBase::onMade() {
    setInsideTakesPointer(false);
    iContainer = make<Container>();
    add(iContainer);
}

void MapBase::create(bool floating) {
    iFloating = floating;
    iBaseOffset = {};
    // This still centres by the grid of the previous life, so the offset is cleared after it.
    setScale(1);
    displayOffset_ = {};
}

void MapBase::setViewPos(double x, double y) {
    Point base = iFloating ? Point() : iBaseOffset;
    iContainer->setPosition(displayOffset_.x + (base.x - x) * scale_, displayOffset_.y + (base.y - y) * scale_);
}

void MapBase::setSize(int width, int height) {
    if (width == givenWidth_ && height == givenHeight_) return;
    givenWidth_ = width;
    givenHeight_ = height;
    setScale(scale_);
}

void MapBase::setScale(double scale) {
    scale_ = scale;
    iContainer->setScaleX(scale);
    iContainer->setScaleY(scale);
    canvasWidth_ = whole(givenWidth_ / scale);
    canvasHeight_ = whole(givenHeight_ / scale);
    updateDisplayOffset();
}

void MapBase::updateDisplayOffset() {
    if (canvasWidth_ == 0 || canvasHeight_ == 0) return;
    // Canvas 500 and map 400 at scale 2 give 50 map pixels, or 100 on the screen.
    auto centred = [this](int canvas, int map) { return map < canvas ? (canvas - map) / 2 * scale_ : 0; };
    displayOffset_ = {centred(canvasWidth_, pathInfo_->mapWidth()), centred(canvasHeight_, pathInfo_->mapHeight())};
}

}  // namespace game
