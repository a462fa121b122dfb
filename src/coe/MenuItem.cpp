/*
 * Builds a menu row from a background, a caption and, if the owner's options ask for it, a check
 * box. The height follows the caption and the width comes from outside, so both setText() and
 * setWidth() place the text again.
 */
#include "coe/MenuItem.h"

#include <cmath>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/ListView.h"
#include "coe/ports/TooltipPort.h"

namespace coe {

void MenuItem::create(ListView& owner) {
    iBackground = CoeAssets::createObject("下拉菜单项目");
    iBackground->setTakesPointer(false);
    add(iBackground);
    iTextColor = CoeConfig::MENU_TEXT_COLOR;
    iTextField = make<Label>(CoeConfig::POPUP_MENU_FONT_SIZE, iTextColor, Align::left, false);
    iTextField->setFitsText(true);
    iTextField->setY(2);
    add(iTextField);
    // Without the option iCheckBox stays null, which placeText() and setChecked() rely on.
    if (!owner.getUserData<bool>(CoeConfig::OPT_HAS_CHECK_BOX).value_or(false)) return;
    iCheckBox = CoeAssets::createObject("下拉菜单检查框mobile");
    iCheckBox->setX(3);
    iCheckBox->setTakesPointer(false);
    iCheckBox->gotoAndStop(3);
    add(iCheckBox);
}

void MenuItem::setWidth(double width) {
    iBackground->setWidth(width);
    placeText();
}

void MenuItem::setText(const std::string& caption) {
    iTextField->show(caption);
    // The text begins at 2, so 4 more leaves 2 pixels above and below.
    iBackground->setHeight(iTextField->height() + 4);
    placeText();
}

void MenuItem::placeText() {
    // Beside a check box the text starts at a fixed place; otherwise it is centred, so 37 in 100
    // starts at 31.
    iTextField->setX(iCheckBox ? 20 : std::floor((iBackground->width() - iTextField->width()) / 2));
}

void MenuItem::setChecked(std::optional<bool> checked) {
    if (!iCheckBox) return;
    // No value shows frame 3, true frame 2 and false frame 1. The box is then centred in the
    // present height, so the text should be set before.
    iCheckBox->gotoAndStop(!checked ? 3 : *checked ? 2 : 1);
    iCheckBox->setY(std::floor((getHeight() - iCheckBox->height()) / 2));
}

void MenuItem::setTextColor(std::optional<uint32_t> color) {
    iTextColor = color.value_or(CoeConfig::MENU_TEXT_COLOR);
    iTextField->setColor(iTextColor);
}

void MenuItem::setTips(const std::string& tips) {
    TooltipPort::inst().unmount(this);
    TooltipPort::inst().mountText(this, tips);
}

void MenuItem::onRollOver() {
    iTextField->setColor(CoeConfig::MENU_HOVER_TEXT_COLOR);
    iBackground->gotoAndStop(2);
}

void MenuItem::onRollOut() {
    // Goes back to the stored color, which hovering leaves untouched.
    iTextField->setColor(iTextColor);
    iBackground->gotoAndStop(1);
}

}  // namespace coe
