#include "ui/main/TaskUI.h"

namespace ui {

void TaskUI::build() {}

void TaskUI::open(const std::string&) {}

}  // namespace ui
