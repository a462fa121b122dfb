#pragma once
#include "stage/base/Value.h"
#include "stage/event/EventDispatcher.h"

namespace core {

using namespace stage;

// A message of the game server: the decoded record, or whatever else the message carries.
class XDataEvent : public Event {
public:
    explicit XDataEvent(Name type, Value data = {}) : Event(type), data(std::move(data)) {}
    Ref<Event> copy() const override { return make<XDataEvent>(type(), data); }

    const Value data;
};

}  // namespace core
