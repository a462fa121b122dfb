/*
 * Places, measures and hit-tests an object in the display tree, and records what has to be drawn
 * anew. Setters leave early when nothing changes; otherwise they store the value, forget the
 * measurements that depended on it and stamp the objects whose pictures show it. Boxes and stage
 * matrices are worked out only when read: bounds() draws on contentBounds() and the mask,
 * matrixToStage() on the chain of parents. Rarer properties live in Extras, made at the first real
 * change, while look() lends shared defaults to objects without one.
 */
#include "stage/display/DisplayObject.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "stage/display/Changes.h"
#include "stage/display/Container.h"
#include "stage/display/Extras.h"
#include "stage/display/Stage.h"
#include "stage/event/Telling.h"
#include "stage/input/PointerInput.h"

namespace stage {

namespace {

// Quarter turns are exact, so that boxes stay boxes.
Point direction(double degrees) {
    // The remainder lies from -180 to 180, so quarters runs from -2 to 2. For 270 degrees it is
    // -1, which gives turn 3 and the direction (0, -1).
    double quarters = std::remainder(degrees, 360) / 90;
    if (quarters == std::round(quarters)) {
        int turn = (static_cast<int>(quarters) + 4) % 4;
        return {turn == 0 ? 1.0 : turn == 2 ? -1.0 : 0.0, turn == 1 ? 1.0 : turn == 3 ? -1.0 : 0.0};
    }
    double angle = quarters * (M_PI / 2);
    return {std::cos(angle), std::sin(angle)};
}

// The comparison with 0 is exact and counts on direction() giving true zeros: a computed cosine of
// 90 degrees is about 6e-17 and would pass for a slant.
bool keepsBoxes(const Matrix& matrix) { return matrix.straight() || (matrix.a == 0 && matrix.d == 0); }

Rect boxAround(const std::vector<Point>& points) {
    constexpr double far = std::numeric_limits<double>::infinity();
    double left = far, top = far, right = -far, bottom = -far;
    for (Point point : points) {
        left = std::min(left, point.x);
        top = std::min(top, point.y);
        right = std::max(right, point.x);
        bottom = std::max(bottom, point.y);
    }
    // Without points the sides are still infinite, and their differences would make a box of
    // endless negative size.
    return points.empty() ? Rect() : Rect{left, top, right - left, bottom - top};
}

}  // namespace

DisplayObject::DisplayObject() = default;
DisplayObject::~DisplayObject() = default;

void DisplayObject::addAncestors(std::vector<Ref<EventDispatcher>>& ancestors) {
    for (Container* ancestor = parent_; ancestor; ancestor = ancestor->parent_) ancestors.emplace_back(ancestor);
}

void DisplayObject::removeFromParent() {
    if (parent_) parent_->remove(this);
}

// A null ancestor gives false, since the walk then ends at null as well.
bool DisplayObject::isInside(const DisplayObject* ancestor) const {
    const DisplayObject* object = this;
    while (object && object != ancestor) object = object->parent_;
    return object != nullptr;
}

void DisplayObject::setX(double x) {
    if (!std::isfinite(x) || x == x_) return;
    // Position does not mix with scale or rotation, so one entry of the matrix is patched and the
    // rest stays.
    matrix_.tx = x_ = x;
    moved();
}

void DisplayObject::setY(double y) {
    if (!std::isfinite(y) || y == y_) return;
    matrix_.ty = y_ = y;
    moved();
}

void DisplayObject::setPosition(double x, double y) {
    // Each axis is checked by itself: with a NaN for x, y is still taken over.
    setX(x);
    setY(y);
}

void DisplayObject::setScaleX(double scale) { turn(scale, scaleY_, rotation_); }
void DisplayObject::setScaleY(double scale) { turn(scaleX_, scale, rotation_); }
void DisplayObject::setRotation(double degrees) { turn(scaleX_, scaleY_, degrees); }

void DisplayObject::turn(double scaleX, double scaleY, double rotation) {
    if (!std::isfinite(scaleX) || !std::isfinite(scaleY) || !std::isfinite(rotation)) return;
    if (scaleX == scaleX_ && scaleY == scaleY_ && rotation == rotation_) return;
    scaleX_ = scaleX;
    scaleY_ = scaleY;
    rotation_ = rotation;
    Point along = direction(rotation);
    // Scaling comes first, then turning. With scales 2 and 3 and 90 degrees this is {0, 2, -3, 0,
    // x_, y_}, so the point (1, 0) lands 2 below the origin.
    matrix_ = {along.x * scaleX, along.y * scaleX, -along.y * scaleY, along.x * scaleY, x_, y_};
    moved();
}

void DisplayObject::setAlpha(double alpha) {
    // NaN would pass through the clamp and, being unequal to itself, count as a change every time.
    // Infinities are welcome: they clamp to 0 or 1.
    if (std::isnan(alpha)) return;
    alpha = std::clamp(alpha, 0.0, 1.0);
    if (alpha == alpha_) return;
    alpha_ = alpha;
    markAbove();
}

void DisplayObject::setVisible(bool visible) {
    if (visible == visible_) return;
    visible_ = visible;
    // Not markAbove(), which does nothing for a hidden object: by now visible_ is false when
    // hiding, and the parent would keep showing it.
    if (parent_) parent_->mark();
}

double DisplayObject::width() const { return boundsThrough(matrix_).width; }
double DisplayObject::height() const { return boundsThrough(matrix_).height; }
void DisplayObject::setWidth(double width) { scaleTo(width, &Rect::width); }
void DisplayObject::setHeight(double height) { scaleTo(height, &Rect::height); }

void DisplayObject::scaleTo(double size, double Rect::*side) {
    if (!std::isfinite(size) || size < 0) return;
    Point along = direction(rotation_);
    if (along.x != 0 && along.y != 0) {
        // Neither scale alone decides a side of a slanted box. From nothing both start alike.
        bool shown = scaleX_ != 0 || scaleY_ != 0;
        double scaleX = shown ? scaleX_ : 1, scaleY = shown ? scaleY_ : 1;
        // The position is left out, since it does not affect a size. Both scales then get the same
        // factor, taken from this one measurement: a box 140 wide that is to be 70 has both
        // halved.
        double now = boundsThrough({along.x * scaleX, along.y * scaleX, -along.y * scaleY, along.x * scaleY}).*side;
        if (now == 0) return;
        setScaleX(scaleX * size / now);
        setScaleY(scaleY * size / now);
        return;
    }
    // After a quarter turn the object's height lies along the parent's x axis. A box of 200 by 50
    // turned by 90 degrees and set to a width of 100 therefore gets scaleY 2, from 100 / 50.
    bool across = (side == &Rect::width) == (along.y == 0);
    double unscaled = across ? bounds().width : bounds().height;
    if (unscaled == 0) return;
    // A size of 0 keeps the sign too, and so the mirroring.
    if (across)
        setScaleX(std::copysign(size / unscaled, scaleX_));
    else
        setScaleY(std::copysign(size / unscaled, scaleY_));
}

const Rect& DisplayObject::bounds() const {
    if (!boundsKnown_) {
        bounds_ = contentBounds();
        // Cutting here lets the mask count for parents' boxes and for hit tests too, as both start
        // from bounds().
        if (mask()) bounds_ = bounds_.intersection(*mask());
        boundsKnown_ = true;
    }
    return bounds_;
}

Rect DisplayObject::boundsIn(const DisplayObject* space) const {
    if (space == this) return bounds();
    if (space && space == parent_) return boundsThrough(matrix_);
    // Goes up to the top of the tree and down again into the other object. Without a space it
    // stops at the top; the parent is handled above without that detour.
    return boundsThrough(space ? matrixToStage().then(space->matrixToStage().inverse()) : matrixToStage());
}

Rect DisplayObject::boundsThrough(const Matrix& matrix) const {
    const Rect& box = bounds();
    if (box.empty() || keepsBoxes(matrix)) return matrix.apply(box);
    // Turning the box itself would give a box around a box, often too large. The outline gathers
    // the points in the target coordinates first and measures them once.
    std::vector<Point> outline;
    addOutline(matrix, outline);
    return boxAround(outline);
}

void DisplayObject::addOutline(const Matrix& matrix, std::vector<Point>& points) const {
    const Rect& box = bounds();
    if (box.empty()) return;
    for (Point corner : {Point{box.x, box.y}, {box.right(), box.y}, {box.right(), box.bottom()}, {box.x, box.bottom()}})
        points.push_back(matrix.apply(corner));
}

const Matrix& DisplayObject::matrixToStage() const {
    if (!placeKnown_) {
        // The recursion fills the place of every ancestor on the way, which forgetting relies on.
        place_ = parent_ ? matrix_.then(parent_->matrixToStage()) : matrix_;
        placeKnown_ = true;
    }
    return place_;
}

Point DisplayObject::pointer() const { return stage_ ? fromStage(stage_->pointerInput().position()) : Point(); }

bool DisplayObject::hits(Point onStage, bool exactly) const {
    const Matrix& place = matrixToStage();
    // A flattened object has no inverse; the substitute would send every point to (0, 0), which
    // may well lie inside the box.
    if (place.flat()) return false;
    Point local = place.inverse().apply(onStage);
    return exactly ? findHit(local, nullptr).touched : bounds().contains(local);
}

DisplayObject::Hit DisplayObject::findHit(Point local, const DisplayObject*) const {
    // The box is tested first, so ownHit() is asked only about points that the mask lets through.
    if (!bounds().contains(local) || !ownHit(local)) return {};
    if (!takesPointer_) return {.touched = true};
    if (partOfParent()) return {.touched = true, .part = true};
    return {.taker = const_cast<DisplayObject*>(this), .touched = true};
}

void DisplayObject::changed(bool size) {
    if (size) forgetBounds();
    mark();
}

void DisplayObject::moved() {
    // The object's own box is in its own coordinates and stays valid. Only its place, its parent's
    // box and the pictures above it are out of date, so a cached picture of the object survives a
    // move.
    forgetPlace();
    if (parent_) parent_->forgetBounds();
    markAbove();
}

// Marks end at what is hidden: nothing of it shows, and showing it marks what lies above. They also end
// at what has the stamp already, since then all above has it too.
void DisplayObject::mark() {
    // A hidden object still gets the stamp itself, so that a picture kept of it is made anew once
    // it is shown.
    uint64_t now = Changes::now();
    for (DisplayObject* object = this; object && object->changedAt_ != now;
         object = object->visible_ ? object->parent_ : nullptr)
        object->changedAt_ = now;
}

void DisplayObject::markAbove() {
    if (visible_ && parent_) parent_->mark();
}

void DisplayObject::forgetBounds() const {
    for (const DisplayObject* object = this; object && object->boundsKnown_; object = object->parent_)
        object->boundsKnown_ = false;
}

void DisplayObject::tellStage(Telling& telling) {
    if (toldOfStage()) return;
    // Noted before the listeners are told, so that another call with the stage unchanged returns
    // at once. The event is chosen from this note when the function runs.
    toldOnStage_ = stage_ != nullptr;
    telling([&] { tellSelf(toldOnStage_ ? Event::ADDED_TO_STAGE : Event::REMOVED_FROM_STAGE); });
}

DisplayObject::Extras& DisplayObject::extras() {
    if (!extras_) extras_ = std::make_unique<Extras>();
    return *extras_;
}

const DisplayObject::Extras& DisplayObject::look() const {
    // Shared by all objects without extras and never deleted, so it can still be read while the
    // program shuts down.
    static const Extras& plain = *new Extras();
    return extras_ ? *extras_ : plain;
}

const std::optional<Rect>& DisplayObject::mask() const { return look().mask; }
const Filters& DisplayObject::filters() const { return look().filters; }
const ColorTransform& DisplayObject::colorTransform() const { return look().colors; }
Blend DisplayObject::blend() const { return look().blend; }
bool DisplayObject::cached() const { return look().cached; }

void DisplayObject::setMask(std::optional<Rect> mask) {
    if (mask == this->mask()) return;
    extras().mask = mask;
    // The mask cuts the box, so the measurements go as well as the pictures.
    changed(true);
}

void DisplayObject::setFilters(Filters filters) {
    if (filters == this->filters()) return;
    extras().filters = std::move(filters);
    // Filters do not count in bounds(), but the kept picture is made with them, so the object
    // itself has to be stamped.
    changed(false);
}

void DisplayObject::setColorTransform(const ColorTransform& transform) {
    if (transform == colorTransform()) return;
    extras().colors = transform;
    // Colours are applied from outside, by paint(), so the object's own stamp and kept picture
    // stay and only what lies above is marked.
    markAbove();
}

void DisplayObject::setBlend(Blend blend) {
    if (blend == this->blend()) return;
    extras().blend = blend;
    markAbove();
}

void DisplayObject::setCached(bool cached) {
    if (cached == this->cached()) return;
    extras().cached = cached;
    markAbove();
}

}  // namespace stage
