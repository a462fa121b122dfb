#include "ui/bag/MyItemsUI.h"

namespace ui {

void MyItemsUI::build() {}

void MyItemsUI::useItem(const std::string&) {}

void MyItemsUI::showGivePanel(const std::string&, const std::string&, int) {}

void MyItemsUI::showSellPanel(const std::string&, const std::string&) {}

void MyItemsUI::updateUI(const std::string&, int, const Value&) {}

}  // namespace ui
