/*
 * Turns the recorded steps of a Graphics into cairo paths and paints them. paint() has two ways:
 * lone rectangles without lines go straight to the Painter if the matrix is upright, and anything
 * else is drawn area by area into picture_, later areas over earlier ones. Within an area the fill
 * comes first and the line lies over it. trace() builds the path in the area's own coordinates and
 * runs once for each of the two, as filling or stroking uses the path up.
 */
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "stage/display/Graphics.h"
#include "stage/draw/MemoryPainter.h"
#include "stage/draw/Placing.h"

namespace stage {

namespace {
void setColor(cairo_t* cairo, uint32_t color, double alpha) {
    cairo_set_source_rgba(cairo, (color >> 16 & 255) / 255.0, (color >> 8 & 255) / 255.0, (color & 255) / 255.0, alpha);
}

// A quarter turn of an ellipse at a time, by arcs of a unit circle.
void arc(cairo_t* cairo, double x, double y, double radiusX, double radiusY, double from, double to) {
    // Only the points are stretched: the scale is gone again before the stroke, so the radii don't
    // distort the line's width. Both radii must be above 0, since a scale of 0 puts the cairo
    // context in an error state that ends its drawing.
    cairo_save(cairo);
    cairo_translate(cairo, x, y);
    cairo_scale(cairo, radiusX, radiusY);
    cairo_arc(cairo, 0, 0, 1, from, to);
    cairo_restore(cairo);
}

// cairo_arc joins each corner to the end of the one before with a straight line, which makes the
// sides. A box of 100 × 40 at 0, 0 with radius 10 has its corner centres at x 10 and 90, y 10 and
// 30.
void roundedBox(cairo_t* cairo, double x, double y, double width, double height, double radius) {
    constexpr double quarter = std::numbers::pi / 2;
    double right = x + width - radius, bottom = y + height - radius;
    cairo_new_sub_path(cairo);
    arc(cairo, right, y + radius, radius, radius, -quarter, 0);
    arc(cairo, right, bottom, radius, radius, 0, quarter);
    arc(cairo, x + radius, bottom, radius, radius, quarter, 2 * quarter);
    arc(cairo, x + radius, y + radius, radius, radius, 2 * quarter, 3 * quarter);
    cairo_close_path(cairo);
}
}  // namespace

void Graphics::trace(cairo_t* cairo, const Area& area) {
    for (const Step& step : area.steps) {
        const auto& v = step.values;
        switch (step.kind) {
            case Step::Kind::rect:
                cairo_rectangle(cairo, v[0], v[1], v[2], v[3]);
                break;
            case Step::Kind::roundRect:
                if (v[4] > 0)
                    roundedBox(cairo, v[0], v[1], v[2], v[3], v[4]);
                else
                    cairo_rectangle(cairo, v[0], v[1], v[2], v[3]);
                break;
            case Step::Kind::ellipse:
                if (v[2] <= 0 || v[3] <= 0) break;
                // Without a new sub-path cairo would draw a line from the last point of the step
                // before to the start of the arc.
                cairo_new_sub_path(cairo);
                arc(cairo, v[0], v[1], v[2], v[3], 0, 2 * std::numbers::pi);
                cairo_close_path(cairo);
                break;
            case Step::Kind::move:
                cairo_move_to(cairo, v[0], v[1]);
                break;
            case Step::Kind::line:
                cairo_line_to(cairo, v[0], v[1]);
                break;
            case Step::Kind::curve: {
                double x, y;
                // Cairo knows only curves with two control points; each lies two thirds of the way
                // from an end to the single one here. From 0, 0 by way of 30, 60 to 60, 0 they are
                // 20, 40 and 40, 40.
                cairo_get_current_point(cairo, &x, &y);
                cairo_curve_to(cairo, x + (v[0] - x) * 2 / 3, y + (v[1] - y) * 2 / 3, v[2] + (v[0] - v[2]) * 2 / 3,
                               v[3] + (v[1] - v[3]) * 2 / 3, v[2], v[3]);
                break;
            }
        }
    }
}

void Graphics::paintArea(MemoryPainter& painter, const Area& area) {
    cairo_t* cairo = painter.cairo();
    const Matrix& m = painter.state.matrix;
    cairo_matrix_t place{m.a, m.b, m.c, m.d, m.tx, m.ty};
    cairo_save(cairo);
    cairo_transform(cairo, &place);
    if (area.filled && area.fillAlpha > 0) {
        trace(cairo, area);
        // Even-odd makes an inner shape a hole, whichever way round it is drawn.
        cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
        setColor(cairo, area.fillColor, area.fillAlpha);
        cairo_fill(cairo);
    }
    if (area.lined && area.lineAlpha > 0) {
        // A line is at least a pixel wide; one of odd width would otherwise blur over two half pixels.
        double scale = std::sqrt(std::abs(m.a * m.d - m.b * m.c)), width = std::max(area.lineWidth * scale, 1.0);
        if (std::lround(width) % 2 == 1) cairo_translate(cairo, 0.5 / m.a, 0.5 / m.d);
        trace(cairo, area);
        // Given in the area's units: at scale 2 a hairline is 1 pixel wide, so 0.5 is set and the
        // matrix doubles it.
        cairo_set_line_width(cairo, width / scale);
        cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        setColor(cairo, area.lineColor, area.lineAlpha);
        cairo_stroke(cairo);
    }
    cairo_restore(cairo);
}

// Most shapes are plain rectangles, which need no picture.
bool Graphics::isPlain(const Area& area) {
    return !area.lined && area.steps.size() == 1 && area.steps[0].kind == Step::Kind::rect;
}

void Graphics::paint(Painter& painter) const {
    // With no areas all_of holds too, so an empty Graphics under an upright matrix leaves here
    // with nothing drawn.
    if (isUpright(painter.state.matrix) && std::all_of(areas_.begin(), areas_.end(), isPlain)) {
        for (const Area& area : areas_) {
            const auto& v = area.steps[0].values;
            if (area.fillAlpha > 0) painter.rectangle({v[0], v[1], v[2], v[3]}, area.fillColor, area.fillAlpha);
        }
        return;
    }
    // The bounds count a hairline as having no width, yet it is drawn a pixel wide; the margin
    // leaves room for it.
    picture_.paint(painter, bounds_.grown(1), {}, [this](MemoryPainter& inner) {
        for (const Area& area : areas_) paintArea(inner, area);
    });
}

}  // namespace stage
