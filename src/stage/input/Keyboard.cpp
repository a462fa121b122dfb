#include "stage/input/Keyboard.h"

#include <algorithm>

#include "stage/display/Stage.h"
#include "stage/draw/Screen.h"
#include "stage/loop/Loop.h"
#include "stage/text/TextField.h"

namespace stage {

namespace {
// Editable fields that a person could press: what a window or a modal shade covers is left out, and so is what stands
// beside the screen.
void findFields(Stage& stage, const Container& in, std::vector<TextField*>& fields) {
    const Rect screen{0, 0, double(stage.stageWidth()), double(stage.stageHeight())};
    for (int i = 0; i < in.count(); ++i) {
        DisplayObject* child = in.at(i);
        if (!child->visible()) continue;
        if (auto* container = dynamic_cast<Container*>(child)) findFields(stage, *container, fields);
        auto* field = dynamic_cast<TextField*>(child);
        if (!field || !field->editable()) continue;
        const Rect box = field->boundsIn(&stage);
        const Point middle{box.x + box.width / 2, box.y + box.height / 2};
        if (screen.contains(middle) && stage.objectAt(middle) == field) fields.push_back(field);
    }
}
}  // namespace

bool Keyboard::press(int code, char32_t character, Modifiers keys, bool repeated) {
    // The Enter that ends a composition must not send the line as well.
    if (composing_ && composing_.get() == field()) return true;
    // Held arrows steer also what was not ready when they were pressed.
    const bool arrow = code >= key::left && code <= key::down;
    if (!repeated || arrow) swallowed_ = !send(KeyEvent::DOWN, code, character, keys);
    if (swallowed_) return false;
    Ref<TextField> focused = dynamic_cast<TextField*>(stage_.focus());
    if (focused && focused->editable() && code == key::tab)
        focusNext(focused.get(), keys.shift);
    else if (focused)
        Loop::inst().guard([&] { focused->key(*make<KeyEvent>(KeyEvent::DOWN, code, character, keys)); });
    return true;
}

bool Keyboard::release(int code, char32_t character, Modifiers keys) {
    swallowed_ = false;
    return send(KeyEvent::UP, code, character, keys);
}

void Keyboard::type(const std::string& text) {
    composing_ = nullptr;
    Ref<TextField> editing = field();
    if (editing && !swallowed_) Loop::inst().guard([&] { editing->type(text); });
}

void Keyboard::compose(const std::string& text, int caret) {
    Ref<TextField> editing = field();
    composing_ = text.empty() ? nullptr : editing;
    if (editing) Loop::inst().guard([&] { editing->compose(text, caret); });
}

bool Keyboard::send(Name type, int code, char32_t character, Modifiers keys) {
    Ref<DisplayObject> target = stage_.focus() ? stage_.focus() : &stage_;
    bool allowed = true;
    Loop::inst().guard([&] { allowed = target->dispatch(make<KeyEvent>(type, code, character, keys)); });
    return allowed;
}

TextField* Keyboard::field() const {
    auto* focused = dynamic_cast<TextField*>(stage_.focus());
    return focused && focused->editable() ? focused : nullptr;
}

// From field to field in the order in which they are read.
void Keyboard::focusNext(const TextField* from, bool backwards) {
    std::vector<TextField*> fields;
    findFields(stage_, stage_, fields);
    std::stable_sort(fields.begin(), fields.end(), [&](const TextField* a, const TextField* b) {
        Point first = a->toStage({}), second = b->toStage({});
        return first.y != second.y ? first.y < second.y : first.x < second.x;
    });
    auto here = std::find(fields.begin(), fields.end(), from);
    if (here == fields.end() || fields.size() < 2) return;
    size_t next = (here - fields.begin() + (backwards ? fields.size() - 1 : 1)) % fields.size();
    Ref<TextField> field = fields[next];
    Loop::inst().guard([&] {
        stage_.setFocus(field.get());
        field->select(0, field->length());
    });
}

void Keyboard::refresh() {
    Screen* screen = stage_.screen();
    TextField* editing = field();
    if (!screen || (!editing && !typing_)) return;
    // What an input method composes for one field is not for the next, where it begins anew with the next frame.
    if (!editing || (composing_ && composing_.get() != editing)) {
        typing_ = false;
        composing_ = nullptr;
        screen->stopTyping();
        return;
    }
    Rect at = editing->matrixToStage().apply(editing->caretBox());
    if (typing_ && at == typingAt_) return;
    typing_ = true;
    typingAt_ = at;
    screen->startTyping(at);
}

}  // namespace stage
