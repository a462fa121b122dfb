#pragma once
#include "stage/event/EventDispatcher.h"
#include "stage/input/PointerEvent.h"

namespace stage {

namespace key {
constexpr int backspace = 8, tab = 9, enter = 13, shift = 16, control = 17, alternate = 18, escape = 27, space = 32,
              pageUp = 33, pageDown = 34, end = 35, home = 36, left = 37, up = 38, right = 39, down = 40, insert = 45,
              remove = 46, back = 0x01000016, menu = 0x01000012;
}

// Keys go to the object with the focus, or to the stage, and bubble. Letters have the code of their
// capital, digits that of their character. The phone's back and menu keys are key events, too: who
// takes one in the capture phase prevents what the system would do.
class KeyEvent : public Event {
public:
    static const Name DOWN, UP;

    KeyEvent(Name type, int code, char32_t character, Modifiers keys)
        : Event(type, true, true), code(code), character(character), keys(keys) {}
    Ref<Event> copy() const override { return make<KeyEvent>(type(), code, character, keys); }

    const int code;
    const char32_t character;  // what the key types, 0 for none
    const Modifiers keys;
};

}  // namespace stage
