/*
 * Draws into an image with cairo. The constructor copies the wanted part of the image into a
 * premultiplied cairo surface, drawing changes only that surface, and the destructor writes the
 * result back and tells the views. Until then the image shows nothing of it. Images and rectangles
 * set a cairo source and end in fillShape(), which applies the blend; the state's colours and
 * alpha are worked into the source before. Masks are kept twice: as cairo's clip, which is exact,
 * and as boxes in masks_, which spare work that can't be seen.
 */
#include "stage/draw/MemoryPainter.h"

#include <cairo.h>

#include <cmath>

#include "stage/base/Error.h"
#include "stage/draw/Pixels.h"
#include "stage/draw/Placing.h"

namespace stage {

namespace {
uint32_t* rowOf(cairo_surface_t* surface, int y) {
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                       ptrdiff_t(y) * cairo_image_surface_get_stride(surface));
}

cairo_surface_t* makeSurface(int width, int height) {
    cairo_surface_t* made = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    // Cairo reports failure by a surface in an error state, not by null, and that one too has to
    // be destroyed.
    if (cairo_surface_status(made) != CAIRO_STATUS_SUCCESS) {
        cairo_surface_destroy(made);
        throw Error("no memory to draw in");
    }
    return made;
}

cairo_operator_t operatorFor(Blend blend) {
    switch (blend) {
        case Blend::normal:
            return CAIRO_OPERATOR_OVER;
        case Blend::add:
            return CAIRO_OPERATOR_ADD;
        case Blend::multiply:
            return CAIRO_OPERATOR_MULTIPLY;
        case Blend::screen:
            return CAIRO_OPERATOR_SCREEN;
    }
    return CAIRO_OPERATOR_OVER;
}

// Cairo's fields come in the order xx, yx, xy, yy, x0, y0.
cairo_matrix_t cairoMatrix(const Matrix& m) { return {m.a, m.b, m.c, m.d, m.tx, m.ty}; }
}  // namespace

void MemoryPainter::Free::operator()(cairo_t* cairo) const { cairo_destroy(cairo); }
void MemoryPainter::Free::operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }

MemoryPainter::MemoryPainter(const Ref<Image>& target, std::optional<Rect> part) : target_(target) {
    Rect area = part ? around(*part).intersection(target->rect()) : target->rect();
    left_ = int(area.x), top_ = int(area.y), width_ = int(area.width), height_ = int(area.height);
    // The first box is the whole area and stays to the end; later masks are cut to it.
    masks_.push_back(area);
    surface_.reset(makeSurface(width_, height_));
    // The const reference picks the const pixels(); the other one would clear the opaque flag.
    const Image& before = *target;
    for (int y = 0; y < height_; ++y) {
        const uint32_t* in = before.pixels() + ptrdiff_t(top_ + y) * before.stride() + left_;
        std::transform(in, in + width_, rowOf(surface_.get(), y), pixels::premultiplied);
    }
    // Cairo must be told that its memory was written directly.
    cairo_surface_mark_dirty(surface_.get());
    // Drawing uses the coordinates of the whole image. With left_ 30, x 35 lands in column 5 of
    // the surface.
    cairo_surface_set_device_offset(surface_.get(), -left_, -top_);
    cairo_.reset(cairo_create(surface_.get()));
}

MemoryPainter::~MemoryPainter() {
    cairo_.reset();
    // The image may have been released while it was drawn on; then there is nowhere to write to.
    if (target_->released() || width_ == 0) return;
    cairo_surface_flush(surface_.get());
    // Read before pixels(), which clears the flag.
    bool opaque = target_->opaque();  // and drawing over it leaves it so
    uint32_t* pixels = target_->pixels();
    for (int y = 0; y < height_; ++y) {
        const uint32_t* in = rowOf(surface_.get(), y);
        uint32_t* out = pixels + ptrdiff_t(top_ + y) * target_->stride() + left_;
        // Multiplying by alpha loses colour: at alpha 1 a channel can only be 0 or 1 afterwards.
        // Pixels that still match are therefore left alone and keep their exact colour.
        for (int x = 0; x < width_; ++x)
            if (in[x] != pixels::premultiplied(out[x])) out[x] = pixels::straight(in[x]);
    }
    target_->setOpaque(opaque);
    target_->touched();
}

void MemoryPainter::image(const Image& image, const Rect& part, const Rect& to, bool smoothing) {
    if (part.empty() || to.empty()) return;
    Matrix matrix = fitting(part, to).then(state.matrix);
    // The matrix is made from the whole part, so what is cut off here doesn't stretch the rest.
    Rect shown = part.intersection(image.rect());
    if (isUpright(matrix) && !shown.empty()) {
        // Mirrored sides come out of the matrix with their signs.
        Rect box = onPixels(matrix.apply(shown));
        Matrix fitted = fitting(shown, box);
        // The box has no direction, so a mirrored side is turned round within it. With shown.x 5,
        // width 10 and a box from 20 to 40, a is -2 and tx is 50: x 5 goes to 40 and x 15 to 20.
        if (matrix.a < 0) fitted.a = -fitted.a, fitted.tx = box.right() - shown.x * fitted.a;
        if (matrix.d < 0) fitted.d = -fitted.d, fitted.ty = box.bottom() - shown.y * fitted.d;
        matrix = fitted;
    }
    imageThrough(matrix, image, shown, smoothing || !isUpright(matrix));
}

void MemoryPainter::imageThrough(const Matrix& matrix, const Image& image, const Rect& part, bool smoothing) {
    Rect shown = part.intersection(image.rect());
    Rect target = matrix.apply(shown).intersection(visible());
    // A flat matrix has no inverse, so this must come before the next step.
    if (shown.empty() || target.empty() || state.alpha <= 0 || matrix.flat()) return;

    // Only what can be seen is taken over, with the pixels around it that smoothing looks at.
    Matrix back = matrix.inverse();
    // The inverse's scale is the number of image pixels per drawn pixel. At half size it is 2, and
    // 6 pixels around are taken.
    double reach = 2 + 2 * std::max(back.scaleX(), back.scaleY());
    // Pixels beyond the part are left out even where smoothing would reach them, so nothing next
    // to it in the image shows at its rim.
    Rect taken = around(back.apply(target).grown(reach)).intersection(around(shown)).intersection(image.rect());
    ColorTransform colors = state.colors;
    // Alpha and its offset are both scaled, so the painter's alpha applies to the final result. A
    // painter that is partly transparent thus never counts as plain.
    colors.alpha *= state.alpha;
    colors.alphaOffset *= state.alpha;
    bool plain = colors.plain();
    std::unique_ptr<cairo_surface_t, Free> source(makeSurface(int(taken.width), int(taken.height)));
    for (int y = 0; y < int(taken.height); ++y) {
        const uint32_t* in = image.pixels() + (ptrdiff_t(taken.y) + y) * image.stride() + int(taken.x);
        uint32_t* out = rowOf(source.get(), y);
        if (plain)
            std::transform(in, in + int(taken.width), out, pixels::premultiplied);
        else
            std::transform(in, in + int(taken.width), out,
                           [&](uint32_t pixel) { return pixels::premultiplied(pixels::transformed(pixel, colors)); });
    }
    cairo_surface_mark_dirty(source.get());

    cairo_t* cairo = cairo_.get();
    cairo_set_source_surface(cairo, source.get(), 0, 0);
    cairo_pattern_t* pattern = cairo_get_source(cairo);
    // A pattern's matrix leads from the drawing to the source, hence the inverse. The shift is
    // there because column taken.x of the image is column 0 of the source.
    cairo_matrix_t toSource = cairoMatrix(back.then({1, 0, 0, 1, -taken.x, -taken.y}));
    cairo_pattern_set_matrix(pattern, &toSource);
    // Beyond its border the source repeats its last pixels; otherwise smoothing would mix
    // transparency into the edges.
    cairo_pattern_set_extend(pattern, CAIRO_EXTEND_PAD);
    cairo_pattern_set_filter(pattern, smoothing ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST);
    fillShape(shown, matrix, smoothing || !isUpright(matrix));
}

void MemoryPainter::rectangle(const Rect& rect, uint32_t color, double alpha) {
    if (rect.empty()) return;
    // The colour's own top byte is ignored, as alpha carries the transparency. What the colour
    // transform makes of full alpha is multiplied in: 0.5 under a state of 0.5 gives 0.25.
    uint32_t shown = pixels::transformed(color | 0xFF000000, state.colors);
    alpha *= state.alpha * pixels::alphaOf(shown) / 255;
    cairo_set_source_rgba(cairo_.get(), pixels::redOf(shown) / 255.0, pixels::greenOf(shown) / 255.0,
                          pixels::blueOf(shown) / 255.0, alpha);
    // Upright rectangles are put on whole pixels and need no smooth edges. Their box is already in
    // the image's coordinates, so the matrix is the identity.
    if (isUpright(state.matrix))
        fillShape(onPixels(state.matrix.apply(rect)), {}, false);
    else
        fillShape(rect, state.matrix, true);
}

void MemoryPainter::fillShape(const Rect& rect, const Matrix& matrix, bool smoothEdges) {
    cairo_t* cairo = cairo_.get();
    cairo_matrix_t place = cairoMatrix(matrix);
    // Operator, antialiasing and matrix last for this one shape. The source was locked to its
    // place when it was set, so the transform below moves only the shape.
    cairo_save(cairo);
    cairo_set_operator(cairo, operatorFor(state.blend));
    cairo_set_antialias(cairo, smoothEdges ? CAIRO_ANTIALIAS_DEFAULT : CAIRO_ANTIALIAS_NONE);
    cairo_transform(cairo, &place);
    cairo_rectangle(cairo, rect.x, rect.y, rect.width, rect.height);
    cairo_fill(cairo);
    cairo_restore(cairo);
}

void MemoryPainter::pushMask(const Rect& rect) {
    cairo_t* cairo = cairo_.get();
    // Belongs to the restore in popMask(), so each push needs its pop, in reverse order.
    cairo_save(cairo);
    Rect box = state.matrix.apply(rect);
    if (isUpright(state.matrix)) {
        box = onPixels(box);
        cairo_rectangle(cairo, box.x, box.y, box.width, box.height);
    } else {
        cairo_matrix_t place = cairoMatrix(state.matrix), before;
        cairo_get_matrix(cairo, &before);
        cairo_transform(cairo, &place);
        cairo_rectangle(cairo, rect.x, rect.y, rect.width, rect.height);
        // The path keeps its place when the matrix is put back. Left in force, the matrix would be
        // applied again to all that is drawn under the mask.
        cairo_set_matrix(cairo, &before);
    }
    cairo_clip(cairo);
    // For a slanted mask this is only the box around it; the clip cuts the exact shape.
    masks_.push_back(box.intersection(visible()));
}

void MemoryPainter::popMask() {
    cairo_restore(cairo_.get());
    masks_.pop_back();
}

}  // namespace stage
