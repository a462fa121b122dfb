#pragma once
#include <memory>
#include <vector>

#include "stage/draw/Image.h"
#include "stage/draw/Painter.h"

typedef struct _cairo cairo_t;
typedef struct _cairo_surface cairo_surface_t;

namespace stage {

// Composes in an image. The part drawn on is kept with colours multiplied by their alpha until the
// painter ends, which is when the image changes; pixels that nothing was drawn on stay as they were.
class MemoryPainter : public Painter {
public:
    explicit MemoryPainter(const Ref<Image>& target, std::optional<Rect> part = {});
    ~MemoryPainter() override;

    void image(const Image& image, const Rect& part, const Rect& to, bool smoothing) override;
    void rectangle(const Rect& rect, uint32_t color, double alpha) override;
    void pushMask(const Rect& rect) override;
    void popMask() override;
    Rect visible() const override { return masks_.back(); }

    // Draws a part of the image through the matrix as it is, without moving edges to whole pixels.
    void imageThrough(const Matrix& matrix, const Image& image, const Rect& part, bool smoothing);
    // For drawing by other means; its coordinates are the image's pixels.
    cairo_t* cairo() const { return cairo_.get(); }

private:
    struct Free {
        void operator()(cairo_t* cairo) const;
        void operator()(cairo_surface_t* surface) const;
    };
    void fillShape(const Rect& rect, const Matrix& matrix, bool smoothEdges);

    Ref<Image> target_;
    int left_, top_, width_, height_;
    std::unique_ptr<cairo_surface_t, Free> surface_;
    std::unique_ptr<cairo_t, Free> cairo_;
    std::vector<Rect> masks_;
};

}  // namespace stage
