#include "ui/main/HotkeyBar.h"

namespace ui {

HotkeyBar::HotkeyBar(const Ref<Sprite>& panel) : panel_(panel) {}

void HotkeyBar::updateHotkeys() {}

void HotkeyBar::setHotkeyByButtonIndex(int, const std::string&) {}

void HotkeyBar::fireHotkey(int) {}

void HotkeyBar::notifyPreparing(const std::string&, int) {}

void HotkeyBar::notifyCooling(const std::string&, int) {}

void HotkeyBar::updateNuQi(int) {}

void HotkeyBar::show() {}

void HotkeyBar::hide() {}

}  // namespace ui
