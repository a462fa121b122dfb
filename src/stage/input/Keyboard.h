#pragma once
#include <string>

#include "stage/display/Geometry.h"
#include "stage/input/KeyEvent.h"

namespace stage {

class DisplayObject;
class Stage;
class TextField;

// Turns keys and typed text into events for the object with the focus. A key goes out as an event
// first; unless that was prevented, a text field with the focus then acts on it. While an input method
// composes a text, the keys are its own.
class Keyboard {
public:
    explicit Keyboard(Stage& stage) : stage_(stage) {}

    // False when a listener prevented what the system does by itself. The repeats of a held key are for the text with
    // the focus; of them listeners hear those of arrows only.
    bool press(int code, char32_t character, Modifiers keys = {}, bool repeated = false);
    bool release(int code, char32_t character, Modifiers keys = {});
    // Finished text of the keyboard or an input method.
    void type(const std::string& text);
    // Text that an input method is still composing, with its caret in characters; empty ends it.
    void compose(const std::string& text, int caret);

    // Tells the screen where text is being edited, so that its input method opens there; called once
    // a frame.
    void refresh();
    // Brings up the screen's keyboard again if it was put away and a text is still being edited.
    void reopen() { typingAt_ = {}; }

private:
    bool send(Name type, int code, char32_t character, Modifiers keys);
    TextField* field() const;
    void focusNext(const TextField* from, bool backwards);

    Stage& stage_;
    bool swallowed_ = false;  // the last key was prevented, and with it the text that it types
    Weak<TextField> composing_;
    bool typing_ = false;
    Rect typingAt_;
};

}  // namespace stage
