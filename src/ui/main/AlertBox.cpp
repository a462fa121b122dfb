#include "ui/main/AlertBox.h"

namespace ui {

void AlertBox::show(const std::string&) {}

}  // namespace ui
