#include "ui/main/TaskDetailsUI.h"

namespace ui {

void TaskDetailsUI::build() {}

}  // namespace ui
