// What images compose: other images and display objects, in any size and place.
#include <cmath>

#include "stage/display/DisplayObject.h"
#include "stage/draw/Image.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Placing.h"

namespace stage {

namespace {
bool isWhole(double value) { return value == std::floor(value); }

// The edges of three columns or rows, the middle one as wide as the rest allows.
struct Edges {
    double at[4];
};
Edges edgesFor(double size, double first, double last) {
    // Too small for both corners: they share the room.
    if (first + last > size) {
        first = std::round(size * first / (first + last));
        last = size - first;
    }
    return {{0, first, size - last, size}};
}
}  // namespace

void Image::draw(const Image& source, const Drawing& how) {
    if (source.released() || released()) return;
    const Matrix& m = how.matrix;
    Rect target = m.apply(source.rect()).intersection(rect());
    if (how.clip) target = target.intersection(*how.clip);
    if (target.empty()) return;
    bool copies = m.straight() && m.a == 1 && m.d == 1 && isWhole(m.tx) && isWhole(m.ty);
    if (copies && how.colors.plain() && how.blend == Blend::normal) {
        Rect part{target.x - m.tx, target.y - m.ty, target.width, target.height};
        return copyFrom(source, part, {target.x, target.y}, true);
    }
    MemoryPainter painter(this, target);
    painter.state.colors = how.colors;
    painter.state.blend = how.blend;
    if (how.clip) painter.pushMask(*how.clip);
    painter.imageThrough(m, source, source.rect(), how.smoothing);
}

void Image::draw(DisplayObject& object, const Drawing& how) {
    if (released()) return;
    MemoryPainter painter(this, how.clip);
    if (how.clip) painter.pushMask(*how.clip);
    painter.state = {how.matrix, 1, how.colors, how.blend};
    object.paintInside(painter);
}

Ref<Image> Image::nineSlice(const Rect& grid, int width, int height, bool smoothing) const {
    auto made = make<Image>(width, height);
    Rect middle = grid.intersection(rect());
    if (made->released() || middle.empty()) return made;
    double right = width_ - middle.right(), bottom = height_ - middle.bottom();
    const Edges fromX = {{0, middle.x, middle.right(), double(width_)}}, toX = edgesFor(width, middle.x, right);
    const Edges fromY = {{0, middle.y, middle.bottom(), double(height_)}}, toY = edgesFor(height, middle.y, bottom);
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            auto cell = [&](const Edges& x, const Edges& y) {
                return Rect{x.at[column], y.at[row], x.at[column + 1] - x.at[column], y.at[row + 1] - y.at[row]};
            };
            Rect from = cell(fromX, fromY), to = cell(toX, toY);
            if (!from.empty() && !to.empty()) made->draw(*this, {fitting(from, to), to, smoothing});
        }
    }
    return made;
}

Ref<Image> Image::resized(int width, int height) const {
    auto made = make<Image>(width, height);
    if (released() || made->released()) return made;
    made->draw(*this, {.matrix = fitting(rect(), made->rect()), .smoothing = true});
    made->opaque_ = opaque_;
    return made;
}

}  // namespace stage
