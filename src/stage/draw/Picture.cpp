/*
 * Keeps a composed image at the scale of its target and composes it anew only when it was
 * forgotten, its scale changed, its pixels are gone or the needed area lies outside it. paint()
 * decides this, and made() composes, filters and remembers the result; rotation and skew are left
 * to the painter.
 */
#include "stage/draw/Picture.h"

#include <cmath>

#include "stage/draw/Filtering.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Placing.h"

namespace stage {

namespace {
bool near(double a, double b) { return std::abs(a - b) <= 1e-6 * b; }
}  // namespace

void Picture::paint(Painter& painter, const Rect& box, const Filters& filters,
                    const std::function<void(MemoryPainter&)>& draw) {
    const Matrix& matrix = painter.state.matrix;
    if (box.empty() || matrix.flat()) return;
    if (!near(scaleX_, matrix.scaleX()) || !near(scaleY_, matrix.scaleY())) {
        scaleX_ = matrix.scaleX();
        scaleY_ = matrix.scaleY();
        fresh_ = false;
    }
    const Matrix toPixels{scaleX_, 0, 0, scaleY_, 0, 0};
    constexpr double large = 4 << 20, surroundings = 128;
    Rect whole = around(toPixels.apply(box)), needed = whole;
    // Above 4194304 pixels, which is 2048 by 2048 for instance, only what can be seen is needed,
    // and 128 pixels around it are composed too, so that small movements find their pixels in
    // area_.
    if (whole.width * whole.height > large || whole.width > Image::maxSide || whole.height > Image::maxSide) {
        Rect seen = around(toPixels.apply(matrix.inverse().apply(painter.visible())));
        needed = whole.intersection(seen);
        whole = whole.intersection(seen.grown(surroundings));
        if (needed.empty()) return;
    }
    Ref<Image> image = image_.get();
    if (!image || !fresh_ || needed.intersection(area_) != needed) image = made(whole, filters, draw);
    painter.image(*image, image->rect(), toPixels.inverse().apply(area_), !isUpright(matrix));
}

Ref<Image> Picture::made(const Rect& area, const Filters& filters, const std::function<void(MemoryPainter&)>& draw) {
    Ref<Image> image = image_.get();
    if (image && image->width() == area.width && image->height() == area.height)
        image->fill(image->rect(), 0);
    else
        image = make<Image>(int(area.width), int(area.height));
    {
        // The block ends this painter before the filters run, because the image gets its pixels
        // only then.
        MemoryPainter painter(image);
        painter.state.matrix = {scaleX_, 0, 0, scaleY_, -area.x, -area.y};
        draw(painter);
    }
    image->filter(scaled(filters, scaleX_, scaleY_));
    image_.set(image);
    area_ = area;
    fresh_ = true;
    return image;
}

}  // namespace stage
