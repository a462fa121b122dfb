#include "ui/main/NPCInfoUI.h"

namespace ui {

void NPCInfoUI::build() {}

void NPCInfoUI::open(const std::string&) {}

}  // namespace ui
