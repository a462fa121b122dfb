#include "ui/login/EntryUI.h"

namespace ui {

void EntryUI::doLogin(bool) {}
void EntryUI::doRegister(bool) {}
void EntryUI::doChooseArea(bool) {}
void EntryUI::doSelectRole() {}

}  // namespace ui
