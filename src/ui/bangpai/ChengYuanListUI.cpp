/*
 * Lists the members of one clan, ten to a page, with a button to join or quit it. open stores the
 * clan and its member count; from these refresh sets the pager and asks for a page, and onMembers
 * fills the table with the answer. Turning a page goes straight to askPage.
 */
#include "ui/bangpai/ChengYuanListUI.h"

#include <algorithm>

#include "core/EventConfig.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using mv::Player;

void ChengYuanListUI::onMade() {
    Screen::onMade();
    // An answer doesn't say whose members it has. After one that came late the right one must still be heard.
    hearAnswer(CsKeys::ACMD_LIST_CLAN_MEMBER, CsKeys::QCMD_LIST_CLAN_MEMBER, {this, &ChengYuanListUI::onMembers}, true);
    for (int request : {CsKeys::QCMD_JOIN_CLAN, CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, CsKeys::QCMD_QUIT_CLAN})
        follow(request, {this, &ChengYuanListUI::update});
}

void ChengYuanListUI::open(const std::string& clan, int members) {
    clan_ = clan;
    count_ = members;
    // The pager exists only after build. Going back to page 1 comes before reopen, so that a new
    // clan isn't asked for at the page where the last one was left.
    if (built()) pager_->setPage(1);
    reopen();
}

void ChengYuanListUI::build() {
    panel_ = art().createObject<Container>("mobile帮派成员面板");
    const Ref<DisplayObject> background = core::SwfLib::ui_common().createObject("浮动框背景");
    game::Utils::setObjectAreaWithHolder(background.get(), panel_->need<DisplayObject>("mcBg"));
    setSize(background->width(), background->height());
    contentPane()->add(background);
    contentPane()->add(panel_);
    closeWith(panel_->need<DisplayObject>("btnClose"));
    // Left of the middle, where it leaves the directory in view.
    constexpr double corner = 100;
    // At most 100 down, less on a low screen, but never above its top: with a screen height of
    // 480, a window 420 high goes to 60 and one of 500 to 0.
    setXY(corner, std::max(0.0, std::min(corner, GamePort::inst().screenHeight() - getHeight())));

    constexpr int pageSize = 10;
    table_ = placeTable(*panel_, "mcPlaceHolder",
                        {{.name = "name", .width = 0.57},
                         {.name = "lvl", .width = 0.13, .align = Align::left},
                         {.name = "title", .align = Align::left}},
                        coe::GridView::GVS_NO_HEADER | coe::GridView::GVS_NO_SELECTION);
    table_->setBackground(false);
    // Ten rows share the height, cut to a whole number: 305 gives 30 each.
    table_->setItemHeight(static_cast<int>(table_->height() / pageSize));
    table_->setVisibleRowCount(pageSize);
    pager_ = make<Pager>(*panel_, pageSize, Delegate<void()>{this, &ChengYuanListUI::askPage});

    constexpr double gap = 10;
    button_ = make<coe::AutoFitButton>();
    button_->setPosition(table_->x(), table_->y() + table_->height() + gap);
    button_->listen(core::EventConfig::CLICK, {this, &ChengYuanListUI::joinOrLeave});
    panel_->add(button_);
    showButton();
}

void ChengYuanListUI::refresh() {
    pager_->setCount(count_);
    askPage();
}

void ChengYuanListUI::askPage() { ask(CsKeys::QCMD_LIST_CLAN_MEMBER, {}, clan_, pager_->first(), pager_->pageSize); }

void ChengYuanListUI::onMembers(const Value& answer) {
    fillRows(*table_, answer["ms"], [](coe::GridItem& row, const Value& member) {
        fill(row, {{"name", member["na"]},
                   {"lvl", member["lv"]},
                   {"title", Texts::g["bang_pai_ranks"][member["tl"].integer()]}});
    });
    showButton();
}

// Who is in another clan has nothing to press here.
void ChengYuanListUI::showButton() {
    // Depends on the player's clan and on clan_, so it is called again with each member list.
    // Without a clan he gets the join text, in clan_ itself the quit text.
    const std::string mine = Player::inst().clanId();
    button_->setText(Texts::text(mine.empty() ? "bang_pai_join" : "bang_pai_quit"));
    button_->setVisible(mine.empty() || mine == clan_);
}

void ChengYuanListUI::joinOrLeave() {
    // The button is hidden for members of other clans, so a player with a clan who presses it is
    // in this one. The request to quit names no clan.
    if (Player::inst().clanId().empty()) return ask(CsKeys::QCMD_JOIN_CLAN, {}, clan_);
    GamePort::inst().confirm(Texts::text("bang_pai_tise3"),
                             [this, alive = Ref(this)] { ask(CsKeys::QCMD_QUIT_CLAN, {}); });
}

}  // namespace ui
