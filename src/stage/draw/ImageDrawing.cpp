// What images compose: other images and display objects, in any size and place.
#include <cmath>

#include "stage/display/DisplayObject.h"
#include "stage/draw/Image.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Placing.h"

namespace stage {

namespace {
bool isWhole(double value) { return value == std::floor(value); }
}  // namespace

void Image::draw(const Image& source, const Drawing& how) {
    if (source.released() || released()) return;
    const Matrix& m = how.matrix;
    Rect target = m.apply(source.rect()).intersection(rect());
    if (how.clip) target = target.intersection(*how.clip);
    if (target.empty()) return;
    // Unscaled and on whole pixels, no painter is needed. With m.tx 3, a target starting at x 5
    // reads the source from x 2.
    bool copies = m.straight() && m.a == 1 && m.d == 1 && isWhole(m.tx) && isWhole(m.ty);
    if (copies && how.colors.plain() && how.blend == Blend::normal) {
        Rect part{target.x - m.tx, target.y - m.ty, target.width, target.height};
        return copyFrom(source, part, {target.x, target.y}, true);
    }
    MemoryPainter painter(this, target);
    painter.state.colors = how.colors;
    painter.state.blend = how.blend;
    // The mask is pushed while the painter has its initial matrix, since the clip is in this
    // image's coordinates. The pixels arrive here when the painter is destroyed at the end.
    if (how.clip) painter.pushMask(*how.clip);
    painter.imageThrough(m, source, source.rect(), how.smoothing);
}

void Image::draw(DisplayObject& object, const Drawing& how) {
    if (released()) return;
    MemoryPainter painter(this, how.clip);
    // This must come before the state is set, or how.matrix would move the clip as well.
    if (how.clip) painter.pushMask(*how.clip);
    painter.state = {how.matrix, 1, how.colors, how.blend};
    object.paintInside(painter);
}

Ref<Image> Image::resized(int width, int height) const {
    auto made = make<Image>(width, height);
    if (released() || made->released()) return made;
    made->draw(*this, {.matrix = fitting(rect(), made->rect()), .smoothing = true});
    // The new image began transparent, so drawing can't have set the flag. The source fills it
    // completely, so its flag holds here too.
    made->opaque_ = opaque_;
    return made;
}

}  // namespace stage
