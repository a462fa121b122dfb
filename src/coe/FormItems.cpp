/*
 * Reads and changes the items of a form once they are added. Most calls look a name up in iItems
 * and then treat the object by its kind, found with a cast, so getText() or setEnabled() serves
 * several kinds of control. What is hidden loses its parent but stays in its line. reset() and
 * validate() walk the items without names, and validate() hands the first empty input to
 * promptInput(), whose sign stays until a press anywhere.
 */
#include <algorithm>

#include "coe/Anywhere.h"
#include "coe/CoeAssets.h"
#include "coe/Form.h"

// Reading and changing what is on a form.
namespace coe {

namespace {
constexpr uint32_t disabledBackground = 0x999999, disabledText = 0;
}

Form::Item* Form::findItem(const std::string& name) const {
    auto found = iItems.find(name);
    return found == iItems.end() ? nullptr : found->second;
}

Form::Item& Form::needItem(const std::string& name) const {
    if (Item* item = findItem(name)) return *item;
    throw Error("The form has no item " + name);
}

template <class T>
T& Form::needAs(const std::string& name) const {
    // For a space obj is empty, so the cast gives null and the call ends in the Error below.
    if (T* object = dynamic_cast<T*>(needItem(name).obj.get())) return *object;
    throw Error("The form's item " + name + " is of another kind");
}

std::string Form::getText(const std::string& name) const {
    DisplayObject* object = needItem(name).obj.get();
    if (auto* field = dynamic_cast<TextField*>(object)) return field->text();
    if (auto* button = dynamic_cast<AutoFitButton*>(object)) return button->text();
    if (auto* box = dynamic_cast<ComboBox*>(object)) return box->text();
    if (auto* box = dynamic_cast<CheckBox*>(object)) return box->text();
    return {};
}

void Form::setText(const std::string& name, const std::string& text, bool html) {
    DisplayObject* object = needItem(name).obj.get();
    if (auto* field = dynamic_cast<TextField*>(object)) {
        if (html)
            field->setMarkup(text);
        else
            field->setText(text);
    } else if (auto* button = dynamic_cast<AutoFitButton*>(object)) {
        button->setText(text);
    } else if (auto* combo = dynamic_cast<ComboBox*>(object)) {
        combo->setText(text);
    } else if (auto* check = dynamic_cast<CheckBox*>(object)) {
        check->setText(text);
    }
}

void Form::setTextColor(const std::string& name, uint32_t color) {
    auto* field = dynamic_cast<TextField*>(getItemDisplayObject(name));
    if (!field) return;
    field->setDefaultFormat({.color = color});
    field->setFormat({.color = color});
}

int Form::getSelectedIndex(const std::string& name) const { return needAs<ComboBox>(name).selectedIndex(); }
void Form::setSelectedIndex(const std::string& name, int index) { needAs<ComboBox>(name).setSelectedIndex(index); }
void Form::setList(const std::string& name, std::vector<Value> items) {
    needAs<ComboBox>(name).setItems(std::move(items));
}
bool Form::isChecked(const std::string& name) const { return needAs<CheckBox>(name).checked(); }
void Form::setChecked(const std::string& name, bool checked) { needAs<CheckBox>(name).setChecked(checked); }
// This just stores the limit; a number already in the input stays as it is, and the kind of item
// is not checked.
void Form::setNumberInputMax(const std::string& name, int64_t max) { needItem(name).max = max; }

bool Form::isEnabled(const std::string& name) const {
    DisplayObject* object = needItem(name).obj.get();
    if (auto* combo = dynamic_cast<ComboBox*>(object)) return combo->enabled();
    return object->takesPointer();
}

void Form::setEnabled(const std::string& name, bool enabled) {
    const Item& item = needItem(name);
    DisplayObject* object = item.obj.get();
    if (auto* button = dynamic_cast<AutoFitButton*>(object)) return button->setEnabled(enabled);
    if (auto* combo = dynamic_cast<ComboBox*>(object)) return combo->setEnabled(enabled);
    if (auto* check = dynamic_cast<CheckBox*>(object)) return check->setEnabled(enabled);
    object->setTakesPointer(enabled);
    // The cast below relies on editable being set for text fields alone. Other items stop here,
    // with just the pointer switched.
    if (!item.editable) return;
    auto* field = static_cast<TextField*>(object);
    field->setEditable(enabled);
    field->setBackground(enabled ? CoeConfig::FORM_INPUT_BG_COLOR : disabledBackground);
    setTextColor(name, enabled ? CoeConfig::FORM_INPUT_TEXT_COLOR : disabledText);
}

void Form::setVisible(const std::string& name, bool visible) {
    DisplayObject* object = getItemDisplayObject(name);
    if (!object) return;
    // Visibility is having a parent, which isVisible() reads back. The item still holds a
    // reference, so the object survives being taken off and can be put back.
    if (visible)
        add(object);
    else
        object->removeFromParent();
}

bool Form::isVisible(const std::string& name) const {
    DisplayObject* object = getItemDisplayObject(name);
    return object && object->parent();
}

void Form::setLineVisible(const std::string& name, bool visible) {
    Item& named = needItem(name);
    for (Line& line : iLines) {
        if (std::ranges::find(line.items, &named) == line.items.end()) continue;
        line.hidden = !visible;
        for (Item* item : line.items) {
            if (!item->obj) continue;
            // Showing a line puts back whatever it holds, also an object that setVisible() had
            // taken off by itself.
            if (visible)
                add(item->obj);
            else
                item->obj->removeFromParent();
        }
    }
}

DisplayObject* Form::getItemDisplayObject(const std::string& name) const {
    Item* item = findItem(name);
    return item ? item->obj.get() : nullptr;
}

void Form::reset() {
    for (Item& item : iAllItems) {
        // Items without a stored default are left as they are. The default is read as the control
        // needs it: as a string, an index or a yes or no.
        if (item.defValue.isNothing()) continue;
        if (auto* field = dynamic_cast<TextField*>(item.obj.get())) field->setText(item.defValue.str());
        if (auto* combo = dynamic_cast<ComboBox*>(item.obj.get())) combo->setSelectedIndex(item.defValue.integer());
        if (auto* check = dynamic_cast<CheckBox*>(item.obj.get())) check->setChecked(item.defValue.truthy());
    }
}

bool Form::validate() {
    for (const Line& line : iLines)
        for (const Item* item : line.items) {
            // allowEmpty has to be tested first: the cast holds for text fields alone, and a space
            // has no object. Both rely on allowEmpty staying true for such items, as it is by
            // default. A single blank counts as filled in.
            if (item->allowEmpty || static_cast<TextField&>(*item->obj).length() > 0) continue;
            promptInput(item->obj.get());
            return false;
        }
    return true;
}

void Form::promptInput(DisplayObject* object) {
    if (!iInputPrompt) iInputPrompt = CoeAssets::createObject<DisplayObject>("输入提示");
    // Items and the sign are children of this form, so coordinates can be used directly: an input
    // at 50, 30 gets its sign at 70, 40.
    iInputPrompt->setPosition(object->x() + 20, object->y() + 10);
    add(iInputPrompt);
    listenAnywhere(PointerEvent::PRESS, {this, &Form::hidePrompt});
}

void Form::hidePrompt() {
    if (!iInputPrompt) return;
    iInputPrompt->removeFromParent();
    unlistenAnywhere(PointerEvent::PRESS, {this, &Form::hidePrompt});
}

void Form::focus() {
    // iFirstInput is weak and tests false once the input is gone; without a stage there is no
    // focus to set.
    if (!stage() || !iFirstInput) return;
    stage()->setFocus(iFirstInput.get());
    iFirstInput->select(0, iFirstInput->length());  // what is typed replaces it
}

}  // namespace coe
