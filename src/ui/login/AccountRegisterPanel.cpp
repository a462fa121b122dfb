/*
 * Registers an account and hands it to the login panel. Two equal passwords are needed before
 * anything is sent. Once the server returns an id, the account and password go into AccountInfo,
 * the login panel writes them into its fields, and EntryUI slides or switches back to it. The
 * player still has to log in there.
 */
#include "ui/login/AccountRegisterPanel.h"

#include "core/AccountInfo.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/update/ServerAddressInfo.h"
#include "game/utils/UtilsStr.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"
#include "ui/login/AccountLoginPanel.h"
#include "ui/login/EntryUI.h"
#include "ui/panels.h"

namespace ui {

using core::AccountInfo;
using core::GamePort;
using core::Texts;
using partner::Partner;

// Without the blank that keyboards of phones add to a word they know.
static std::string accountIn(const Container& art) { return game::UtilsStr::trim(textIn(art, "tfAccount")); }

void AccountRegisterPanel::onMade() {
    onTap(*iArt, "btnCreateAccount", {this, &AccountRegisterPanel::onCreate});
    onTap(*iArt, "btnBackToLogin", {this, &AccountRegisterPanel::onBack});
}

void AccountRegisterPanel::onBack() { EntryUI::inst().doLogin(); }

void AccountRegisterPanel::onCreate() {
    const std::string account = accountIn(*iArt), password = textIn(*iArt, "tfPassword");
    if (password != textIn(*iArt, "tfPassword2")) return GamePort::inst().alert(Texts::text("passwords_differ"));
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    iQuery->ask(
        game::ServerAddressInfo::current().register_,
        {{"qd", Partner::ID},
         {"client_id", AccountInfo::clientID},
         {"name", account},
         {"pwd", password},
         {"ckey", partner::ckey({Partner::ID, AccountInfo::clientID, account, password}, AccountInfo::ENTRY_KEY)}},
        {this, &AccountRegisterPanel::onAnswer});
}

// The checks go from the outside in: no connection, no readable record, then a record without an
// id, which is a refusal with a reason of its own.
void AccountRegisterPanel::onAnswer(const partner::WebAnswer& answer) {
    GamePort::inst().closeModalWait();
    if (!answer.arrived) return GamePort::inst().alert(Texts::text("register_no_network"));
    if (!answer.data.record()) return GamePort::inst().alert(Texts::text("register_no_answer"));
    if (answer.data["id"].isNothing()) return GamePort::inst().alert(answer.refusal());
    // Trimmed in the same way as when it was sent, so the login gets the name that was registered.
    AccountInfo::account = accountIn(*iArt);
    AccountInfo::password = textIn(*iArt, "tfPassword");
    // Reads AccountInfo, so both values must be stored before.
    iLogin->showAccount();
    EntryUI::inst().doLogin();
}

}  // namespace ui
