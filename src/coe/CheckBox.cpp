/*
 * Builds the control from a box clip and a label, either its own or one taken over from a layout,
 * and keeps the tick and the width in step with them.
 */
#include "coe/CheckBox.h"

#include <cmath>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/Label.h"
#include "core/EventConfig.h"

namespace coe {

void CheckBox::onMade() {
    UISprite::onMade();
    iBox = CoeAssets::createObject("检查框mobile");
    iBox->setX(1);
    iBox->setTakesPointer(false);
    add(iBox);
    setHeight(iBox->height());

    const bool given = iTextField != nullptr;
    if (!given) {
        iTextField = make<Label>(CoeConfig::SMALL_FONT_SIZE, CoeConfig::CHECKBOX_TEXT_COLOR);
        iTextField->setWidth(50);
    }
    // The label in the middle of the box.
    const double x = iBox->x() + iBox->width() + 1, y = std::floor((iBox->height() - iTextField->height()) / 2);
    // With a label at x = 100 and a box 20 wide, x is 22 and the control goes to 78, so the label
    // stays where it was.
    if (given) setPosition(iTextField->x() - x, iTextField->y() - y);
    iTextField->setPosition(x, y);
    iTextField->setTakesPointer(false);
    iTextField->setFitsText(true);
    add(iTextField);

    setHandCursor(true);
    listen(core::EventConfig::CLICK, {this, &CheckBox::onTap});
}

void CheckBox::setChecked(bool checked) {
    iChecked = checked;
    iBox->gotoAndStop(checked ? 2 : 1);
}

void CheckBox::onTap() {
    // The state changes before the event, so listeners read the new value.
    setChecked(!iChecked);
    dispatch(Event::CHANGE);
}

void CheckBox::setText(const std::string& text) {
    iTextField->setText(text);
    // The base method is called because the override would also set the label's width.
    if (autoSize()) UISprite::setWidth(iTextField->x() + iTextField->width());
}

void CheckBox::setWidth(double width) {
    UISprite::setWidth(width);
    iTextField->setWidth(width - iTextField->x());
}

void CheckBox::setTextColor(uint32_t color) {
    iTextField->setDefaultFormat({.color = color});
    iTextField->setFormat({.color = color});
}

void CheckBox::setEnabled(bool enabled) {
    setTakesPointer(enabled);
    iBox->setFilters(enabled ? Filters{} : Filters{CoeConfig::GRAY_FILTER});
}

}  // namespace coe
