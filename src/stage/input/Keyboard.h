#pragma once
#include <string>

#include "stage/input/KeyEvent.h"

namespace stage {

class Stage;

// Turns keys and typed text into events for the object with the focus. A key goes out as an event
// first; unless that was prevented, an editable text field with the focus then acts on it.
class Keyboard {
public:
    explicit Keyboard(Stage& stage) : stage_(stage) {}

    void press(int code, char32_t character, Modifiers keys = {});
    void release(int code, char32_t character, Modifiers keys = {});
    // Finished text of the keyboard or an input method.
    void type(const std::string& text);
    // Text that an input method is still composing, with its caret in characters; empty ends it.
    void compose(const std::string& text, int caret);

private:
    Stage& stage_;
};

}  // namespace stage
