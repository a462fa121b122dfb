#include "app/Game.h"

#include "app/WideScreen.h"
#include "ui/ConfirmDialog.h"
#include "ui/MessageDialog.h"
#include "ui/ModalWaitingUI.h"

namespace app {

Game::Game() = default;
Game::~Game() = default;

void Game::init(ModuleRoot*) {}
void Game::onResourceLoaded1() {}
void Game::onResourceLoaded2() {}
void Game::onLoggedIn() {}
void Game::onLoggedOut() {}
void Game::alert(const std::string&, const std::string&, std::function<void()>) {}
void Game::confirm(const std::string&, std::function<void()>, std::function<void()>) {}
void Game::promptResult(const Value&, bool) {}
void Game::showModalWait(WaitKind) {}
void Game::closeModalWait() {}
void Game::sysMessage(const std::string&) {}
void Game::handleCommand(const std::string&) {}
bool Game::handleUserMenu(const std::string&, const std::string&, const std::string&) { return {}; }
void Game::doFunction(int, const std::string&) {}
void Game::disableInput(bool) {}
void Game::setWideScreen(bool) {}
void Game::doConfirmExit() {}
void Game::exit() {}
SharedStore& Game::cookie() { throw Error("not yet"); }

}  // namespace app
