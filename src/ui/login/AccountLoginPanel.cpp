#include "ui/login/AccountLoginPanel.h"

#include "core/AccountInfo.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/update/ServerAddressInfo.h"
#include "game/utils/UtilsStr.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"
#include "ui/login/EntryUI.h"
#include "ui/panels.h"

namespace ui {

using core::AccountInfo;
using core::GamePort;
using core::Texts;
using partner::Partner;

std::string accountIn(const Container& art) { return game::UtilsStr::trim(textIn(art, "tfAccount")); }

void AccountLoginPanel::onMade() {
    onTap(*iArt, "btnLogin", {this, &AccountLoginPanel::onLogin});
    onTap(*iArt, "btnRegister", {this, &AccountLoginPanel::onRegister});
    showAccount();
}

void AccountLoginPanel::showAccount() {
    fill(*iArt, {{"tfAccount", AccountInfo::account}, {"tfPassword", AccountInfo::password}});
}

void AccountLoginPanel::onRegister() { EntryUI::inst().doRegister(); }

void AccountLoginPanel::onLogin() {
    const std::string account = accountIn(*iArt), password = textIn(*iArt, "tfPassword");
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    iQuery->ask(
        game::ServerAddressInfo::current().login,
        {{"qd", Partner::ID},
         {"client_id", AccountInfo::clientID},
         {"uid", account},
         {"pwd", password},
         {"ckey", partner::ckey({Partner::ID, AccountInfo::clientID, account, password}, AccountInfo::ENTRY_KEY)}},
        {this, &AccountLoginPanel::onAnswer});
}

void AccountLoginPanel::onAnswer(const partner::WebAnswer& answer) {
    GamePort::inst().closeModalWait();
    const Value& login = answer.data;
    if (login["dkey"].isNothing()) {
        const std::string reason = answer.arrived ? answer.refusal() : answer.error;
        return GamePort::inst().alert(Texts::text("login_failed") + "\n" + reason);
    }
    AccountInfo::uid = login["uid"].str();
    AccountInfo::dkey = login["dkey"].str();
    AccountInfo::time = login["time"].integer();
    AccountInfo::ext = login["ext"].str();
    AccountInfo::account = accountIn(*iArt);
    AccountInfo::password = textIn(*iArt, "tfPassword");
    Partner::notifyLoggedIn();
}

}  // namespace ui
