#pragma once
#include <optional>
#include <string>

#include "stage/event/Event.h"
#include "stage/input/PointerEvent.h"

namespace coe {

using namespace stage;

// A choice in a control with items: a row, a cell, a tab, a menu entry. Controls send it on themselves,
// without bubbling.
class ItemEvent : public Event {
public:
    static const Name CLICK, DOUBLE_CLICK;

    struct Item {
        int index = 0;
        std::optional<std::string> text = {};  // its label, or the link that was tapped in it
        Modifiers keys = {};
        Point onStage = {};  // where the tap was; (0, 0) when the sender gives no place
    };
    explicit ItemEvent(Name type) : ItemEvent(type, Item()) {}
    ItemEvent(Name type, Item item, bool bubbles = false, bool cancelable = false)
        : Event(type, bubbles, cancelable),
          index(item.index),
          text(std::move(item.text)),
          keys(item.keys),
          onStage(item.onStage),
          cancelable_(cancelable) {}
    Ref<Event> copy() const override;

    const int index;
    const std::optional<std::string> text;
    const Modifiers keys;
    const Point onStage;

private:
    const bool cancelable_;
};

}  // namespace coe
