/*
 * Lists who has applied to the clan and sends the player's yes or no, as well as the setting of
 * the check box. refresh asks for the list, onRequests keeps it and draws each row with two links,
 * and a click reaches onRow with the link's name. The tick comes from clan_, so setClan has to run
 * before the answer.
 */
#include "ui/bangpai/RequestsPage.h"

#include "core/Texts.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::Texts;

void RequestsPage::onMade() {
    ClanPage::onMade();
    hearAnswer(CsKeys::ACMD_LIST_JOIN_CLAN_REQS, CsKeys::QCMD_LIST_JOIN_CLAN_REQS, {this, &RequestsPage::onRequests},
               true);
    table_ = placeTable(*panel_, "mcList",
                        {{.name = "img", .width = 0.12, .picture = true},
                         {.name = "name", .width = 0.36, .align = Align::left, .options = peopleText()},
                         {.name = "lvl", .width = 0.17, .options = peopleText()},
                         {.name = "agree", .width = 0.17},
                         {.name = "refuse"}},
                        coe::GridView::GVS_NO_HEADER | coe::GridView::GVS_NO_SELECTION);
    makeRowsPressable(*table_);
    table_->listen(coe::ItemEvent::CLICK, {this, &RequestsPage::onRow});
    automatic_ = make<coe::CheckBox>();
    automatic_->setText(Texts::text("bang_pai_text6"));
    automatic_->listen(Event::CHANGE, {this, &RequestsPage::onAutomatic});
    place(*panel_, "mcAuto", automatic_);
}

void RequestsPage::refresh() {
    constexpr int first = 0, most = 11;
    ask(CsKeys::QCMD_LIST_JOIN_CLAN_REQS, {}, first, most);
}

void RequestsPage::onRequests(const Value& answer) {
    // Must match the rows on show, since onRow takes the id by row index.
    requests_ = answer["rs"];
    fillRows(*table_, requests_, [](coe::GridItem& row, const Value& request) {
        fillMember(row, request);
        fill(row, {{"lvl", request["lv"].str() + Texts::text("bang_pai_text5")}});
        row.setHtmlText("agree", linkTo("Agree", "bang_pai_control_agree"));
        row.setHtmlText("refuse", linkTo("Refuse", "bang_pai_control_refuse"));
    });
    // The setting is part of the clan's record, not of this answer; an aj of 1 sets the tick.
    automatic_->setChecked(clan_["aj"].integer() == 1);
}

void RequestsPage::onRow(coe::ItemEvent& event) {
    const Value who = requests_[event.index]["id"];
    // A click that carries neither link's name sends nothing.
    if (event.text == "Agree") ask(CsKeys::QCMD_ALLOW_JOIN_CLAN, {}, who);
    if (event.text == "Refuse") ask(CsKeys::QCMD_REJECT_JOIN_CLAN, {}, who);
}

void RequestsPage::onAutomatic() { ask(CsKeys::QCMD_SET_CLAN_AUTO_JOIN, {}, automatic_->checked()); }

}  // namespace ui
