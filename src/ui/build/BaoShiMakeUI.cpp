#include "ui/build/BaoShiMakeUI.h"

namespace ui {

void BaoShiMakeUI::build() {}

void BaoShiMakeUI::open(int) {}

}  // namespace ui
