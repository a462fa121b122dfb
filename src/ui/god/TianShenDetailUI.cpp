/*
 * Lists the gods of the chosen tab and passes the clicked one to the window beside it. Opening or
 * switching tabs asks for the gods with chooses_ set, so that the answer selects the first row;
 * renew() asks without it and leaves the selection alone.
 */
#include "ui/god/TianShenDetailUI.h"

#include "core/CsKeys.h"
#include "ui/god/GodRows.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void TianShenDetailUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_MY_GODS, CsKeys::QCMD_MY_GODS, {this, &TianShenDetailUI::onGods}, true);
}

void TianShenDetailUI::toggle() {
    if (!isShowing()) return show(LEFT);
    hide(LEFT);
    hideGod();
}

void TianShenDetailUI::build() {
    Ref<Container> panel = art().createObject<Container>("mobile天神tabs");
    contentPane()->add(panel);
    tabs_ = makeTabs(*panel, {"tabAttack", "tabRecovery", "tabTipo"}, {this, &TianShenDetailUI::refresh});
    list_ = placeList<MainListItem>(*panel, "mcList", coe::ListView::LVS_MULTI_COLUMN);
    list_->setColumnMargin(0);
    list_->setLineMargin(0);
    list_->listen(coe::ItemEvent::CLICK, {this, &TianShenDetailUI::choose});
}

void TianShenDetailUI::refresh() {
    chooses_ = true;
    renew();
}

void TianShenDetailUI::renew() { ask(CsKeys::QCMD_MY_GODS, {}); }

void TianShenDetailUI::hideGod() {
    if (MyTianShenUI::exists() && MyTianShenUI::inst().isShowing()) MyTianShenUI::inst().hide(RIGHT);
}

// Tabs and groups go by the same index, so the second tab shows ns2. chooses_ is used up by one
// answer, and the god's window is only touched from here when this one is on top.
void TianShenDetailUI::onGods(const Value& gods) {
    static constexpr const char* groups[] = {"ns1", "ns2", "ns3"};
    const bool chooses = std::exchange(chooses_, false);
    if (chooses) list_->setSelectedIndex(0);
    fillRows(*list_, gods[groups[tabs_->selectedIndex()]]);
    if (chooses && isTop()) choose();
}

void TianShenDetailUI::choose() {
    if (auto* row = list_->getItem<MainListItem>(list_->selectedIndex()))
        return MyTianShenUI::inst().setSelectGod(row->data());
    hideGod();
}

}  // namespace ui
