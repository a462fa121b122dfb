/*
 * Logs in with an account name and password. The fields start with what AccountInfo remembers;
 * onLogin opens the wait and sends them through ask, and onAnswer either tries once more, reports
 * the refusal or stores the session and tells Partner. The wait spans both tries.
 */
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
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    ask(textIn(*iArt, "tfAccount"));
}

// The key is computed over the account exactly as sent, so a second try with another spelling
// needs a new one.
void AccountLoginPanel::ask(const std::string& account) {
    const std::string password = textIn(*iArt, "tfPassword");
    iAsked = account;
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
    const Value& login = answer.data;
    const bool refused = login["dkey"].isNothing();
    // Keyboards of phones add a blank to a word that they know. Some accounts were registered with it.
    const std::string trimmed = game::UtilsStr::trim(iAsked);
    // Ends after one repeat: "anna " is sent as typed, then as "anna", which trimming no longer
    // changes. A query that brought no record isn't repeated, as it says nothing about the name.
    if (refused && login.record() && trimmed != iAsked) return ask(trimmed);
    GamePort::inst().closeModalWait();
    if (refused) {
        // Without an arrived answer there is no refusal to quote, only the query's own error.
        const std::string reason = answer.arrived ? answer.refusal() : answer.error;
        return GamePort::inst().alert(Texts::text("login_failed") + "\n" + reason);
    }
    AccountInfo::uid = login["uid"].str();
    AccountInfo::dkey = login["dkey"].str();
    AccountInfo::time = login["time"].integer();
    AccountInfo::ext = login["ext"].str();
    // Keeps the spelling that was accepted, which may be the trimmed one rather than what stands
    // in the field.
    AccountInfo::account = iAsked;
    AccountInfo::password = textIn(*iArt, "tfPassword");
    Partner::notifyLoggedIn();
}

}  // namespace ui
