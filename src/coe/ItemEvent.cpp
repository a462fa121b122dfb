/*
 * Builds the copy of an item event from its own fields, flags included.
 */
#include "coe/ItemEvent.h"

namespace coe {

const Name ItemEvent::CLICK = "___itemClick", ItemEvent::DOUBLE_CLICK = "___itemDblClick";

Ref<Event> ItemEvent::copy() const {
    return make<ItemEvent>(type(), Item{index, text, keys, onStage}, bubbles(), cancelable_);
}

}  // namespace coe
