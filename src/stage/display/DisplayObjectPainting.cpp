// How display objects and their children are drawn.
#include "stage/display/Changes.h"
#include "stage/display/Container.h"
#include "stage/display/Extras.h"
#include "stage/draw/Filtering.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Placing.h"

namespace stage {

void DisplayObject::paint(Painter& painter) {
    if (!visible_ || alpha_ <= 0) return;
    const Painter::State before = painter.state;
    Painter::State& state = painter.state;
    state.matrix = matrix_.then(before.matrix);
    state.alpha *= alpha_;
    if (extras_) {
        state.colors = extras_->colors.then(before.colors);
        if (extras_->blend != Blend::normal) state.blend = extras_->blend;
    }
    paintInside(painter);
    state = before;
}

void DisplayObject::paintInside(Painter& painter) {
    double reach = extras_ ? reachOf(extras_->filters) : 0;
    // Lines may be moved onto whole pixels, a little beyond the box.
    Rect box = bounds().empty() ? Rect() : bounds().grown(reach + 1);
    if (painter.state.matrix.apply(box).intersection(painter.visible()).empty()) return;
    if (!needsPicture(painter.state.matrix, painter.state.blend)) return paintMasked(painter);

    Extras& kept = extras();
    if (changedAt_ > kept.picturedAt) {
        kept.picturedAt = Changes::captured();
        kept.picture.forget();
    }
    kept.picture.paint(painter, box, kept.filters, [this](Painter& inner) { paintMasked(inner); });
}

void DisplayObject::paintMasked(Painter& painter) {
    if (mask()) painter.pushMask(*mask());
    paintContent(painter);
    if (mask()) painter.popMask();
}

bool DisplayObject::needsPicture(const Matrix& matrix, Blend blend) const {
    if (extras_ && (extras_->cached || !extras_->filters.empty())) return true;
    // Screens clip to upright rectangles only.
    if (mask() && !isUpright(matrix)) return true;
    // What lies on top of each other is blended with the ground as one.
    return blend != Blend::normal && drawsSeveral();
}

bool Container::drawsSeveral() const { return count() > (ownBounds().empty() ? 1 : 0); }

void Container::paintContent(Painter& painter) {
    paintOwn(painter);
    const Matrix& matrix = painter.state.matrix;
    bool choosing = !boxes_.empty() && !matrix.flat();
    Rect seen = choosing ? matrix.inverse().apply(painter.visible().grown(1)) : Rect();
    for (size_t i = 0; i < children_.size(); ++i) {
        // Filters may reach beyond the box.
        if (choosing && !children_[i]->extras_ && boxes_[i].intersection(seen).empty()) continue;
        children_[i]->paint(painter);
    }
}

}  // namespace stage
