#include "ui/main/MainUI.h"

namespace ui {

DisplayObject* MainUI::button(const std::string&) { return {}; }

void MainUI::enterFullScreen() {}

void MainUI::exitFullScreen() {}

void MainUI::reset() {}

void MainUI::showFbTools() {}

void MainUI::addQuitButton() {}

void MainUI::showFbResult(int) {}

void MainUI::showPkModel(int) {}

void MainUI::showCountdown(int, const std::string&, bool) {}

void MainUI::updateStickVisible() {}

void MainUI::updatePlayerInfo() {}

void MainUI::setPlayerCoord(int, int) {}

void MainUI::setTime(double) {}

void MainUI::setWeather(int) {}

void MainUI::showCritterStatus(game::Thing*) {}

void MainUI::showPetPanel(bool) {}

void MainUI::showGuaJiSign() {}

void MainUI::hideGuaJiSign() {}

void MainUI::setTasks(const Value&) {}

void MainUI::fireHotkey(int) {}

void MainUI::setHotkeyByButtonIndex(int, const std::string&) {}

void MainUI::updateHotkeys() {}

void MainUI::notifyPreparing(const std::string&, int) {}

void MainUI::notifyCooling(const std::string&, int) {}

}  // namespace ui
