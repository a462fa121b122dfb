/*
 * Defines the names of pointer events, decides which of them bubble, copies an event and converts
 * its position for the listener that asks.
 */
#include "stage/input/PointerEvent.h"

#include "stage/display/DisplayObject.h"

namespace stage {

const Name PointerEvent::PRESS = "press", PointerEvent::MOVE = "move", PointerEvent::RELEASE = "release",
           PointerEvent::CLICK = "click", PointerEvent::DOUBLE_CLICK = "doubleClick",
           PointerEvent::RIGHT_CLICK = "rightClick", PointerEvent::WHEEL = "wheel";
const Name PointerEvent::ROLL_OVER = "rollOver", PointerEvent::ROLL_OUT = "rollOut", PointerEvent::LEAVE = "leave";
const Name PointerEvent::PRESS_TAKEN = "pressTaken";

namespace {
bool bubbles(Name type) {
    return type != PointerEvent::ROLL_OVER && type != PointerEvent::ROLL_OUT && type != PointerEvent::LEAVE;
}
}  // namespace

PointerEvent::PointerEvent(Name type, Point onStage, Modifiers keys, bool touch, bool down, double delta, double time)
    : Event(type, stage::bubbles(type), true),
      onStage(onStage),
      keys(keys),
      touch(touch),
      down(down),
      delta(delta),
      time(time) {}

// The time is passed on; left out, it would default to the moment of copying.
Ref<Event> PointerEvent::copy() const { return make<PointerEvent>(type(), onStage, keys, touch, down, delta, time); }

// Converted anew at each call, so that one bubbling event gives every object on its way its own
// coordinates. Where the current target is no display object, they stay those of the stage.
Point PointerEvent::local() const {
    auto* object = dynamic_cast<DisplayObject*>(currentTarget());
    return object ? object->fromStage(onStage) : onStage;
}

}  // namespace stage
