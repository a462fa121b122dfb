/*
 * Lists the clans in pages and shows the player's own clan above the choice to found one.
 * refresh() starts two separate requests: askPage() for a page of the list, answered in onClans(),
 * and showOwnClan() for the player's clan, answered in onOwnClan(). The filters and the pager lead
 * back to askPage(), and a tap on a row opens that clan's members.
 */
#include "ui/bangpai/BangPaiListUI.h"

#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/bangpai/BuildClanUI.h"
#include "ui/bangpai/ChengYuanListUI.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::Texts;

void BangPaiListUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY(1);
    // Also after one that came too late for the last showing.
    hearAnswer(CsKeys::ACMD_LIST_CLAN, CsKeys::QCMD_LIST_CLAN, {this, &BangPaiListUI::onClans}, true);
    hearAnswer(CsKeys::ACMD_VIEW_CLAN, CsKeys::QCMD_VIEW_CLAN, {this, &BangPaiListUI::onOwnClan});
    // Each of these requests can change which clan the player belongs to, so the own clan is
    // looked up again after them.
    for (int request : {CsKeys::QCMD_JOIN_CLAN, CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, CsKeys::QCMD_QUIT_CLAN})
        follow(request, {this, &BangPaiListUI::showOwnClan});
}

void BangPaiListUI::build() {
    panel_ = art().createObject<Container>("帮派列表");
    contentPane()->add(panel_);
    table_ = placeTable(*panel_, "mcbg",
                        {{.caption = Texts::text("bang_pai_list1"), .width = 0.14},
                         {.caption = Texts::text("bang_pai_list2"), .width = 0.33},
                         {.caption = postName(CLAN_CHIEF), .width = 0.33},
                         {.caption = Texts::text("bang_pai_list4")}},
                        coe::GridView::GVS_NO_SELECTION);
    makeRowsPressable(*table_);
    table_->setBackground(false);
    table_->listen(coe::ItemEvent::CLICK, {this, &BangPaiListUI::onRow});
    // The index is also the place in filters_, and the check box goes to the spot numbered one
    // higher: filter 0 to 1.
    addFilter(0, "bang_pai_text3", "bang_pai_text11");
    addFilter(1, "bang_pai_text4", "bang_pai_text12");
    constexpr int pageSize = 10;
    pager_ = make<Pager>(*panel_, pageSize, Delegate<void()>{this, &BangPaiListUI::askPage},
                         PagerControls{.back = "page.left_btn",
                                       .on = "page.right_btn",
                                       .page = "page.current_txt",
                                       .pages = "page.total_txt",
                                       .jump = "page.tiaoZhuan_btn"});
    onTap(*panel_, "build_btn", {this, "found", [](Event&) { BuildClanUI::inst().show(); }});
}

void BangPaiListUI::addFilter(int index, const char* caption, const char* shortCaption) {
    filters_[index] = make<coe::CheckBox>();
    // Only the largest of the screens gets the long caption.
    filters_[index]->setText(Texts::text(coe::CoeConfig::RES_SUFFIX == coe::SCREEN_1280x720 ? caption : shortCaption));
    filters_[index]->listen(Event::CHANGE, {this, "filter", [this](Event&) {
                                                // A filter can shorten the list so far that the
                                                // current page no longer exists, so the search
                                                // starts over at page 1.
                                                pager_->setPage(1);
                                                askPage();
                                            }});
    place(*panel_, numbered("check", index + 1), filters_[index]);
}

void BangPaiListUI::refresh() {
    showOwnClan();
    pager_->setPage(1);
    askPage();
}

void BangPaiListUI::onHide() {
    // exists() is asked first, because inst() on its own could make the window merely to hide it.
    if (ChengYuanListUI::exists()) ChengYuanListUI::inst().hide();
}

void BangPaiListUI::showOwnClan() {
    // The followed requests can end while this window is closed or not yet built, and then there
    // is no panel to fill.
    if (!built() || !isShowing()) return;
    const std::string id = mv::Player::inst().clanId();
    // The name is emptied before asking, so that after leaving a clan the old one does not stay;
    // without a clan nothing is asked and the button for founding one shows.
    fill(*panel_, {{"my_bang_pai_txt", ""}});
    panel_->need<DisplayObject>("build_btn")->setVisible(id.empty());
    if (!id.empty()) askUncovered(CsKeys::QCMD_VIEW_CLAN, {}, id);
}

void BangPaiListUI::onOwnClan(const Value& clan) { fill(*panel_, clan, {{"my_bang_pai_txt", "na"}}); }

void BangPaiListUI::askPage() {
    ask(CsKeys::QCMD_LIST_CLAN, {}, pager_->first(), pager_->pageSize, filters_[0]->checked(), filters_[1]->checked());
}

void BangPaiListUI::onClans(const Value& answer) {
    // Kept because onRow() finds the clan by its row index, so clans_ must stay the same list as
    // the one in the table.
    clans_ = answer["cs"];
    pager_->setCount(answer["t"].integer());
    // Counts on across pages: if the first place is 10, the rows are numbered from 11.
    int place = pager_->first();
    fillRows(*table_, clans_, [&](coe::GridItem& row, const Value& clan) {
        row.setText(0, std::to_string(++place));
        row.setText(1, clan["na"].str());
        row.setText(2, clan["crn"].str());
        row.setText(3, outOf(clan["mb"], clan["mm"]));
    });
}

void BangPaiListUI::onRow(coe::ItemEvent& event) {
    const Value clan = clans_[event.index];
    // A row without a clan has no id, and a tap on it does nothing.
    if (!clan["id"].isNothing()) ChengYuanListUI::inst().open(clan["id"].str(), clan["mb"].integer());
}

}  // namespace ui
