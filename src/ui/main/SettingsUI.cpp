#include "ui/main/SettingsUI.h"

namespace ui {

void SettingsUI::build() {}

}  // namespace ui
