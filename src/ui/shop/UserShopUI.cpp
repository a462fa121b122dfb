#include "ui/shop/UserShopUI.h"

namespace ui {

void UserShopUI::build() {}

void UserShopUI::open(const std::string&, const std::string&) {}

void UserShopUI::onBuy(const std::string&, int64_t, double) {}

}  // namespace ui
