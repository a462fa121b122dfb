#include "coe/CheckBox.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/Label.h"
#include "stage/input/PointerEvent.h"

namespace coe {

void CheckBox::onMade() {
    UISprite::onMade();
    iBox = CoeAssets::createObject("检查框mobile");
    iBox->setPosition(1, 3);
    iBox->setTakesPointer(false);
    add(iBox);
    setHeight(iBox->height());

    if (iTextField) {
        setPosition(iTextField->x() - iBox->width() - 1, iTextField->y() - 2);
    } else {
        iTextField = make<Label>(CoeConfig::SMALL_FONT_SIZE, CoeConfig::CHECKBOX_TEXT_COLOR);
        iTextField->setWidth(50);
    }
    iTextField->setTakesPointer(false);
    iTextField->setFitsText(true);
    iTextField->setPosition(iBox->x() + iBox->width() + 1, 2);
    add(iTextField);

    setHandCursor(true);
    listen(PointerEvent::PRESS, {this, &CheckBox::onPress});
}

void CheckBox::setChecked(bool checked) {
    iChecked = checked;
    iBox->gotoAndStop(checked ? 2 : 1);
}

void CheckBox::onPress() {
    setChecked(!iChecked);
    dispatch(Event::CHANGE);
}

void CheckBox::setText(const std::string& text) {
    iTextField->setText(text);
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
