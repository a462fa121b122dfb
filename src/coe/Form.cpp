/*
 * Collects the controls of a form line by line and records what a later layout needs. Each adding
 * method makes and sets up its object, then hands it to addItem(), which files it under its line
 * and its name and shows it. Items are owned by iAllItems, while lines, the name table and button
 * listeners refer to them by address, so that container must not move its elements as it grows.
 * Changes to the content clear iLayoutUpdated. A width given as a text names a group, and join()
 * notes its members.
 */
#include "coe/Form.h"

#include "coe/CoeAssets.h"
#include "coe/TypedNumber.h"
#include "core/EventConfig.h"
#include "stage/input/KeyEvent.h"

namespace coe {

using core::EventConfig;

namespace {

constexpr int multilineLeading = 5, buttonSpace = 2, buttonOffset = 6, inputMargin = 3;
constexpr double inputWidth = 200, numberWidth = 100, controlWidth = 100, groupTextWidth = 20, groupControlWidth = 50;

}  // namespace

// Adding

std::string Form::startItem(const std::string& name) {
    if (iLines.empty()) newLine();
    iLayoutUpdated = false;
    if (!name.empty()) return name;
    // The automatic name is the line's index and the number of items already on it: the third item
    // of the second line is "1_2". Spaces count too.
    return std::to_string(iLines.size() - 1) + "_" + std::to_string(iLines.back().items.size());
}

Form::Item& Form::addItem(const std::string& givenName, const Ref<DisplayObject>& object) {
    // A name that the caller has already got from startItem() comes back unchanged, so asking
    // twice does no harm.
    const std::string name = startItem(givenName);
    object->setName(name);
    // The object's present x and y are remembered with the item, so a caller that wants an offset
    // sets the position before this call.
    Item& item = iAllItems.emplace_back(Item{object, object->x(), object->y()});
    iLines.back().items.push_back(&item);
    // With a repeated name the later item takes over the lookup, while the earlier one stays on
    // its line.
    iItems[name] = &item;
    add(object);
    return item;
}

void Form::join(const std::string& group, const Ref<DisplayObject>& object) {
    auto* field = dynamic_cast<TextField*>(object.get());
    // The line index is that of the last line, so an object joins after addItem() or startItem()
    // has made sure that there is one.
    iWidths[group].push_back({object, static_cast<int>(iLines.size()) - 1, field && field->fitsText()});
}

void Form::setItemWidth(DisplayObject* object, const Value& width, double usual, double inGroup) {
    // For a combo box no width gives 100, a group name gives 50 to begin with, and the number 80
    // gives 80.
    object->setWidth(width.isText() ? inGroup : width.isNothing() ? usual : width.integer());
}

TextField* Form::addText(const std::string& givenName, const Value& width, const std::string& text,
                         std::optional<uint32_t> color, Align align, int flags) {
    // The name is settled before the field is added, because a link's address below contains it.
    const std::string name = startItem(givenName);
    const bool multiline = flags & MULTILINE_TEXT, fixed = width.isNumber();
    auto field = make<TextField>();
    TextFormat format{.font = CoeConfig::DEFAULT_FONT,
                      .size = flags & LARGE_FONT ? CoeConfig::LARGE_FONT_SIZE : CoeConfig::SMALL_FONT_SIZE,
                      .color = color.value_or(CoeConfig::FORM_TEXT_COLOR),
                      .bold = true,
                      .underline = (flags & (UNDERLINE | URL_TEXT)) != 0,
                      .align = align};
    if (flags & URL_TEXT) format.url = "event:" + name;
    if (multiline && !width.isNothing()) format.leading = multilineLeading;
    field->setDefaultFormat(format);
    field->setFilters(iTextFilters);
    field->setSelectable(flags & SELECTABLE);
    field->setHeight(CoeConfig::FORM_TEXTFIELD_HEIGHT);
    // Without a width the field starts at 15 times the small font size, 300 pixels for a size of
    // 20. A group member starts at 20.
    field->setWidth(fixed ? width.integer() : width.isNothing() ? 15 * CoeConfig::SMALL_FONT_SIZE : groupTextWidth);
    field->setMultiline(multiline);
    // Only a multiline text with a width in numbers wraps. A single line with such a width is the
    // one kind that does not fit itself to its text.
    field->setWraps(multiline && fixed);
    field->setFitsText(multiline || !fixed);
    field->setShrinks(true);
    if (flags & HTML_TEXT)
        field->setMarkup(text);
    else
        field->setText(text);
    addItem(name, field);
    if (width.isText()) join(width.str(), field);
    return field.get();
}

Form* Form::addCap(const std::string& text, uint32_t color, const std::string& name, const Value& width, Align align) {
    addText(name, width, text, color, align);
    return this;
}

// These captions share the width group "caption".
Form* Form::addCapAligned(const std::string& text, uint32_t color) { return addCap(text, color, {}, "caption"); }

// What all editable fields have.
void Form::prepareInput(Item& item) {
    auto* field = static_cast<TextField*>(item.obj.get());
    item.editable = true;
    field->setEditable(true);
    field->listen(KeyEvent::DOWN, {this, &Form::hidePrompt});
    field->listen(Event::CHANGE, {this, &Form::hidePrompt});  // input methods need no keys
    // Read-only inputs never get here, so the first input is the first one that can be edited.
    if (!iFirstInput) iFirstInput = field;
}

TextField* Form::addInput(const std::string& name, const Value& width, const std::string& text, int rows, Align align,
                          int flags) {
    auto field = make<TextField>();
    field->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT,
                             .size = flags & LARGE_FONT ? CoeConfig::LARGE_FONT_SIZE : CoeConfig::SMALL_FONT_SIZE,
                             .color = CoeConfig::FORM_INPUT_TEXT_COLOR,
                             .bold = true,
                             .align = align,
                             .leftMargin = inputMargin,
                             .rightMargin = inputMargin});
    field->setBackground(CoeConfig::FORM_INPUT_BG_COLOR);
    field->setBorder(0);
    setItemWidth(field.get(), width, inputWidth, inputWidth);
    // Zero or negative rows count as one; 3 rows of 24 make 72 pixels.
    field->setHeight(std::max(1, rows) * CoeConfig::FORM_TEXTFIELD_HEIGHT);
    field->setMultiline(rows > 1);
    field->setWraps(rows > 1);
    field->setMasked(flags & INPUT_PASSWORD);
    if (flags & INPUT_NUMBER) field->setAllowed("0-9");
    field->setText(text);
    Item& item = addItem(name, field);
    item.defValue = text;
    item.allowEmpty = flags & INPUT_ALLOW_EMPTY;
    if (width.isText()) join(width.str(), field);
    if (!(flags & INPUT_READONLY)) prepareInput(item);
    return field.get();
}

TextField* Form::addNumberInput(const std::string& givenName, const std::string& text, int64_t max) {
    // Must be fixed before the minus button goes in, which would raise the count in an automatic
    // name. A field "0_0" gets the buttons "-0_0" and "+0_0".
    const std::string name = startItem(givenName);
    auto field = make<TextField>();
    field->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT,
                             .size = CoeConfig::SMALL_FONT_SIZE,
                             .color = CoeConfig::FORM_INPUT_TEXT_COLOR,
                             .align = Align::center});
    field->setBackground(CoeConfig::FORM_INPUT_BG_COLOR);
    field->setBorder(0);
    field->setWidth(numberWidth);
    field->setHeight(CoeConfig::FORM_TEXTFIELD_HEIGHT);
    field->setAllowed("0-9");
    field->setText(text);

    auto addButton = [&](const char* symbol, const char* sign, double x) {
        Ref<Clip> button = CoeAssets::createObject(symbol);
        // Set before addItem(), which remembers it.
        button->setPosition(x, buttonOffset);
        addItem(sign + name, button);
        return button;
    };
    Ref<Clip> less = addButton("按钮减", "-", 1);
    Item& item = addItem(name, field);
    // Adds another item while the reference to the input's item is held, and the listeners below
    // keep that reference for later taps.
    Ref<Clip> more = addButton("按钮加", "+", 4);
    item.defValue = text;
    item.allowEmpty = false;
    item.max = max;
    less->listen(EventConfig::CLICK, {this, "less", [this, &item](Event&) { step(item, -1); }});
    more->listen(EventConfig::CLICK, {this, "more", [this, &item](Event&) { step(item, 1); }});
    prepareInput(item);
    return field.get();
}

void Form::step(Item& input, int by) {
    auto& field = static_cast<TextField&>(*input.obj);
    // A max of 0 or less means no limit of its own, and the largest 32-bit number stands in.
    const int64_t most = input.max > 0 ? input.max : std::numeric_limits<int32_t>::max();
    const int64_t value = typedNumber(field.text(), std::max<int64_t>(most, std::numeric_limits<int32_t>::max()));
    // With a max of 99 the plus button goes from 98 to 99 and then does nothing; the minus button
    // stops at 0.
    if (by < 0 ? value <= 0 : value >= most) return;
    field.setText(std::to_string(value + by));
    // Sent by hand so that a tap on a button reaches the same listeners as typing, hidePrompt()
    // among them.
    field.dispatch(Event::CHANGE);
}

ComboBox* Form::addComboBox(const std::string& name, const Value& width, std::vector<Value> items, int selectedIndex) {
    auto box = make<ComboBox>();
    setItemWidth(box.get(), width, controlWidth, groupControlWidth);
    box->setItems(std::move(items));
    // Follows setItems(), which selects the first value and would undo an earlier choice.
    box->setSelectedIndex(selectedIndex);
    addItem(name, box).defValue = selectedIndex;
    if (width.isText()) join(width.str(), box);
    return box.get();
}

CheckBox* Form::addCheckBox(const std::string& name, const Value& width, const std::string& label, bool checked) {
    auto box = make<CheckBox>();
    setItemWidth(box.get(), width, controlWidth, groupControlWidth);
    box->setTextColor(CoeConfig::FORM_CAPTION_COLOR);
    box->setTextFilters(iTextFilters);
    if (!label.empty()) box->setText(label);
    box->setChecked(checked);
    addItem(name, box).defValue = checked;
    if (width.isText()) join(width.str(), box);
    return box.get();
}

AutoFitButton* Form::addButton(const std::string& name, const std::string& label, Align align, int flags) {
    auto button = make<AutoFitButton>(flags);
    if (!label.empty()) button->setText(label);
    Item& item = addItem(name, button);
    item.align = align;
    item.space = buttonSpace;
    return button.get();
}

DisplayObject* Form::addObject(const std::string& name, const Value& width, const Ref<DisplayObject>& object,
                               Align align, int flags) {
    // Without a number the object keeps the width it came with, also in a group.
    if (width.isNumber()) object->setWidth(width.integer());
    Item& item = addItem(name, object);
    item.align = align;
    item.as_backgroud = flags & AS_BACKGROUND;
    if (width.isText()) join(width.str(), object);
    return object.get();
}

void Form::addSpace(int pixels) {
    // Returns before startItem(), so an empty space opens no first line.
    if (pixels == 0) return;
    startItem({});
    // This item has no object and no entry by name, so code that walks a line must expect a null
    // object.
    iLines.back().items.push_back(&iAllItems.emplace_back(Item{.space = pixels}));
}

AutoFitButton* Form::addActionButton(const std::string& name, const std::string& label) {
    auto button = make<AutoFitButton>();
    // Asks before the button is stored: the first one becomes the main button, later ones are
    // quiet.
    button->setKind(iActionButtons.empty() ? AutoFitButton::Kind::main : AutoFitButton::Kind::quiet);
    button->setText(label);
    button->setName(name);
    iActionButtons.push_back(button);
    // Action buttons belong to no line, and one without a name gets no item at all.
    if (!name.empty()) iItems[name] = &iAllItems.emplace_back(Item{button});
    iLayoutUpdated = false;
    add(button);
    return button.get();
}

void Form::newLine(bool background, int extraMargin) {
    Ref<DisplayObject> bg;
    if (background && !iLineBgClass.empty()) {
        bg = CoeAssets::createObject<DisplayObject>(iLineBgClass);
        // The count before the line is added equals its index, so the first background is
        // "__line0".
        bg->setName("__line" + std::to_string(iLines.size()));
        bg->setTakesPointer(false);
        // Goes in at the bottom, behind the controls already there.
        addAt(bg, 0);
    }
    addLine(bg, extraMargin);
}

void Form::br(int extraMargin) {
    if (iLines.empty()) throw Error("A form's first line cannot go on from another one");
    // Both lines hold the same background object, so one picture serves them together.
    addLine(iLines.back().bg, extraMargin);
}

void Form::addLine(const Ref<DisplayObject>& background, int extraMargin) {
    // The extra margin is stored with the line above the new one, so it has no effect on a first
    // line.
    if (!iLines.empty()) iLines.back().deltaMargin = extraMargin;
    iLines.push_back({.bg = background});
    iLayoutUpdated = false;
}

}  // namespace coe
