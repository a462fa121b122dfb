/*
 * Adapts the stall window to the player's own goods: a refresh drops the selection and the list
 * that follows selects the first cell, while a renewal leaves the selection alone.
 */
#include "ui/shop/MyShopUI.h"

#include "mv/Player.h"

namespace ui {

std::string MyShopUI::ownerId() const { return mv::Player::inst().id(); }

void MyShopUI::addHeading(coe::Form& form) {
    form.addObject("title", {}, core::SwfLib::createObject("t我的摊位Mobile", "ui_common"), Align::center);
    form.newLine();
}

void MyShopUI::refresh() {
    cells_->setSelectedIndex(-1);
    StallUI::refresh();
}

void MyShopUI::onList(const Value& list) {
    StallUI::onList(list);
    if (cells_->selectedIndex() < 0) cells_->setSelectedIndex(0);
}

}  // namespace ui
