#pragma once
#include "stage/display/Geometry.h"
#include "stage/event/EventDispatcher.h"
#include "stage/loop/Clock.h"

namespace stage {

struct Modifiers {
    bool shift = false, ctrl = false, alt = false;
};

// What a mouse or a finger does. Events go to the topmost object that takes the pointer and bubble.
// A CLICK (tap) is a press and a release on the same object. With a mouse the moves come first; by
// touch MOVE and ROLL_OVER come just before the PRESS and ROLL_OUT after the RELEASE, and a touch is
// never told a second time as a mouse.
class PointerEvent : public Event {
public:
    static const Name PRESS, MOVE, RELEASE, CLICK, DOUBLE_CLICK, RIGHT_CLICK, WHEEL;
    // Once for each object that the pointer enters or leaves with all its children; not bubbling.
    static const Name ROLL_OVER, ROLL_OUT;
    // The press has become a drag (see PointerInput::takePress). What was pressed, or is ready for a drag of
    // its own, lets go of it; the RELEASE still follows.
    static const Name PRESS_TAKEN;
    // The pointer left the window; on the stage alone.
    static const Name LEAVE;

    PointerEvent(Name type, Point onStage, Modifiers keys, bool touch = false, bool down = false, double delta = 0,
                 double time = Clock::running());
    Ref<Event> copy() const override;

    const Point onStage;
    const Modifiers keys;
    const bool touch;
    const bool down;     // the (first) button is held
    const double delta;  // WHEEL: notches, positive away from the person
    const double time;   // Clock::running() at the event

    // In the coordinates of the object whose listener runs.
    Point local() const;
};

}  // namespace stage
