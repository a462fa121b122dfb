/*
 * Shows the clan record it is given on a set of tabs. getData() stores the record and opens or
 * updates the window, refresh() hands it to the pages, and refreshTab() brings the page in front
 * up to date.
 */
#include "ui/bangpai/BangPaiDetailUI.h"

#include "mv/Player.h"
#include "ui/bangpai/BangPaiListUI.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"

namespace ui {

void BangPaiDetailUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY(1);
}

void BangPaiDetailUI::getData(const Value& clan) {
    clan_ = clan;
    // Gives way to the clan list while that is open; the record is stored all the same.
    if (BangPaiListUI::inst().isShowing()) return hide();
    isShowing() ? update() : show(RIGHT);
}

void BangPaiDetailUI::build() {
    const Ref<Container> strip = art().createObject<Container>("tab帮派");
    const Ref<DisplayObject> activities = art().createObject("huo_dong_panel");
    members_ = make<MembersPage>();
    welfare_ = make<WelfarePage>();
    logs_ = make<LogsPage>();
    requests_ = make<RequestsPage>();
    for (const Ref<DisplayObject>& part :
         std::initializer_list<Ref<DisplayObject>>{strip, members_, welfare_, logs_, activities, requests_})
        contentPane()->add(part);
    // The order must match enum Tab, whose values serve as tab indexes in refresh().
    tabs_ = makeTabs(*strip,
                     {{"chengyuan", members_.get()},
                      {"fuli", welfare_.get()},
                      {"rizhi", logs_.get()},
                      {"huodong", activities.get()},
                      {"shenhe", requests_.get()}},
                     {this, &BangPaiDetailUI::refreshTab});
}

void BangPaiDetailUI::refresh() {
    for (ClanPage* page :
         std::initializer_list<ClanPage*>{members_.get(), welfare_.get(), logs_.get(), requests_.get()})
        page->setClan(clan_);
    // Plain members do not get the requests tab.
    tabs_->setTabVisible(REQUESTS, getPost(clan_, mv::Player::inst().id()) != CLAN_MEMBER);
    // Welfare is refreshed even behind another tab; if it is in front, refreshTab() takes care of
    // it.
    if (tabs_->selectedIndex() != WELFARE) welfare_->refresh();
    refreshTab();
}

// The cast gives null for content that is no Page.
void BangPaiDetailUI::refreshTab() { refreshPage(dynamic_cast<Page*>(tabs_->activeContent())); }

}  // namespace ui
