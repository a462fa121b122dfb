#include "ui/character/MyInfoUI.h"

namespace ui {

void MyInfoUI::build() {}

}  // namespace ui
