#include "ui/character/UserInfoUI.h"

namespace ui {

void UserInfoUI::build() {}

void UserInfoUI::open(const std::string&) {}

}  // namespace ui
