/*
 * Holds the pages for friends, teams and the clan under one strip of tabs and passes changes from
 * outside on to them. open notes the wanted tab, since tabs_ exists only after build, and then
 * updates or shows the window; refresh goes on to the page in view.
 */
#include "ui/friend/SnsUI.h"

#include "ui/bangpai/BangPaiPanel.h"
#include "ui/friend/FriendPanel.h"
#include "ui/panels.h"
#include "ui/team/TeamDetailUI.h"
#include "ui/team/TeamPanel.h"
#include "ui/zhenying/ZhenYingUI.h"

namespace ui {

SnsUI::SnsUI() : Screen("snsui") {}
// Defined here, where the panels are complete types; the header only declares their names, and
// their Refs are released here.
SnsUI::~SnsUI() = default;

void SnsUI::onMade() {
    Screen::onMade();
    setDefaultXY();
}

void SnsUI::build() {
    contentPane()->add(art().createObject("tt社交mobile"));
    const Ref<Container> strip = art().createObject<Container>("mobile社交tabs");
    contentPane()->add(strip);
    contentPane()->add(iFriendPanel = make<FriendPanel>());
    contentPane()->add(iTeamPanel = make<TeamPanel>());
    contentPane()->add(iBangPaiPanel = make<BangPaiPanel>());
    tabs_ = makeTabs(*strip,
                     {{"tabFirend", iFriendPanel.get()},
                      {"tabTeam", iTeamPanel.get()},
                      {"tabClan", iBangPaiPanel.get()},
                      "tabNation"},
                     {this, &SnsUI::onTab});
    tabs_->setSelectedIndex(opened_);
}

void SnsUI::refresh() {
    // The camp tab has no content, so a window that was left through it comes back with the
    // friends.
    if (!tabs_->activeContent()) tabs_->setSelectedIndex(FRIENDS);
    refreshPage(static_cast<Page*>(tabs_->activeContent()));
}

void SnsUI::open(Tab tab) {
    opened_ = tab;
    if (built()) tabs_->setSelectedIndex(tab);
    isShowing() ? update() : show(LEFT);
}

void SnsUI::openTeam() {
    open(TEAMS);
    if (TeamDetailUI::exists() && TeamDetailUI::inst().isShowing()) TeamDetailUI::inst().bringToFront();
}

void SnsUI::onTab() {
    if (tabs_->selectedIndex() != CAMP) return refresh();
    hide();
    ZhenYingUI::inst().show();
}

void SnsUI::onFriendsChanged() {
    if (built() && isShowing()) iFriendPanel->refresh();
}

void SnsUI::onTeamChanged() {
    if (built() && isShowing() && tabs_->selectedIndex() == TEAMS) iTeamPanel->lookAgain();
}

}  // namespace ui
