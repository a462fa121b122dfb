/*
 * Shows the clan's members page by page and opens a menu on a pressed row. refresh asks for the
 * pager's current page, onMembers keeps the answer in members_ and fills the table, and onRow
 * finds the pressed member there by index. Posts come from clan_, so setClan has to run before.
 * The menu holds the member's id and name, and onMenu turns four of its entries into a request, a
 * question or the window for posts.
 */
#include "ui/bangpai/MembersPage.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "mv/Player.h"
#include "ui/bangpai/RenZhiUI.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using mv::Player;

namespace {

constexpr int mostPages = 15;
constexpr int chiefsDuty = 3;  // in requests, where the others are one less than their posts
// What the menu offers besides what one can do with everybody.
constexpr const char *appoint = "rm", *handOver = "zr", *recall = "bm", *expel = "tc";

// A 480x320 screen has captions of its own, found by the screen's name at the end of the text key.
std::string header(int number) {
    const bool small = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320;
    return Texts::text(numbered("bang_pai_cheng_yuan", number) + (small ? coe::SCREEN_480x320 : ""));
}

}  // namespace

void MembersPage::onMade() {
    ClanPage::onMade();
    // An answer doesn't say whose members it has. After one for the directory the right one must still be heard.
    hearAnswer(CsKeys::ACMD_LIST_CLAN_MEMBER, CsKeys::QCMD_LIST_CLAN_MEMBER, {this, &MembersPage::onMembers}, true);
    table_ = placeTable(
        *panel_, "mcList",
        {{.name = "img", .width = 0.12, .picture = true},
         {.name = "name", .caption = header(1), .width = 0.38, .align = Align::left, .options = peopleText()},
         {.name = "lvl", .caption = header(2), .width = 0.11, .options = peopleText()},
         {.name = "zhi_wu", .caption = header(3), .width = 0.19, .options = peopleText()},
         {.name = "gong_xian", .caption = header(6), .options = peopleText()}},
        coe::GridView::GVS_NO_SELECTION);
    makeRowsPressable(*table_);
    table_->listen(coe::ItemEvent::CLICK, {this, &MembersPage::onRow});
    constexpr int pageSize = 10;
    pager_ = make<Pager>(*panel_, pageSize, Delegate<void()>{this, &MembersPage::refresh},
                         PagerControls{.page = "current_txt"});
    // No total is taken from the answers, so the pager gets a fixed 150 entries, which makes 15
    // pages.
    pager_->setCount(mostPages * pageSize);

    menu_ = make<UserPopupMenu>();
    menu_->addFunctions({"team", "buy", "give_item", "give_money", "add_friend", "add_blacklist"});
    for (const char* entry : {appoint, handOver, recall, expel})
        menu_->addItem(Texts::text("bang_pai_control_" + std::string(entry)), entry);
    menu_->listen(coe::ItemEvent::CLICK, {this, &MembersPage::onMenu});
}

void MembersPage::refresh() { ask(CsKeys::QCMD_LIST_CLAN_MEMBER, {}, clan_["id"], pager_->first(), pager_->pageSize); }

void MembersPage::onMembers(const Value& answer) {
    // Kept in the order of the rows, because onRow looks members up by the row's index.
    members_ = answer["ms"];
    fillRows(*table_, members_, [this](coe::GridItem& row, const Value& member) {
        fillMember(row, member);
        fill(row, {{"lvl", member["lv"]},
                   {"zhi_wu", postName(getPost(clan_, member["id"].view()))},
                   {"gong_xian", outOf(member["wgx"], member["gx"])}});
    });
}

void MembersPage::prompt(int request, const Value& result) {
    const bool seen = request == CsKeys::QCMD_APPOINT_CLAN_DUTY || request == CsKeys::QCMD_RECALL_CLAN_DUTY;
    if (!seen || result["code"].integer() != 0) ClanPage::prompt(request, result);
}

void MembersPage::onRow(coe::ItemEvent& event) {
    const Value member = members_[event.index];
    const std::string id = member["id"].str(), me = Player::inst().id();
    if (id.empty() || id == me) return;
    const ClanPost mine = getPost(clan_, me), his = getPost(clan_, id);
    // A smaller number is a higher post. The chief stands above a deputy and a deputy above an
    // elder, but not one deputy above another, and an elder manages nobody.
    const bool above = mine <= CLAN_DEPUTY && mine < his;
    menu_->setItemsVisible({appoint, expel}, above);
    // A plain member has no post to take away.
    menu_->setItemVisible(recall, above && his != CLAN_MEMBER);
    menu_->setItemVisible(handOver, above && mine == CLAN_CHIEF);
    menu_->openFor(id, member["na"].str(), event.onStage);
}

void MembersPage::onMenu(coe::ItemEvent& event) {
    const std::string id = menu_->iUserId, name = menu_->iUserName;
    const ClanPost post = getPost(clan_, id);
    // The yes actions use this page after onMenu has returned, so alive keeps it until the
    // question is answered, and they carry their own copy of the id.
    const auto confirmed = [&](const std::string& question, std::function<void()> yes) {
        GamePort::inst().confirm(question, [alive = Ref(this), yes = std::move(yes)] { yes(); });
    };
    if (event.text == appoint)
        RenZhiUI::inst().setData(makeRecord({{"id", id}, {"na", name}}), getPost(clan_, Player::inst().id()));
    // A post of 3 goes out as 2.
    if (event.text == recall) ask(CsKeys::QCMD_RECALL_CLAN_DUTY, {}, post - 1, id);
    if (event.text == handOver)
        confirmed(Texts::text("bang_pai_text9", name),
                  [this, id] { ask(CsKeys::QCMD_APPOINT_CLAN_DUTY, {}, chiefsDuty, id); });
    if (event.text == expel) {
        std::string question = Texts::text("bang_pai_text8");
        // The name takes the place of XX, as in [abc]; a text without XX is asked as it stands.
        if (const size_t who = question.find("XX"); who != std::string::npos)
            question.replace(who, 2, "[" + name + "]");
        confirmed(question, [this, id] { ask(CsKeys::QCMD_KICKOUT_CLAN_MEMBER, {}, id); });
    }
}

}  // namespace ui
