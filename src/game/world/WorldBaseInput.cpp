/*
 * Turns taps, arrow keys and a held press into orders to the player. A tap goes to clickObject()
 * when a thing is under the pointer, else to clickPoint(). Keys and steering both end in
 * keyboardMoveRequest_, a direction from which stepByKeys() makes a step to the next cell, through
 * clickPoint() but without an event. On each tick frameScript() calls walkByKeys(), steer() and
 * walkOn(), in that order, to start, turn and continue such a walk.
 */
#include <utility>

#include "game/mappath/UtilsDir.h"
#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "stage/text/TextField.h"

namespace game {

// Taps.

void WorldBase::onPress(PointerEvent& event) {
    if (loadingScene() || !acceptMouseEvent(event)) return;
    ignoreClick_ = false;
    keyboardMoveRequest_ = 0;
    findHoverThingAgain(event);
    if (cfg_clickThingOnMouseDown && hoverThing_) tapHoverThing(event);
    steeringDelay_ = cfg_joystickStartDelay;
}

// A release may have let go of the thing under the mouse. When that has not moved since, it has to be
// found again; by touch, every press comes with a move.
void WorldBase::findHoverThingAgain(PointerEvent& event) {
    if (!hoverThing_ && !event.touch)
        event.target()->dispatch(make<PointerEvent>(PointerEvent::MOVE, event.onStage, event.keys));
}

void WorldBase::tapHoverThing(const PointerEvent& event) {
    // The thing is asked again, since it may no longer be under the pointer. If it is not, it is
    // let go, and a click then counts for the ground.
    if (hoverThing_->hoverTest()) return clickObject(hoverThing_, &event);
    hoverThing_->rollOutHandler();
    hoverThing_ = nullptr;
}

void WorldBase::onClick(PointerEvent& event) {
    // The flag is spent by the one click that it swallows.
    if (loadingScene() || !acceptMouseEvent(event) || std::exchange(ignoreClick_, false)) return;
    if (!cfg_clickThingOnMouseDown && hoverThing_) tapHoverThing(event);
    // When the press has already dealt with the thing, hoverThing_ is still set and keeps the
    // click from sending the player to the cell as well.
    if (!hoverThing_) clickPoint(cellUnder(event), &event);
}

void WorldBase::onRightClick(PointerEvent& event) {
    findHoverThingAgain(event);
    if (hoverThing_)
        clickObject(hoverThing_, &event);
    else
        onClick(event);
}

void WorldBase::onReleaseAnywhere(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble) return;  // heard on its way down already
    if (cfg_rolloutOnMouseUp && hoverThing_) {
        hoverThing_->rollOutHandler();
        hoverThing_ = nullptr;
        ignoreClick_ = true;
    }
    steeringDelay_ = 0;
    if (!steering_) return;
    steering_ = false;
    // The click that follows this release ends the steering and is not a tap.
    ignoreClick_ = true;
    setKeyboardMoveRequest(0);
}

Cell WorldBase::cellUnder(const PointerEvent& event) const {
    // Who flies is sent over the ground that is seen there.
    const Env& seen = player_ && player_->env()->isFloating() ? *player_->env() : *mainEnv_;
    return seen.pathInfo()->getPathPosition(seen.fromStage(event.onStage));
}

void WorldBase::clickObject(Thing* thing, const PointerEvent* event) {
    bool looks = event && event->type() == PointerEvent::RIGHT_CLICK;
    if (player_) player_->moveToObject(thing, looks ? ActionType::VIEW : ActionType::AUTO);
}

void WorldBase::clickPoint(Cell cell, const PointerEvent* event) {
    if (!player_) return;
    // A walk to a cell replaces the thing he was heading for.
    player_->setMovingTarget({});
    player_->moveTo(cell, event != nullptr);
}

// Keys and steering.

// Each key has a bit, in the order in which keys are named first.
void WorldBase::defineArrowKey(int key, int secondKey, int direction) {
    // With the keys of init(), up gets 1, right 2, down 4 and left 8. Up and right together are 3,
    // which stands for direction 2.
    int keys = 0;
    for (int each : {key, secondKey})
        if (each != 0) keys |= arrowKeys_.try_emplace(each, 1 << arrowKeys_.size()).first->second;
    arrowDirections_[keys] = direction;
}

int WorldBase::directionOfKeys() const {
    // Only the exact set counts: up with down is 5, which has no direction and gives 0.
    auto found = arrowDirections_.find(keysDown_);
    return found == arrowDirections_.end() ? 0 : found->second;
}

void WorldBase::onKeyDown(KeyEvent& event) {
    auto* field = event.targetAs<TextField>();
    // Typing in a text field must not move the player. onKeyUp() has no such test, so a key
    // pressed before the field was entered is still let go.
    if (!keysEnabled_ || (field && field->editable())) return;
    if (auto arrow = arrowKeys_.find(event.code); arrow != arrowKeys_.end()) keysDown_ |= arrow->second;
}

void WorldBase::onKeyUp(KeyEvent& event) {
    auto arrow = arrowKeys_.find(event.code);
    if (arrow == arrowKeys_.end()) return;
    keysDown_ &= ~arrow->second;
    // When one of two keys stays down, there is still a direction, and walkByKeys() turns to it on
    // the next tick.
    if (directionOfKeys() == 0) keyboardMoveRequest_ = 0;
}

void WorldBase::setKeysEnabled(bool enabled) {
    keysEnabled_ = enabled;
    if (!enabled) keysDown_ = keyboardMoveRequest_ = 0;
}

void WorldBase::walkByKeys() {
    // Without keys the request is left alone, as it may come from steering or from a joystick.
    if (keysDown_ != 0) setKeyboardMoveRequest(directionOfKeys());
}

void WorldBase::walkOn() {
    // The wish to walk on is kept until the player is idle and stands; stepByKeys() then uses it
    // up.
    if (!walkOnAsked_ || keyboardMoveRequest_ == 0 || !player_ || player_->disposed()) return;
    if (player_->idle() && !player_->walking()) stepByKeys();
}

void WorldBase::steer() {
    // Counts down from the press: with a delay of 10, steering begins on the tenth tick. A delay
    // of 0 never gets here.
    if (steeringDelay_ > 0 && --steeringDelay_ == 0) steering_ = true;
    if (!steering_ || !player_ || player_->disposed()) return;
    Point from{static_cast<double>(player_->screenX()), static_cast<double>(player_->screenY())};
    setKeyboardMoveRequest(UtilsDir::getDirOfDeg(UtilsDir::getAngle(from, pointer())));
}

void WorldBase::setKeyboardMoveRequest(int direction) {
    // The same direction again makes no new step, so this may be called on every tick; walkOn() is
    // what continues the walk.
    if (!keysEnabled_ || direction == keyboardMoveRequest_) return;
    // Between two scenes the player is gone. A key that is still down counts when the next one is there.
    if (direction != 0 && player_ && player_->disposed()) return;
    keyboardMoveRequest_ = direction;
    if (direction != 0 && player_) stepByKeys();
}

void WorldBase::stepByKeys() {
    walkOnAsked_ = false;
    player_->clearPendingWalkPath();
    PathInfo& grid = *player_->env()->pathInfo();
    // Where there is no cell ahead, no step is made, but the direction stays requested.
    if (auto next = grid.getForwardPoint(player_->pathPosition(), keyboardMoveRequest_)) clickPoint(*next);
}

}  // namespace game
