#pragma once
#include "stage/event/EventDispatcher.h"

namespace game {

using namespace stage;

// What the world tells the screens.
class WorldEvent : public Event {
public:
    static inline const Name LOAD_SCENE_COMPLETE = "loadSceneComplete", LOAD_SCENE_ERROR = "loadSceneError",
                             SKY_MODE_ON = "skyModeOn", SKY_MODE_OFF = "skyModeOff";

    explicit WorldEvent(Name type, std::string text = {}) : Event(type), text(std::move(text)) {}
    Ref<Event> copy() const override { return make<WorldEvent>(type(), text); }

    const std::string text;  // what went wrong
};

}  // namespace game
