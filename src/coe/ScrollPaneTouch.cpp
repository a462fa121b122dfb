// How a finger drags and throws the content of a pane.
#include <algorithm>
#include <cmath>

#include "coe/Anywhere.h"
#include "coe/ScrollPane.h"
#include "stage/input/PointerInput.h"

namespace coe {

namespace {

// Past its ends the content follows at half the finger's way. Where it is when nothing held it back,
// and the other way round.
double pulled(double free, double overlap) {
    return free > 0 ? free / 2 : free < -overlap ? (free - overlap) / 2 : free;
}
double freed(double pulled, double overlap) {
    return pulled > 0 ? pulled * 2 : pulled < -overlap ? pulled * 2 + overlap : pulled;
}

}  // namespace

void ScrollPane::onPress(PointerEvent& event) {
    if (!isTouchScroll_) return;
    letGo();
    // What moves is caught where it is. A throw ends there, a way that code asked for goes on afterwards.
    if (Motion::running(holder_.get())) {
        Motion::stop(holder_.get());
        dragged_ ? onTweenComplete() : rest();
    }
    pause();
    pressed_ = true;
    pressedAt_ = fromStage(event.onStage);
    for (Axis* axis : {&x_, &y_}) pressAxis(*axis, pressedAt_, event.time);
    findPaneInside(event.targetAs<DisplayObject>());
    // The finger may leave the pane without letting go.
    listenAnywhere(PointerEvent::MOVE, {this, &ScrollPane::onMove});
    listenAnywhere(PointerEvent::RELEASE, {this, &ScrollPane::onRelease});
    listenAnywhere(PointerEvent::PRESS_TAKEN, {this, &ScrollPane::onPressTaken});
}

// It heard of the press before this one.
void ScrollPane::findPaneInside(const DisplayObject* pressed) {
    inner_ = outer_ = nullptr;
    for (const DisplayObject* each = pressed; each && each != this; each = each->parent())
        if (auto* pane = dynamic_cast<const ScrollPane*>(each); pane && pane->pressed_)
            inner_ = const_cast<ScrollPane*>(pane);
    if (inner_) inner_->outer_ = this;
}

void ScrollPane::pressAxis(Axis& axis, Point pointer, double time) {
    axis.overlap = std::max(0.0, axis.way());
    axis.offset = pointer.*axis.part - freed(at(axis), axis.overlap);
    axis.older = axis.newer = {at(axis), time};
    axis.speed = 0;
}

// Whether a drag along that axis is this pane's, and not that of one inside or around it.
bool ScrollPane::mayDrag(const Axis& axis) const {
    if (!drags(axis)) return false;
    for (const ScrollPane* pane = inner_.get(); pane; pane = pane->inner_.get())
        if (pane->drags(pane->alike(axis)) && (pane->alike(axis).scrolls || !axis.scrolls)) return false;
    if (axis.scrolls) return true;
    for (const ScrollPane* pane = outer_.get(); pane; pane = pane->outer_.get())
        if (pane->alike(axis).scrolls) return false;
    return true;
}

void ScrollPane::onMove(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble) return;  // heard on its way down already
    Point pointer = fromStage(event.onStage);
    if (!dragged_) {
        double farthest = 0;
        for (Axis* axis : {&x_, &y_})
            if (mayDrag(*axis)) farthest = std::max(farthest, std::abs(pointer.*axis->part - pressedAt_.*axis->part));
        if (farthest < holdArea_) return;
    }
    Point before{holder_->x(), holder_->y()};
    for (Axis* axis : {&x_, &y_})
        if (drags(*axis)) dragAxis(*axis, pointer, event.time);
    if (!dragged_) {
        glideFrom(before);
        dragged_ = true;
        Stage::inst().pointerInput().takePress();
    }
    cover_->setVisible(true);
    Stage::inst().redrawSoon();
}

void ScrollPane::dragAxis(Axis& axis, Point pointer, double time) {
    double free = pointer.*axis.part - axis.offset;
    place(axis, isStickTouch_ ? std::clamp(free, -axis.overlap, 0.0) : pulled(free, axis.overlap));
    measure(axis, time);
}

// The percentage and the speed of where the content has come to.
void ScrollPane::measure(Axis& axis, double time) {
    if (time - axis.older.time > 50) {
        axis.older = axis.newer;
        axis.newer = {at(axis), time};
    }
    double place = -at(axis), way = axis.way();
    if (axis.scrolls) axis.perc = place >= way ? 100 : std::max(0.0, place) * 100 / way;
    double seconds = (time - axis.older.time) / 1000;
    axis.speed = seconds > 0 ? std::abs(at(axis) - axis.older.position) / seconds : 0;
}

// The first move takes the content along by all the way that the press has travelled. What is seen
// catches up within a moment instead of jumping: the window's contents start out where they were.
void ScrollPane::glideFrom(Point place) {
    window_->setPosition(left_ + place.x - holder_->x(), top_ + place.y - holder_->y());
    updateWindow();
    Motion::start(window_.get(), 0.15, {{Property::x, left_}, {Property::y, top_}},
                  {ease::quadOut, {this, &ScrollPane::updateWindow}});
    smooth();
}

void ScrollPane::onRelease(PointerEvent& event) {
    letGo();
    if (!dragged_) return resume();
    std::vector<Motion::Throw> throws;
    for (Axis* axis : {&x_, &y_}) {
        double seconds = (event.time - axis->older.time) / 1000;
        double velocity = seconds > 0 ? (at(*axis) - axis->older.position) / seconds : 0;
        throws.push_back({axis->property, velocity, -axis->overlap, 0});
    }
    Motion::startThrow(holder_.get(), throws,
                       {.shortest = isStickTouch_ ? 0 : 0.3,
                        .overshoot = isStickTouch_ ? 0.0 : 1.0,
                        .step = {this, &ScrollPane::onTweenUpdate},
                        .done = {this, &ScrollPane::onTweenComplete}});
    smooth();
}

void ScrollPane::letGo() {
    pressed_ = false;
    unlistenAnywhere(PointerEvent::MOVE, {this, &ScrollPane::onMove});
    unlistenAnywhere(PointerEvent::RELEASE, {this, &ScrollPane::onRelease});
    unlistenAnywhere(PointerEvent::PRESS_TAKEN, {this, &ScrollPane::onPressTaken});
}

void ScrollPane::releasePress() {
    if (!pressed_) return;
    letGo();
    rest();
    resume();
}

void ScrollPane::onPressTaken() {
    if (!dragged_) releasePress();  // else it was this pane that took it
}

// The content or its window has changed while a finger or a throw had it. Nobody may be left looking at what
// lies beyond its new end.
void ScrollPane::keepInRange() {
    bool shorter = false;
    for (Axis* axis : {&x_, &y_}) {
        const double overlap = std::max(0.0, axis->way());
        if (overlap == axis->overlap) continue;
        shorter |= overlap < axis->overlap;
        if (!pressed_) continue;
        if (overlap < axis->overlap) place(*axis, std::max(at(*axis), -overlap));
        pressAxis(*axis, pointer(), Clock::running());
    }
    if (!shorter || pressed_ || !dragged_) return;
    Motion::stop(holder_.get());
    onTweenComplete();
}

void ScrollPane::onTweenUpdate() {
    // What looks still can be tapped, though the throw has not quite run out.
    constexpr double slow = 60, near = 1;
    bool still = true;
    for (Axis* axis : {&x_, &y_}) {
        if (drags(*axis)) measure(*axis, Clock::running());
        still = still && axis->speed < slow && at(*axis) < near && at(*axis) > -axis->overlap - near;
    }
    if (still) cover_->setVisible(false);
}

void ScrollPane::onTweenComplete() {
    onTweenUpdate();
    rest();
    resume();
}

// The content takes presses again, and will settle exactly where its percentages say.
void ScrollPane::rest() {
    x_.pending = y_.pending = true;
    dragged_ = false;
    cover_->setVisible(false);
}

// A tap on the cover caught a throw, and is nothing to anybody else.
void ScrollPane::onTap(Event& event) {
    if (event.target() == cover_.get()) event.stop();
}

}  // namespace coe
