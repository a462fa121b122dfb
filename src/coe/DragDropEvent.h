#pragma once
#include "stage/base/Value.h"
#include "stage/display/DisplayObject.h"
#include "stage/input/PointerEvent.h"

namespace coe {

using namespace stage;

// An icon was dropped on a view (bubbling), or fell where nobody took it; then its source is told.
class DragDropEvent : public Event {
public:
    static const Name DRAG_DROPPED, DRAG_THREW;

    struct Drag {
        Ref<DisplayObject> dragTarget = {};  // whose picture was under the pointer
        Ref<DisplayObject> source = {};      // the view that it was taken from
        Value data = {};
        Modifiers keys = {};
        Point onStage = {};  // (0, 0) for a drop without the pointer
    };
    explicit DragDropEvent(Name type) : DragDropEvent(type, Drag()) {}
    DragDropEvent(Name type, Drag drag, bool bubbles = false, bool cancelable = false);
    Ref<Event> copy() const override;

    const Ref<DisplayObject> dragTarget, source;
    const Value data;
    const Modifiers keys;
    const Point onStage;

private:
    const bool cancelable_;
};

}  // namespace coe
