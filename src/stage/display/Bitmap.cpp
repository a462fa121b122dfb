/*
 * Shows a shared image and stays registered as its view, so that the image can report changes. A
 * setter that alters nothing returns early; the others pass changed() true where the bounds may
 * differ and false where only the look does.
 */
#include "stage/display/Bitmap.h"

#include <cmath>

namespace stage {

Bitmap::Bitmap(Ref<Image> image, bool smoothing) : image_(std::move(image)), smoothing_(smoothing) {
    if (image_) image_->addView(this);
}

Bitmap::~Bitmap() {
    if (image_) image_->removeView(this);
}

void Bitmap::setImage(Ref<Image> image) {
    if (image == image_) return;
    if (image_) image_->removeView(this);
    image_ = std::move(image);
    if (image_) image_->addView(this);
    startGrid();
    changed(true);
}

void Bitmap::imageChanged() { changed(image_->released()); }

void Bitmap::setSmoothing(bool smoothing) {
    if (smoothing == smoothing_) return;
    smoothing_ = smoothing;
    changed(false);
}

void Bitmap::setGrid(std::optional<Rect> grid) {
    if (grid == grid_) return;
    // Forgetting the size lets a later grid start from its image's size again.
    if (!grid) gridWidth_ = gridHeight_ = 0;
    grid_ = grid;
    startGrid();
    changed(true);
}

// Until it is given another, the size is that of the first image.
void Bitmap::startGrid() {
    if (!grid_ || !image_ || gridWidth_ != 0 || gridHeight_ != 0) return;
    gridWidth_ = image_->width();
    gridHeight_ = image_->height();
}

void Bitmap::setWidth(double width) {
    if (!grid_) return DisplayObject::setWidth(width);
    // The scale is divided out: at a scaleX of -2, a width of 100 makes the grid 50 wide.
    resizeGrid(gridWidth_, width / std::abs(scaleX()));
}

void Bitmap::setHeight(double height) {
    if (!grid_) return DisplayObject::setHeight(height);
    resizeGrid(gridHeight_, height / std::abs(scaleY()));
}

void Bitmap::resizeGrid(double& side, double size) {
    // A scale of 0 makes the quotient infinite or NaN, which is refused here.
    if (!std::isfinite(size) || size < 0 || size == side) return;
    side = size;
    changed(true);
}

Rect Bitmap::ownBounds() const {
    if (!image_ || image_->released()) return {};
    return grid_ ? Rect{0, 0, gridWidth_, gridHeight_} : image_->rect();
}

}  // namespace stage
