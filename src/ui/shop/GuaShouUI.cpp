#include "ui/shop/GuaShouUI.h"

namespace ui {

void GuaShouUI::setItem(const std::string&, std::optional<double>, int) {}

}  // namespace ui
