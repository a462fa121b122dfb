#include "ui/shop/MyShopUI.h"

namespace ui {

void MyShopUI::build() {}

}  // namespace ui
