/*
 * Turns the drag of a knob into a walking direction. A press starts the drag and a repeating tick;
 * each tick reads the knob's place, keeps it within the ring and sets the world's move request.
 * The release stops the tick and the drag, clears the request and puts the knob back at 0, 0.
 */
#include "ui/main/ThumbStick.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "mv/World.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerEvent.h"

namespace ui {

namespace {

constexpr double deadZone = 10;  // pixels

// Halves go up, also below zero: -2.5 gives -2, where std::round would give -3.
double nearest(double value) { return std::floor(value + 0.5); }

// On each axis by itself the knob stays within the ring.
double hold(double at, double edge) {
    if (at > 0) return std::min(at, edge);
    return at < 0 ? std::max(at, edge) : at;
}

}  // namespace

ThumbStick::ThumbStick(const Ref<Sprite>& panel)
    : panel_(panel),
      thumb_(panel->need<Sprite>("mcThumb")),
      surround_(panel->need<DisplayObject>("mcSurround")),
      radius_(std::round(surround_->width() * 75 / 164)) {}

void ThumbStick::onMade() { thumb_->listen(PointerEvent::PRESS, {this, &ThumbStick::onPress}); }

void ThumbStick::onPress() {
    thumb_->startDrag();
    game::Timers::inst().add(1, 0, {this, &ThumbStick::onTick});
    // Heard on the stage, since the pointer may be off the knob when it is let go.
    Stage::inst().listen(PointerEvent::RELEASE, {this, &ThumbStick::onRelease});
}

void ThumbStick::onRelease() {
    game::Timers::inst().remove({this, &ThumbStick::onTick});
    Stage::inst().unlisten(PointerEvent::RELEASE, {this, &ThumbStick::onRelease});
    mv::World::inst().setKeyboardMoveRequest(0);
    thumb_->stopDrag();
    thumb_->setPosition(0, 0);
}

void ThumbStick::onTick() {
    const Point middle{surround_->x(), surround_->y()}, thumb{thumb_->x(), thumb_->y()};
    // Inside this square nothing is set, so the direction of an earlier tick stays in force until
    // the release.
    if (std::abs(thumb.x - middle.x) < deadZone && std::abs(thumb.y - middle.y) < deadZone) return;
    constexpr double degree = std::numbers::pi / 180;
    const double angle = nearest(std::atan2(thumb.y - middle.y, thumb.x - middle.x) / degree);
    thumb_->setPosition(hold(thumb.x, nearest(middle.x + radius_ * std::cos(angle * degree))),
                        hold(thumb.y, nearest(middle.y + radius_ * std::sin(angle * degree))));
    // atan2 has 0 to the right and, with y growing downwards, 90 below. The shift puts 0 at the
    // top and 90 at the right; left is 180, becomes 270 and wraps to -90.
    const int fromAbove = static_cast<int>(angle) + 90;
    mv::World::inst().setKeyboardMoveRequest(
        game::UtilsDir::getDirOfDeg(fromAbove > 180 ? fromAbove - 360 : fromAbove));
}

}  // namespace ui
