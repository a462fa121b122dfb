#include "ui/main/PKModeUI.h"

namespace ui {

void PKModeUI::build() {}

}  // namespace ui
