#include "ui/shop/NPCShopUI.h"

namespace ui {

void NPCShopUI::build() {}

void NPCShopUI::open(const std::string&, const Value&) {}

void NPCShopUI::onBuy(const std::string&, int64_t, double) {}

}  // namespace ui
