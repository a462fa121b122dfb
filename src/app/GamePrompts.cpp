#include "app/Game.h"
#include "coe/WindowManager.h"
#include "ui/ConfirmDialog.h"
#include "ui/MessageDialog.h"
#include "ui/ModalWaitingUI.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/TempMsgBox.h"

// What every screen tells and asks the player.
namespace app {

// The veil of a wait lies over everything but a question or message: it would take the taps that answer.
void Game::placeVeil() {
    if (!iModalWaitingUI->parent()) return;
    add(iModalWaitingUI);
    if (iMessageDialog->isShowing() || iConfirmDialog->isShowing()) add(&coe::WindowManager::inst());
}

void Game::alert(const std::string& text, const std::string& caption, std::function<void()> done) {
    iMessageDialog->open(text, caption, std::move(done));
}

void Game::confirm(const std::string& question, std::function<void()> yes, std::function<void()> no) {
    iConfirmDialog->open(question, [yes = std::move(yes), no = std::move(no)](int choice) {
        if (const auto& chosen = choice == ui::ConfirmDialog::YES ? yes : no) chosen();
        return false;
    });
}

void Game::promptResult(const Value& result, bool inBox) {
    const std::string text = result["msg"].str();
    if (text.empty()) return;
    const bool failed = result["code"].integer() != 0;
    if (failed && inBox)
        alert(text);
    else
        ui::TempMsgBox::inst().open(text, failed);
}

void Game::showModalWait(WaitKind kind) {
    iModalWaitingUI->show(kind);
    placeVeil();
}

void Game::closeModalWait() {
    if (iModalWaitingUI) iModalWaitingUI->removeFromParent();
}

void Game::sysMessage(const std::string& text) {
    if (!text.empty()) ui::ChatHandler::inst().addSysMsg(text, false);
}

}  // namespace app
