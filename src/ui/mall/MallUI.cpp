/*
 * Shows two balances and the goods of the chosen tab. refresh, which also runs at a change of tab,
 * asks for both balances and for the goods. The answers arrive in onBalance and onGoods, after
 * isMyAnswer has dropped goods of a tab that is no longer chosen. onGoods joins each id with its
 * definition to make the rows that MallListItem shows.
 */
#include "ui/mall/MallUI.h"

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "partner/Partner.h"
#include "ui/mall/MallListItem.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using partner::Partner;

namespace {
// These numbers are sent in the request and come back as the answer's type.
enum Balance { XIANBI = 1, LIJIN };
}

void MallUI::onMade() {
    PanelScreen::onMade();
    // Also what others asked for.
    hearAnswer(CsKeys::ACMD_QUERY_ATTR, CsKeys::QCMD_QUERY_ATTR, {this, &MallUI::onBalance}, true);
    hearAnswer(CsKeys::ACMD_GET_MALL_ITEMS, CsKeys::QCMD_GET_MALL_ITEMS, {this, &MallUI::onGoods});
}

void MallUI::build() {
    PanelScreen::build();
    tabs_ = makeTabs(*panel_, {"tab0", "tab1", "tab2", "tab3", "tab4"}, {this, &MallUI::refresh});
    list_ = placeList<MallListItem>(*panel_, "mcScrollPanelPlaceHolder",
                                    coe::ListView::LVS_MULTI_COLUMN | coe::ListView::LVS_NO_SELECTION);
    list_->setColumnMargin(0);
    list_->setLineMargin(2);
    // Blank until the answers come, so that no text of the art is taken for a balance.
    fill(*panel_, {{"txtMoney", ""}, {"txtLiJin", ""}});
    onTap(*panel_, "btnCharge", {this, "charge", [this](Event&) { Partner::payment(this); }});
    // The art may lack this button, hence find and not need.
    if (auto* fund = panel_->find<DisplayObject>("btnJiJin")) {
        fund->setVisible(Partner::ID == Partner::$91);
        onTap(*panel_, "btnJiJin", {this, "fund", [](Event&) { Partner::enterIncentiveWall(); }});
    }
}

void MallUI::refresh() {
    for (int balance : {XIANBI, LIJIN}) askUncovered(CsKeys::QCMD_QUERY_ATTR, {}, balance);
    // Tabs count from 0, the request from 1: the third tab has index 2 and asks for 3.
    ask(CsKeys::QCMD_GET_MALL_ITEMS, {}, tabs_->selectedIndex() + 1);
}

// Goods of another tab come when the window was closed and opened again while they were on their way.
bool MallUI::isMyAnswer(int message, const Value& data) {
    // Answers about balances pass whatever the tab is; only goods depend on it.
    return message != CsKeys::ACMD_GET_MALL_ITEMS || data["type"].integer() == tabs_->selectedIndex() + 1;
}

void MallUI::onBalance(const Value& balance) {
    const int type = balance["type"].integer();
    // As answers to others are heard too, the type may be another attribute, which changes neither
    // field.
    if (type == XIANBI || type == LIJIN)
        fill(*panel_, {{type == XIANBI ? "txtMoney" : "txtLiJin", balance["amount"].str()}});
}

void MallUI::onGoods(const Value& goods) {
    // An answer without items still fills the list, with no rows, so the goods of the tab before
    // don't stay.
    auto rows = make<List>();
    if (const List* items = goods["items"].list())
        for (const Value& id : *items)
            rows->add(makeRecord({{"rid", id},
                                  {"in_mall", true},
                                  {"def", core::Defs::getDef("item", id.str())},
                                  {"index", tabs_->selectedIndex()}}));
    fillRows(*list_, rows);
}

void MallUI::buy(const std::string& definition, int64_t count) {
    ask(CsKeys::QCMD_BUY_ITEM_FROM_MALL, {}, definition, count);
}

}  // namespace ui
