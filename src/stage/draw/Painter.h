#pragma once
#include <vector>

#include "stage/display/Geometry.h"
#include "stage/display/Look.h"

namespace stage {

class Image;

// Where display objects draw themselves: a screen or an image in memory. It keeps the state that
// display objects multiply down the tree; everything drawn is images and plain rectangles.
class Painter {
public:
    struct State {
        Matrix matrix;
        double alpha = 1;
        ColorTransform colors;
        Blend blend = Blend::normal;
    };
    virtual ~Painter() = default;

    State state;

    // Draws a part of the image into a rectangle of the current coordinates.
    virtual void image(const Image& image, const Rect& part, const Rect& to, bool smoothing) = 0;
    virtual void rectangle(const Rect& rect, uint32_t color, double alpha) = 0;

    // Until popMask only what lies in the rectangle (of the current coordinates) is drawn.
    virtual void pushMask(const Rect& rect) = 0;
    virtual void popMask() = 0;
    // The part of the target, in its pixels, that can still be drawn on.
    virtual Rect visible() const = 0;
};

}  // namespace stage
