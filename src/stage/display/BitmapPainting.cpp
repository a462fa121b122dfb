/*
 * Paints the image directly, or through a nine-slice picture that is reused while the image's
 * version and the rounded size stay the same.
 */
#include <algorithm>
#include <cmath>

#include "stage/display/Bitmap.h"
#include "stage/draw/Painter.h"

namespace stage {

void Bitmap::paintOwn(Painter& painter) {
    if (!image_ || image_->released()) return;
    if (!grid_) return painter.image(*image_, image_->rect(), image_->rect(), smoothing_);

    constexpr double limit = 4096;  // beyond this the whole is stretched
    // A grid 5000 wide gives a picture of 4096, which the last call stretches to 5000 through
    // ownBounds().
    int width = int(std::lround(std::min(gridWidth_, limit))), height = int(std::lround(std::min(gridHeight_, limit)));
    Ref<Image> sliced = sliced_.get();
    if (!sliced || slicedVersion_ != image_->version() || sliced->width() != width || sliced->height() != height) {
        sliced = image_->nineSlice(*grid_, width, height, smoothing_);
        sliced_.set(sliced);
        slicedVersion_ = image_->version();
    }
    painter.image(*sliced, sliced->rect(), ownBounds(), smoothing_);
}

}  // namespace stage
