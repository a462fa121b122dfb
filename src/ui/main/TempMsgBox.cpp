#include "ui/main/TempMsgBox.h"

namespace ui {

void TempMsgBox::open(const std::string&, bool) {}

}  // namespace ui
