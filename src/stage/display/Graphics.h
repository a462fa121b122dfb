#pragma once
#include <array>
#include <functional>
#include <vector>

#include "stage/display/Geometry.h"
#include "stage/draw/Picture.h"

typedef struct _cairo cairo_t;

namespace stage {

class MemoryPainter;
class Painter;

// Vector drawing of a Sprite or Shape. Shapes between fill() and the next fill() are one area in
// which a shape within a shape is a hole. Colours are 0xRRGGBB. A fill of alpha 0 is not seen but
// takes presses.
class Graphics {
public:
    Graphics& clear();
    Graphics& fill(uint32_t color, double alpha = 1);
    Graphics& endFill();
    // Width 0 is a hairline; no line is drawn before the first call and after noLine(). A new line in
    // the middle of an area begins another one.
    Graphics& line(double width, uint32_t color, double alpha = 1);
    Graphics& noLine();

    Graphics& rect(double x, double y, double width, double height);
    Graphics& roundRect(double x, double y, double width, double height, double radius);
    Graphics& ellipse(double centerX, double centerY, double radiusX, double radiusY);
    Graphics& circle(double centerX, double centerY, double radius) {
        return ellipse(centerX, centerY, radius, radius);
    }
    Graphics& moveTo(double x, double y);
    Graphics& lineTo(double x, double y);
    Graphics& curveTo(double controlX, double controlY, double x, double y);

    bool empty() const { return areas_.empty(); }
    // With half of the lines' width.
    const Rect& bounds() const { return bounds_; }
    bool hits(Point point) const;
    void paint(Painter& painter) const;

private:
    friend class Sprite;
    friend class Shape;
    struct Step {
        enum class Kind : uint8_t { rect, roundRect, ellipse, move, line, curve } kind;
        std::array<double, 5> values;
    };
    struct Area {
        uint32_t fillColor = 0, lineColor = 0;
        double fillAlpha = 0, lineAlpha = 0, lineWidth = 0;
        bool filled = false, lined = false;
        std::vector<Step> steps;
        Rect span;  // the box of the steps, without lines
        bool spanned = false;
    };
    // A shape goes into the current area; paths always begin with a move.
    Graphics& shape(Step::Kind kind, const std::array<double, 5>& values, const Rect& box);
    Graphics& path(Step::Kind kind, const std::array<double, 5>& values, Point to, const Rect& box);
    void add(Step::Kind kind, const std::array<double, 5>& values);
    void grow(const Rect& box);
    void notify();

    static void trace(cairo_t* cairo, const Area& area);
    static void paintArea(MemoryPainter& painter, const Area& area);
    static bool isPlain(const Area& area);

    std::vector<Area> areas_;
    Area style_;          // of the next area
    bool begun_ = false;  // the last area takes more
    Point pen_;
    Rect bounds_;
    std::function<void()> changed_;  // tells the owner
    mutable Picture picture_;
};

}  // namespace stage
