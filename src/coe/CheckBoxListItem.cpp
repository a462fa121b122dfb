/*
 * Builds a list row from a background and a check box, both closed to the pointer so that taps
 * reach the row. create() runs first, because the other methods use the parts it makes.
 */
#include "coe/CheckBoxListItem.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/ListView.h"
#include "core/EventConfig.h"

namespace coe {

void CheckBoxListItem::create(ListView& owner) {
    iTextColor = owner.getUserData<uint32_t>(CoeConfig::OPT_TEXT_COLOR).value_or(CoeConfig::LIST_TEXT_COLOR);
    iHoverTextColor =
        owner.getUserData<uint32_t>(CoeConfig::OPT_HOVER_TEXT_COLOR).value_or(CoeConfig::LIST_HOVER_TEXT_COLOR);
    iBackground = CoeAssets::createObject("列表项目");
    iBackground->setTakesPointer(false);
    add(iBackground);
    iCheckBox = make<CheckBox>();
    iCheckBox->setTakesPointer(false);
    add(iCheckBox);
    iBackground->setHeight(iCheckBox->height());
    setHandCursor(true);
    listen(core::EventConfig::CLICK, {this, &CheckBoxListItem::onTap});
}

void CheckBoxListItem::setWidth(double width) {
    iBackground->setWidth(width);
    // The 30 pixels kept from the text are what fit() adds back: a row of 200 has a text of 170.
    iCheckBox->textField()->setWidth(width - 30);
}

void CheckBoxListItem::setText(const std::string& caption) {
    iCheckBox->setText(caption);
    fit();
}

void CheckBoxListItem::setHtmlText(const std::string& markup) {
    iCheckBox->textField()->setMarkup(markup);
    fit();
}

void CheckBoxListItem::setColor(uint32_t color) {
    // Both colours change, or the next roll-over or roll-out would bring an old one back.
    iTextColor = iHoverTextColor = color;
    iCheckBox->setTextColor(color);
}

}  // namespace coe
