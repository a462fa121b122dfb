/*
 * Moves content behind a mask to the place that a percentage on each axis asks for. Setters and
 * size changes only mark an axis as pending; contentMover(), run by a timer while the pane is on
 * the stage and untouched, turns the marks into one motion of the holder. A press or a throw
 * pauses that timer, and rest() marks both axes again, so the percentages decide once it resumes.
 */
#include "coe/ScrollPane.h"

#include <algorithm>
#include <cmath>

#include "coe/CoeConfig.h"
#include "core/EventConfig.h"
#include "game/Timers.h"

namespace coe {

using game::Timers;

ScrollPane::ScrollPane(Ref<DisplayObject> content)
    : content_(std::move(content)), holdArea_(CoeConfig::TOUCH_SCROLL_HOLD_AREA) {}

void ScrollPane::onMade() {
    UISprite::onMade();
    window_ = make<Sprite>();
    holder_ = make<Sprite>();
    cover_ = make<Sprite>();
    window_->setTakesPointer(false);
    holder_->setTakesPointer(false);
    cover_->setVisible(false);
    holder_->add(content_);
    window_->add(holder_);
    window_->add(cover_);
    add(window_);
    updateWindow();

    listen(Event::ADDED_TO_STAGE, {this, &ScrollPane::start});
    listen(Event::REMOVED_FROM_STAGE, {this, &ScrollPane::finish});
    listen(PointerEvent::WHEEL, {this, &ScrollPane::onWheel});
    listen(PointerEvent::PRESS, {this, &ScrollPane::onPress});
    listen(core::EventConfig::CLICK, {this, &ScrollPane::onTap});
}

void ScrollPane::start() { resume(); }

void ScrollPane::finish() {
    letGo();
    pause();
    // The holder may stop halfway: rest() leaves both axes pending, so the mover takes it to its
    // percentages after the next start().
    Motion::stop(holder_.get());
    Motion::finish(window_.get());
    rest();
}

void ScrollPane::setWidth(double width) {
    UISprite::setWidth(width);
    resize(x_, width - left_ - right_);
}

void ScrollPane::setHeight(double height) {
    UISprite::setHeight(height);
    resize(y_, height - top_ - bottom_);
}

void ScrollPane::setDisplayWidth(double width) { setWidth(width + left_ + right_); }
void ScrollPane::setDisplayHeight(double height) { setHeight(height + top_ + bottom_); }

void ScrollPane::setPaddings(const Paddings& paddings) {
    left_ = paddings.left.value_or(left_);
    right_ = paddings.right.value_or(right_);
    top_ = paddings.top.value_or(top_);
    bottom_ = paddings.bottom.value_or(bottom_);
    // A glide still under way would end at the old paddings.
    Motion::stop(window_.get());
    window_->setPosition(left_, top_);
    setWidth(width());
    setHeight(height());
}

void ScrollPane::setExtendMaskSpace(double pixels) {
    extension_ = pixels;
    updateWindow();
}

void ScrollPane::resize(Axis& axis, double display) {
    // At least 1, because onWheel() divides by it.
    display = std::max(1.0, display);
    if (display == axis.display) return;
    axis.display = display;
    axis.pending = true;
    chooseAxes();
    updateWindow();
    // The new place at once, unless a finger or a throw has the content.
    if (Timers::inst().exists({this, &ScrollPane::contentMover})) contentMover();
}

void ScrollPane::updateWindow() {
    // The window stays where it is while its contents glide, see glideFrom().
    Rect seen{left_ - window_->x(), top_ - window_->y(), x_.display, y_.display};
    seen = seen.grown(extension_);
    // The mask is in the window's own coordinates. With left_ at 10 and the window gliding at 4,
    // it starts at 6, which is 10 in the pane.
    window_->setMask(seen);
    cover_->graphics().clear().fill(0, 0).rect(seen.x, seen.y, seen.width, seen.height);
}

void ScrollPane::refresh() {
    double width = content_->width(), height = content_->height();
    // A move still waiting is kept, even if the size is the same. At 100 percent, content growing
    // from 500 to 700 in a window of 200 goes from -300 to -500.
    x_.pending |= width != x_.content;
    y_.pending |= height != y_.content;
    x_.content = width;
    y_.content = height;
    chooseAxes();
}

void ScrollPane::setOrientation(Orientation orientation) {
    orientation_ = orientation;
    x_.pending = y_.pending = true;
    chooseAxes();
}

// The axis is known by its address, so it must be this pane's own x_ or y_; a copy would count as
// horizontal.
bool ScrollPane::drags(const Axis& axis) const {
    return orientation_ == AUTO || (orientation_ == VERTICAL) == (&axis == &y_);
}

void ScrollPane::chooseAxes() {
    for (Axis* axis : {&x_, &y_}) axis->scrolls = drags(*axis) && axis->way() > 0;
    // Once, when a refill is complete.
    if (pressed_ || dragged_) Timers::inst().add(1, 1, {this, &ScrollPane::keepInRange});
}

void ScrollPane::setPerc(Axis& axis, double percentage) {
    percentage = std::clamp(percentage, 0.0, 100.0);
    // NaN passes through the clamp and is dropped here. It comes from setXPos() or setYPos() when
    // position and content size are both 0.
    if (std::isnan(percentage) || percentage == axis.perc) return;
    axis.perc = percentage;
    axis.pending = true;
}

// Moves no further than needed. With content 1000, window 200 and 50 percent, 400 to 600 is in
// view; an item from 650 to 700 gives (700 - 200) * 100 / 800 = 62.5. An item taller than the
// window is aligned by its top.
void ScrollPane::scrollToView(const DisplayObject* item) {
    double way = y_.way();
    if (way <= 0) return;
    double top = y_.perc * way / 100, bottom = item->y() + item->height();
    if (item->y() < top || item->height() > y_.display)
        setYPerc(item->y() * 100 / way);
    else if (bottom > top + y_.display)
        setYPerc((bottom - y_.display) * 100 / way);
}

void ScrollPane::resume() { Timers::inst().add(1, 0, {this, &ScrollPane::contentMover}); }
void ScrollPane::pause() { Timers::inst().remove({this, &ScrollPane::contentMover}); }

// Runs on every frame while neither a finger nor a throw has the content.
void ScrollPane::contentMover() {
    std::vector<Motion::To> places;
    for (Axis* axis : {&x_, &y_}) {
        if (!axis->pending) continue;
        axis->pending = false;
        // 25 percent of a way of 800 is -200; an axis that does not scroll returns to 0.
        places.push_back({axis->property, axis->scrolls ? -axis->perc * axis->way() / 100 : 0});
    }
    if (places.empty()) return;
    Motion::start(holder_.get(), 0.5, places, {ease::expoOut});
    smooth();
}

// The content follows a finger at every event, so it must not fall back to the pace of the frames when
// it moves by itself.
void ScrollPane::smooth() { Timers::walkSupport().add(1, 0, {this, &ScrollPane::flow}); }

// Ends itself once neither the holder nor the window moves.
void ScrollPane::flow() {
    Motion::advance();
    if (!Motion::running(holder_.get()) && !Motion::running(window_.get()))
        Timers::walkSupport().remove({this, &ScrollPane::flow});
}

void ScrollPane::onWheel(PointerEvent& event) {
    Axis& axis = y_.scrolls ? y_ : x_;
    if (!isTouchScroll_ || !axis.scrolls) return;
    // The step is added in the direction of the turn: a delta of 3 with step 50 makes 53, which in
    // a window of 200 lowers the percentage by 26.5.
    double by = event.delta < 0 ? event.delta - step_ : event.delta + step_;
    setPerc(axis, axis.perc - by * 100 / axis.display);
}

}  // namespace coe
