#include "ui/skill/SelectFamilyUI.h"

namespace ui {

void SelectFamilyUI::build() {}

}  // namespace ui
