/*
 * Records shapes and paths as areas, each a style with its steps, and keeps the box around them.
 * Changing the style ends the current area, and the next step opens another with a copy of style_.
 * Shapes pass through shape(), lines and curves through path(); both turn down numbers that are
 * not finite, append with add() and widen the box with grow(), which also drops the kept picture
 * and tells the owner. hits() replays the steps through a Tracer to test a point.
 */
#include "stage/display/Graphics.h"

#include <algorithm>
#include <cmath>

namespace stage {

namespace {

Rect boxOf(Point a, Point b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// A quadratic curve: t = 0 gives the start, t = 1 the end, and the control point only pulls.
Point curvePoint(Point from, Point control, Point to, double t) {
    double u = 1 - t;
    return {u * u * from.x + 2 * u * t * control.x + t * t * to.x,
            u * u * from.y + 2 * u * t * control.y + t * t * to.y};
}

// Where the curve turns back on an axis, from 0 to 1.
double curveTurn(double from, double control, double to) {
    // From 0 over 10 back to 0, bend is -20 and the turn lies at -10 / -20 = 0.5, where the curve
    // reaches 5. A turn beyond the ends is clamped to an end, which the box holds anyway; without
    // a bend the start serves.
    double bend = from - 2 * control + to;
    return bend == 0 ? 0 : std::clamp((from - control) / bend, 0.0, 1.0);
}

// Follows outlines as straight pieces: counts how often a ray to the right of the point crosses them,
// and measures how near they come to it.
struct Tracer {
    Point point;
    double nearest = 1e300;  // squared
    bool inside = false;

    void piece(Point a, Point b, bool drawn = true) {
        // An end level with the point counts as above it, so a corner shared by two pieces is
        // crossed once: at height 5, a piece from 0 to 5 does not count and one from 5 to 10 does.
        // Level pieces fail the first test, which also keeps the division from meeting 0.
        if ((a.y <= point.y) != (b.y <= point.y) && a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x) > point.x)
            inside = !inside;
        // Closing pieces bound the filling but carry no line, so they must not count for the
        // distance.
        if (!drawn) return;
        Point along = b - a, off = point - a;
        double length = along.x * along.x + along.y * along.y;
        // How far along the piece its closest point lies; clamping makes the ends count beyond
        // them, and a piece without length is measured from its start.
        double at = length == 0 ? 0 : std::clamp((off.x * along.x + off.y * along.y) / length, 0.0, 1.0);
        double dx = off.x - at * along.x, dy = off.y - at * along.y;
        nearest = std::min(nearest, dx * dx + dy * dy);
    }

    // An ellipse, or a quarter of one at each corner of a box.
    void rounded(const Rect& box, double radiusX, double radiusY) {
        constexpr int pieces = 16;  // a quarter
        // In the order of growing angle, which runs clockwise because y points down: bottom right,
        // bottom left, top left, top right.
        Point centers[] = {{box.right() - radiusX, box.bottom() - radiusY},
                           {box.x + radiusX, box.bottom() - radiusY},
                           {box.x + radiusX, box.y + radiusY},
                           {box.right() - radiusX, box.y + radiusY}};
        Point first{box.right(), box.bottom() - radiusY}, last = first;
        // Each quarter includes both its ends, so the step from one quarter to the next draws the
        // straight side between them. For an ellipse the centers coincide and these sides shrink
        // to nothing.
        for (int quarter = 0; quarter < 4; ++quarter)
            for (int i = 0; i <= pieces; ++i) {
                double angle = (quarter + double(i) / pieces) * (M_PI / 2);
                Point next = centers[quarter] + Point{std::cos(angle) * radiusX, std::sin(angle) * radiusY};
                piece(last, next);
                last = next;
            }
        piece(last, first);
    }

    void curve(Point from, Point control, Point to) {
        constexpr int pieces = 16;
        Point last = from;
        for (int i = 1; i <= pieces; ++i) {
            Point next = curvePoint(from, control, to, double(i) / pieces);
            piece(last, next);
            last = next;
        }
    }
};

}  // namespace

Graphics& Graphics::clear() {
    style_ = {};
    begun_ = false;
    pen_ = {};
    // Style and pen are reset even when nothing was drawn, but then there is no change to tell of.
    if (areas_.empty()) return *this;
    areas_.clear();
    bounds_ = {};
    notify();
    return *this;
}

Graphics& Graphics::fill(uint32_t color, double alpha) {
    style_.filled = true;
    style_.fillColor = color;
    style_.fillAlpha = std::clamp(alpha, 0.0, 1.0);
    begun_ = false;
    return *this;
}

Graphics& Graphics::endFill() {
    style_.filled = false;
    begun_ = false;
    return *this;
}

Graphics& Graphics::line(double width, uint32_t color, double alpha) {
    style_.lined = true;
    // A width of 0 is still a line: grow() and hits() reckon with at least 1.
    style_.lineWidth = std::max(width, 0.0);
    style_.lineColor = color;
    style_.lineAlpha = std::clamp(alpha, 0.0, 1.0);
    begun_ = false;
    return *this;
}

Graphics& Graphics::noLine() {
    style_.lined = false;
    begun_ = false;
    return *this;
}

Graphics& Graphics::rect(double x, double y, double width, double height) {
    // Negative sizes run left or up: x = 10 with a width of -4 gives a box from 6 to 10, and the
    // stored sizes are not negative.
    Rect box = boxOf({x, y}, {x + width, y + height});
    return shape(Step::Kind::rect, {box.x, box.y, box.width, box.height}, box);
}

Graphics& Graphics::roundRect(double x, double y, double width, double height, double radius) {
    Rect box = boxOf({x, y}, {x + width, y + height});
    // No more than half the shorter side, or the corners would overlap: a box of 100 by 20 asked
    // for 50 gets 10.
    radius = std::clamp(radius, 0.0, std::min(box.width, box.height) / 2);
    return shape(Step::Kind::roundRect, {box.x, box.y, box.width, box.height, radius}, box);
}

Graphics& Graphics::ellipse(double centerX, double centerY, double radiusX, double radiusY) {
    radiusX = std::abs(radiusX);
    radiusY = std::abs(radiusY);
    return shape(Step::Kind::ellipse, {centerX, centerY, radiusX, radiusY},
                 {centerX - radiusX, centerY - radiusY, 2 * radiusX, 2 * radiusY});
}

Graphics& Graphics::moveTo(double x, double y) {
    if (!std::isfinite(x) || !std::isfinite(y)) return *this;
    pen_ = {x, y};
    // Within an area this starts a further outline. Otherwise the pen alone remembers the place,
    // and path() writes the move once something is drawn.
    if (begun_) add(Step::Kind::move, {x, y});
    return *this;
}

Graphics& Graphics::lineTo(double x, double y) { return path(Step::Kind::line, {x, y}, {x, y}, boxOf(pen_, {x, y})); }

Graphics& Graphics::curveTo(double controlX, double controlY, double x, double y) {
    Point control{controlX, controlY}, to{x, y};
    // Ends and turning points give the exact box; the control point usually lies outside the curve
    // and would make it too large.
    Point acrossTurn = curvePoint(pen_, control, to, curveTurn(pen_.x, controlX, x));
    Point downTurn = curvePoint(pen_, control, to, curveTurn(pen_.y, controlY, y));
    double left = std::min({pen_.x, x, acrossTurn.x}), right = std::max({pen_.x, x, acrossTurn.x});
    double top = std::min({pen_.y, y, downTurn.y}), bottom = std::max({pen_.y, y, downTurn.y});
    return path(Step::Kind::curve, {controlX, controlY, x, y}, to, {left, top, right - left, bottom - top});
}

Graphics& Graphics::shape(Step::Kind kind, const std::array<double, 5>& values, const Rect& box) {
    // Values a shape does not use are 0 and pass. With neither filling nor line nothing is
    // recorded; the pen stays where it was in any case.
    bool finite = std::all_of(values.begin(), values.end(), [](double value) { return std::isfinite(value); });
    if (!finite || (!style_.filled && !style_.lined)) return *this;
    add(kind, values);
    grow(box);
    return *this;
}

Graphics& Graphics::path(Step::Kind kind, const std::array<double, 5>& values, Point to, const Rect& box) {
    bool finite = std::all_of(values.begin(), values.end(), [](double value) { return std::isfinite(value); });
    if (!finite) return *this;
    if (style_.filled || style_.lined) {
        // After a shape the path needs a move of its own to start from. This rests on the order of
        // Step::Kind, with the path kinds from move onwards. begun_ ensures that there is a last
        // step to look at.
        bool going = begun_ && areas_.back().steps.back().kind >= Step::Kind::move;
        if (!going) add(Step::Kind::move, {pen_.x, pen_.y});
        add(kind, values);
        grow(box);
    }
    // The pen moves even without a style, so a path styled later starts from here.
    pen_ = to;
    return *this;
}

void Graphics::add(Step::Kind kind, const std::array<double, 5>& values) {
    // The area is opened only now, so several style calls in a row leave no empty areas behind.
    if (!begun_) {
        areas_.push_back(style_);
        begun_ = true;
    }
    areas_.back().steps.push_back({kind, values});
}

// The pieces of a path may be flat boxes, which still span an area together.
void Graphics::grow(const Rect& box) {
    Area& area = areas_.back();
    if (!area.spanned) {
        area.span = box;
        area.spanned = true;
    } else {
        double left = std::min(area.span.x, box.x), top = std::min(area.span.y, box.y);
        area.span = {left, top, std::max(area.span.right(), box.right()) - left,
                     std::max(area.span.bottom(), box.bottom()) - top};
    }
    // Half of the line lies outside the outline. A flat span without a line is empty and adds
    // nothing until later pieces open it up.
    bounds_ = bounds_.united(area.lined ? area.span.grown(std::max(area.lineWidth, 1.0) / 2) : area.span);
    notify();
}

void Graphics::notify() {
    // Forgotten before the callback, so that whoever is told no longer finds the old picture.
    picture_.forget();
    if (changed_) changed_();
}

bool Graphics::hits(Point point) const {
    for (const Area& area : areas_) {
        // Each area has its own tracer, so overlapping areas do not cancel out, while outlines
        // crossing within one area leave holes.
        Tracer tracer{point};
        Point start, pen;
        // Filling treats an open outline as closed. This has to run before a move replaces start,
        // and once more after the last step; for plain shapes both points are equal and it adds
        // nothing.
        auto close = [&] { tracer.piece(pen, start, false); };
        for (const Step& step : area.steps) {
            const auto& v = step.values;
            switch (step.kind) {
                case Step::Kind::rect: {
                    Point corners[] = {
                        {v[0], v[1]}, {v[0] + v[2], v[1]}, {v[0] + v[2], v[1] + v[3]}, {v[0], v[1] + v[3]}};
                    for (int i = 0; i < 4; ++i) tracer.piece(corners[i], corners[(i + 1) % 4]);
                    break;
                }
                case Step::Kind::roundRect:
                    tracer.rounded({v[0], v[1], v[2], v[3]}, v[4], v[4]);
                    break;
                case Step::Kind::ellipse:
                    tracer.rounded({v[0] - v[2], v[1] - v[3], 2 * v[2], 2 * v[3]}, v[2], v[3]);
                    break;
                case Step::Kind::move:
                    close();
                    start = pen = {v[0], v[1]};
                    break;
                case Step::Kind::line:
                    tracer.piece(pen, {v[0], v[1]});
                    pen = {v[0], v[1]};
                    break;
                case Step::Kind::curve:
                    tracer.curve(pen, {v[0], v[1]}, {v[2], v[3]});
                    pen = {v[2], v[3]};
                    break;
            }
        }
        close();
        double reach = std::max(area.lineWidth, 1.0) / 2;
        // nearest is squared, so the reach is squared too instead of taking a root.
        if ((area.filled && tracer.inside) || (area.lined && tracer.nearest <= reach * reach)) return true;
    }
    return false;
}

}  // namespace stage
