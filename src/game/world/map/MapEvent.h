#pragma once
#include "stage/event/EventDispatcher.h"

namespace game {

using namespace stage;

// What a map tells its owner.
class MapEvent : public Event {
public:
    // The grid has been read and the pictures are set up; the picture of a floating scene is there; the
    // load failed.
    static inline const Name PATH_READY = "__mapReady", IMAGE_READY = "__imageReady", IO_ERROR = "__ioError";

    explicit MapEvent(Name type, std::string text = {}) : Event(type), text(std::move(text)) {}
    Ref<Event> copy() const override { return make<MapEvent>(type(), text); }

    const std::string text;  // the address and what went wrong with it
};

}  // namespace game
