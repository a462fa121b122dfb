/*
 * Carries the facts of a drag in constant fields, filled once by the constructor.
 */
#include "coe/DragDropEvent.h"

namespace coe {

const Name DragDropEvent::DRAG_DROPPED = "dragDropped", DragDropEvent::DRAG_THREW = "dragThrew";

DragDropEvent::DragDropEvent(Name type, Drag drag, bool bubbles, bool cancelable)
    : Event(type, bubbles, cancelable),
      dragTarget(std::move(drag.dragTarget)),
      source(std::move(drag.source)),
      data(std::move(drag.data)),
      keys(drag.keys),
      onStage(drag.onStage),
      cancelable_(cancelable) {}

// The copy refers to the same views. Drag is filled by position here, so its field order matters.
Ref<Event> DragDropEvent::copy() const {
    return make<DragDropEvent>(type(), Drag{dragTarget, source, data, keys, onStage}, bubbles(), cancelable_);
}

}  // namespace coe
