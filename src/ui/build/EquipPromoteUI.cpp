#include "ui/build/EquipPromoteUI.h"

namespace ui {

void EquipPromoteUI::build() {}

void EquipPromoteUI::open(const Value&) {}

}  // namespace ui
