/*
 * Lists the server areas and takes the player into the one he picks. A refresh fetches the list,
 * from which preselect finds the tab and row to show, and update fills the list for the selected
 * tab. Entering sends the area's id with the login to the entry address; a good answer stores
 * host, key and ids in GameLine and AccountInfo and goes on to the roles. Both queries run behind
 * a modal wait, which each answer closes before anything else.
 */
#include "ui/login/AccountChooseAreaPanel.h"

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/update/ServerAddressInfo.h"
#include "partner/Partner.h"
#include "ui/login/EntryUI.h"
#include "ui/login/ServerItem.h"
#include "ui/panels.h"

namespace ui {

using core::AccountInfo;
using core::GamePort;
using core::Texts;
using partner::Partner;

static constexpr int tabCount = 3;

void AccountChooseAreaPanel::onMade() {
    onTap(*iArt, "btnEnterGame", {this, &AccountChooseAreaPanel::onEnter});
    onTap(*iArt, "btnReturnToLogin", {this, &AccountChooseAreaPanel::onReturn});

    iList = placeList<ServerItem>(*iArt, "mcArea");
    // A tap on a row enters at once, just like the button; both read the list's selection.
    iList->listen(coe::ItemEvent::CLICK, {this, &AccountChooseAreaPanel::onEnter});
    iTabs = makeTabs(*iArt, numberedTabs("mcArea", tabCount), {this, &AccountChooseAreaPanel::update});
}

// ---- the list

void AccountChooseAreaPanel::refresh() {
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    iListQuery->ask(game::ServerAddressInfo::current().areaList,
                    {{"act", "4"},
                     {"client_id", AccountInfo::clientID},
                     {"qd", Partner::ID},
                     {"uid", AccountInfo::uid},
                     {"ver", "1"}},
                    {this, &AccountChooseAreaPanel::onAreas});
}

// Only an answer with areas replaces info_, so a failed refresh leaves the earlier list usable.
void AccountChooseAreaPanel::onAreas(const partner::WebAnswer& answer) {
    GamePort::inst().closeModalWait();
    if (!answer.arrived) return GamePort::inst().alert(Texts::text("areas_no_network"));
    if (!answer.data["areas"].list()) return GamePort::inst().alert(Texts::text("areas_no_answer"));
    info_ = answer.data;
    preselect();
    update();
}

// The area of the last time; else the first one in which the player has a role, or that the server prefers.
void AccountChooseAreaPanel::preselect() {
    // The area of the last time wins wherever it stands, while a candidate counts only as long as
    // nothing is found. With a role in tab 0, row 1 and the last area in tab 2, row 4, the result
    // is tab 2, row 4.
    int tab = -1;
    row_ = -1;
    for (int t = 0; t < tabCount; ++t) {
        const List* areas = info_["areas"][t].list();
        for (int i = 0; areas && i < int(areas->size()); ++i) {
            const Value& area = areas->get(i);
            const bool last = area["id"].str() == AccountInfo::areaID;
            const bool candidate = area["rna"].truthy() || area["pri"].truthy();
            if (last || (candidate && tab < 0)) tab = t, row_ = i;
        }
    }
    iTabs->setSelectedIndex(std::max(tab, 0));
}

void AccountChooseAreaPanel::update() {
    if (info_.isNothing()) return;
    fillRows(*iList, info_["areas"][iTabs->selectedIndex()]);
    // Nothing was preselected, so the last row is taken: of 5 rows, row 4. An empty tab leaves -1,
    // and the next update tries again.
    if (row_ < 0) row_ = iList->itemCount() - 1;
    iList->setSelectedIndex(row_);
    iList->refresh();
}

// ---- the way in

void AccountChooseAreaPanel::onReturn() { Partner::login(); }

// The selected area's own value goes first; the one beside the list of areas serves when that is
// empty or no row is selected.
std::string AccountChooseAreaPanel::address(const char* field) const {
    const auto* row = iList->getItem<ServerItem>(iList->selectedIndex());
    const std::string own = row ? row->data()[field].str() : "";
    return own.empty() ? info_[field].str() : own;
}

void AccountChooseAreaPanel::onEnter() {
    const auto* row = iList->getItem<ServerItem>(iList->selectedIndex());
    if (!row) return;
    if (!Partner::isLoggedIn()) return GamePort::inst().alert(Texts::text("login_first"), "", &Partner::login);
    GamePort::inst().showModalWait(core::WaitKind::CONNECTING);
    iEntryQuery->ask(address("entry"), Partner::getLoginVariables(row->data()["id"].str()),
                     {this, &AccountChooseAreaPanel::onEntered});
}

void AccountChooseAreaPanel::onEntered(const partner::WebAnswer& answer) {
    GamePort::inst().closeModalWait();
    const Value& entry = answer.data;
    if (!answer.arrived) return GamePort::inst().alert(Texts::text("entry_no_network"));
    if (!entry["code"].isNothing()) return GamePort::inst().alert(answer.refusal());
    // Without a server and a key for it there is no way on.
    if (entry["host"].str().empty() || entry["key"].str().empty())
        return GamePort::inst().alert(Texts::text("entry_no_answer"));
    Partner::forgetLogin();
    // An answer without an id or area keeps the value known before.
    AccountInfo::uid = entry["id"].str(AccountInfo::uid);
    AccountInfo::key = entry["key"].str();
    core::GameLine::inst().setServer(entry["host"].str(), entry["port"].integer());
    AccountInfo::areaID = entry["area"].str(AccountInfo::areaID);
    AccountInfo::chargeURL = address("fill");
    EntryUI::inst().doSelectRole();
}

}  // namespace ui
