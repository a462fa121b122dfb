/*
 * Builds a row from a background clip and a caption, and shows its state by a frame of the clip
 * together with a text color. create() reads the colors, size and filters from the list once;
 * after that setSelected() and the roll methods choose between the stored values and pass them to
 * show().
 */
#include "coe/ListItem.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/ListView.h"

namespace coe {

namespace {
constexpr int normal = 1, hover = 2, selected = 3;
}

void ListItem::create(ListView& owner) {
    auto color = [&](const char* key, uint32_t usual) { return owner.getUserData<uint32_t>(key).value_or(usual); };
    iTextColor = color(CoeConfig::OPT_TEXT_COLOR, CoeConfig::LIST_TEXT_COLOR);
    iHoverTextColor = color(CoeConfig::OPT_HOVER_TEXT_COLOR, CoeConfig::LIST_HOVER_TEXT_COLOR);
    iSelectedTextColor = color(CoeConfig::OPT_SELECTED_TEXT_COLOR, CoeConfig::LIST_SELECTED_TEXT_COLOR);
    // An unset size and a size of 0 both end as the usual one.
    int size = owner.getUserData<int>(CoeConfig::OPT_FONT_SIZE).value_or(0);

    iBackground = CoeAssets::createObject("列表项目");
    iBackground->setHeight(CoeConfig::LIST_ITEM_HEIGHT);
    iBackground->setTakesPointer(false);
    add(iBackground);

    iTextField = make<Label>(size ? size : CoeConfig::SMALL_FONT_SIZE, iTextColor, Align::center);
    iTextField->setFilters(owner.getUserData<Filters>(CoeConfig::OPT_TEXT_FILTERS).value_or(Filters()));
    iTextField->setX(2);
    iTextField->setWidth(50);
    iTextField->centerIn(CoeConfig::LIST_ITEM_HEIGHT);
    add(iTextField);
}

// Leaves 2 pixels on each side of the caption: a row of 100 has its text from 2 to 98.
void ListItem::setWidth(double width) {
    iBackground->setWidth(width);
    iTextField->setWidth(width - 4);
}

void ListItem::setColor(uint32_t color) {
    // All three change, or the next change of state would bring an old color back.
    iTextColor = iHoverTextColor = iSelectedTextColor = color;
    iTextField->setColor(color);
}

void ListItem::setSelected(bool isSelected) {
    iSelected = isSelected;
    isSelected ? show(selected, iSelectedTextColor) : show(normal, iTextColor);
}

void ListItem::onRollOver() {
    // Selection wins over hovering, so a selected row keeps its look when the pointer comes or
    // goes.
    if (!iSelected) show(hover, iHoverTextColor);
}

void ListItem::onRollOut() {
    if (!iSelected) show(normal, iTextColor);
}

void ListItem::show(int frame, uint32_t color) {
    iBackground->gotoAndStop(frame);
    iTextField->setColor(color);
}

}  // namespace coe
