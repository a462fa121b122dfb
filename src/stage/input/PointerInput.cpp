/*
 * Reports of the mouse and of the one finger in finger_ go through the same move(), press() and
 * release(), which share position_, down_ and pressed_. under() finds the object that is told;
 * press() remembers it, and release() calls tap() if it finds the same one again. comesTooLate()
 * may drop a press, and then neither release nor tap follows. Listeners run inside send() and can
 * change the stage, so targets are checked or looked up again afterwards.
 */
#include "stage/input/PointerInput.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "stage/base/Numbers.h"
#include "stage/display/Stage.h"
#include "stage/loop/Loop.h"
#include "stage/text/Link.h"
#include "stage/text/TextField.h"

namespace stage {

namespace {
constexpr double doubleTapTime = 500;
// Nobody sees what has changed, and taps again for it, as soon and as near as this.
constexpr double tooSoon = 350, tooNear = 24;
// The second press of a double tap comes this soon after the first one was let go, and this soon after it began.
constexpr double soonAfterRelease = 250, soonAfterPress = 290;

bool takesFocus(const TextField* field) { return field && (field->editable() || field->selectable()); }

bool isSeen(const DisplayObject* object) {
    if (!object || !object->stage()) return false;
    while (object && object->visible()) object = object->parent();
    return !object;
}
}  // namespace

void PointerInput::mouseMove(Point at, Modifiers keys) { move(at, keys, false); }

void PointerInput::mousePress(Point at, Modifiers keys) {
    if (!present_ || at != position_) move(at, keys, false);
    press(keys, false);
}

void PointerInput::mouseRelease(Point at, Modifiers keys) {
    // Noted even when down_ is false: a press that comesTooLate() dropped has an end too, from
    // which the next press is measured.
    letGo_ = Clock::running();
    if (!down_) return;
    if (at != position_) move(at, keys, false);
    release(keys, false, true);
}

void PointerInput::rightPress(Point at, Modifiers keys) {
    if (!present_ || at != position_) move(at, keys, false);
    send(under().get(), PointerEvent::RIGHT_CLICK, keys, false);
}

void PointerInput::wheel(Point at, double notches, Modifiers keys) {
    if (!present_ || at != position_) move(at, keys, false);
    Ref<DisplayObject> target = under();
    if (!send(target.get(), PointerEvent::WHEEL, keys, false, notches)) return;
    auto* field = dynamic_cast<TextField*>(target.get());
    if (!field || !field->multiline()) return;
    // Touchpads send many small parts of a notch.
    wheeled_ += notches;
    // With 1.2 notches gathered, one line is scrolled and 0.2 kept for the next call. Positive
    // notches lower the line number, which stops at 0.
    const int lines = whole(wheeled_);
    wheeled_ -= lines;
    field->scrollToLine(std::max(0, field->firstVisibleLine() - lines));
}

void PointerInput::mouseLeave() {
    if (!present_ || finger_) return;
    leave(false);
    send(&stage_, PointerEvent::LEAVE, {}, false);
}

void PointerInput::touchPress(int64_t finger, Point at) {
    // A finger that is down already was lifted while nobody listened.
    touchCancel(finger);
    fingers_.push_back(finger);
    // Counts all fingers that are down: if the first is lifted while a second stays, a third finds
    // two here and is ignored as well. A mouse button that is held keeps fingers out, too.
    if (fingers_.size() > 1 || down_) return;
    finger_ = finger;
    move(at, {}, true);
    press({}, true);
}

void PointerInput::touchMove(int64_t finger, Point at) {
    if (finger == finger_) move(at, {}, true);
}

void PointerInput::touchRelease(int64_t finger, Point at) {
    if (finger == finger_ && at != position_) move(at, {}, true);
    endTouch(finger, true);
}

void PointerInput::touchCancel(int64_t finger) { endTouch(finger, false); }

void PointerInput::endTouch(int64_t finger, bool taps) {
    std::erase(fingers_, finger);
    if (finger != finger_) return;
    finger_.reset();
    letGo_ = Clock::running();
    if (down_) release({}, true, taps);
    leave(true);
}

void PointerInput::move(Point at, Modifiers keys, bool touch) {
    position_ = at;
    present_ = true;
    // Done before MOVE is sent, so that its listeners find the dragged sprite and the selection at
    // the new position.
    drag();
    selectText();
    Ref<DisplayObject> over = under();
    send(over.get(), PointerEvent::MOVE, keys, touch);
    rollTo(over->stage() ? over.get() : under().get(), keys, touch);
}

void PointerInput::press(Modifiers keys, bool touch) {
    if (comesTooLate()) return;
    down_ = true;
    Ref<DisplayObject> target = under();
    giveFocus(target.get(), keys);
    if (!target->stage()) target = under();
    // Set before PRESS is sent, since a listener may call takePress(), which reads and clears it.
    pressed_ = target;
    send(target.get(), PointerEvent::PRESS, keys, touch);
}

void PointerInput::release(Modifiers keys, bool touch, bool taps) {
    down_ = false;
    selecting_ = nullptr;
    Ref<DisplayObject> target = under(), pressed = pressed_.get();
    pressed_ = nullptr;
    send(target.get(), PointerEvent::RELEASE, keys, touch);
    if (taps && target == pressed && target->stage()) tap(target.get(), keys, touch);
}

void PointerInput::tap(DisplayObject* object, Modifiers keys, bool touch) {
    auto* sprite = dynamic_cast<Sprite*>(object);
    // Asked before lastTap_ is replaced by this tap. A second tap does not count as a first one,
    // so three quick taps give CLICK, DOUBLE_CLICK, CLICK.
    const bool second = sprite && sprite->doubleClicks() && tappedJustNow(object);
    lastTap_ = {object, position_, pressTime_, Clock::running(), second};
    tapping_ = true;
    if (auto* field = dynamic_cast<TextField*>(object))
        if (auto link = field->linkAt(field->fromStage(position_)))
            Loop::inst().guard([&] { followLink(*field, *link); });
    if (object->stage()) send(object, second ? PointerEvent::DOUBLE_CLICK : PointerEvent::CLICK, keys, touch);
    tapping_ = false;
}

bool PointerInput::tappedJustNow(const DisplayObject* object) const {
    return lastTap_ && !lastTap_->second && lastTap_->object.get() == object &&
           Clock::running() - lastTap_->time <= doubleTapTime;
}

void PointerInput::settleTap() {
    // After a double tap, one more does nothing yet.
    if (tapping_) lastTap_->settled = !lastTap_->second;
}

void PointerInput::loseTapped() {
    // Place and time are kept: a tap without its object makes comesTooLate() drop the presses that
    // are near and soon enough.
    if (lastTap_) lastTap_->object = nullptr;
}

// Whether a press is the second one of a double tap that the first has settled. It would hit what lay beneath.
bool PointerInput::comesTooLate() {
    const double now = Clock::running();
    const auto follows = [&](Point at, double time) {
        const Point way = position_ - at;
        return now - time < tooSoon && std::hypot(way.x, way.y) <= tooNear;
    };
    // Compares with the previous press, dropped or not, so it must come before pressedAt_ is
    // overwritten. A pause or a distance ends the insisting.
    if (!follows(pressedAt_, letGo_)) insists_ = false;
    pressedAt_ = position_;
    pressTime_ = now;
    if (!lastTap_ || !follows(lastTap_->at, lastTap_->time)) return false;
    // If a tap was told at 1000 and its object is gone, a press at 1200 and 10 away is dropped;
    // one at 1400 is past the 350 and goes through.
    if (!isSeen(lastTap_->object.get())) return true;
    const bool isDouble = now - lastTap_->time < soonAfterRelease && now - lastTap_->pressTime < soonAfterPress;
    // For a settled tap pressed at 1000 and told at 1080, a press at 1200 comes 120 and 200 later,
    // within both limits: it is dropped and sets insists_. Another that follows it closely finds
    // insists_ true and goes through.
    return lastTap_->settled && isDouble && !std::exchange(insists_, true);
}

void PointerInput::leave(bool touch) {
    present_ = false;
    rollTo(&stage_, {}, touch);
}

void PointerInput::refresh() {
    if (present_) rollTo(under().get(), {}, finger_.has_value());
}

// What lies under the pointer; the stage itself where nothing else does.
Ref<DisplayObject> PointerInput::under() const {
    DisplayObject* object = stage_.objectAt(position_);
    return object ? object : &stage_;
}

void PointerInput::rollTo(DisplayObject* object, Modifiers keys, bool touch) {
    std::vector<Ref<DisplayObject>> entered, left;
    for (DisplayObject* each = object; each && each != &stage_; each = each->parent()) entered.push_back(each);
    if (std::equal(entered.begin(), entered.end(), over_.begin(), over_.end(),
                   [](const auto& now, const auto& before) { return now == before.get(); })) {
        showCursor();
        return;
    }

    std::vector<Weak<DisplayObject>> before(entered.begin(), entered.end());
    // over_ is up to date before any event goes out, so a listener that leads back here is
    // compared with the new state.
    std::swap(over_, before);
    for (const auto& each : before)
        if (DisplayObject* known = each.get()) {
            // What is in both lists gets no event. From A to B, both inside P, entered is B, P and
            // before is A, P: P is erased, which leaves ROLL_OUT for A and ROLL_OVER for B.
            if (std::erase(entered, known) == 0) left.push_back(known);
        }
    showCursor();
    for (const auto& each : left) send(each.get(), PointerEvent::ROLL_OUT, keys, touch);
    for (size_t i = entered.size(); i-- > 0;) send(entered[i].get(), PointerEvent::ROLL_OVER, keys, touch);
}

// An error of one listener must not lose the release or tap that follows, so each event has its guard.
bool PointerInput::send(DisplayObject* to, Name type, Modifiers keys, bool touch, double delta) {
    // Stays true if dispatching throws, so an error does not count as preventing.
    bool allowed = true;
    auto event = make<PointerEvent>(type, position_, keys, touch, down_, delta);
    Loop::inst().guard([&] { allowed = to->dispatch(event); });
    return allowed;
}

// Text takes the focus when pressed; a press outside of what has it takes it away.
void PointerInput::giveFocus(DisplayObject* pressed, Modifiers keys) {
    auto* field = dynamic_cast<TextField*>(pressed);
    Loop::inst().guard([&] {
        if (takesFocus(field))
            stage_.setFocus(field);
        else if (!pressed->isInside(stage_.focus()))
            stage_.setFocus(nullptr);
    });
    if (!takesFocus(field)) return;
    const Point point = field->fromStage(position_);
    const int at = field->positionAt(point);
    // selectionAnchor_ is still that of the previous press here. This press does not set
    // selecting_, so moving on does not replace the selected word.
    if (!keys.shift && tappedJustNow(field) && std::abs(at - selectionAnchor_) <= 1) {
        field->selectWord(point);
        return;
    }
    selecting_ = field;
    // With shift, the end of the selection away from the caret stays. If 3 to 7 is selected with
    // the caret at 7, a press at 10 selects 3 to 10.
    if (!keys.shift)
        selectionAnchor_ = at;
    else
        selectionAnchor_ = field->caret() == field->selectionEnd() ? field->selectionStart() : field->selectionEnd();
    selectText();
}

void PointerInput::selectText() {
    TextField* field = selecting_.get();
    if (field && field->stage()) field->select(selectionAnchor_, field->positionAt(field->fromStage(position_)));
}

void PointerInput::takePress(bool mayTap) {
    if (!down_) return;
    const Ref<DisplayObject> pressed = pressed_.get();
    if (!mayTap) pressed_ = nullptr;
    send(pressed && pressed->stage() ? pressed.get() : &stage_, PointerEvent::PRESS_TAKEN, {}, finger_.has_value());
}

void PointerInput::pressAgain(const PointerEvent& press) {
    if (down_) this->press(press.keys, press.touch);
}

void PointerInput::startDrag(Sprite* sprite, bool centered, std::optional<Rect> limits) {
    if (!sprite->parent()) return;
    dragged_ = sprite;
    dragLimits_ = limits;
    // Kept in the parent's coordinates, so the sprite does not jump to the pointer. Taken at 110
    // with its x at 100, the offset is -10, and a pointer at 130 puts it at 120.
    dragOffset_ = centered ? Point() : Point{sprite->x(), sprite->y()} - sprite->parent()->fromStage(position_);
    drag();
}

void PointerInput::stopDrag(Sprite* sprite) {
    if (dragged_.get() != sprite) return;
    if (sprite->stage()) dropTarget_ = stage_.objectAt(position_, sprite);
    dragged_ = nullptr;
}

void PointerInput::drag() {
    Sprite* sprite = dragged_.get();
    if (!sprite || !sprite->stage()) return;
    Point to = sprite->parent()->fromStage(position_) + dragOffset_;
    if (dragLimits_) {
        to.x = std::max(dragLimits_->x, std::min(to.x, dragLimits_->right()));
        to.y = std::max(dragLimits_->y, std::min(to.y, dragLimits_->bottom()));
    }
    sprite->setPosition(to.x, to.y);
    stage_.redrawSoon();  // it follows the pointer more smoothly than frames come
    dropTarget_ = stage_.objectAt(position_, sprite);
}

void PointerInput::setCursorHidden(bool hidden) {
    cursorHidden_ = hidden;
    showCursor();
}

void PointerInput::showCursor() {
    Cursor wanted = Cursor::arrow;
    if (!over_.empty() && takesFocus(dynamic_cast<TextField*>(over_.front().get()))) wanted = Cursor::text;
    // Later choices override earlier ones: a hand anywhere from the object up to below the stage
    // beats the text cursor, and hiding beats both.
    for (const auto& each : over_)
        if (auto* sprite = dynamic_cast<Sprite*>(each.get()); sprite && sprite->handCursor()) wanted = Cursor::hand;
    if (cursorHidden_) wanted = Cursor::hidden;
    if (wanted == cursor_ || !stage_.screen()) return;
    cursor_ = wanted;
    stage_.screen()->setCursor(wanted);
}

}  // namespace stage
