#include "ui/bangpai/YaoQingUI.h"

#include "core/Texts.h"
#include "stage/display/Stage.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/users.h"

namespace ui {

using core::CsKeys;
using core::Texts;

void YaoQingUI::onMade() {
    PanelScreen::onMade();
    // An answer doesn't say whom it was asked for. After one that came late the right one must still be heard.
    hearAnswer(CsKeys::ACMD_FIND_USERS, CsKeys::QCMD_FIND_USER, {this, &YaoQingUI::onFound}, true);
}

void YaoQingUI::build() {
    PanelScreen::build();
    table_ = placeTable(*panel_, "view",
                        {{.name = "img", .width = 0.14, .picture = true},
                         {.name = "name", .width = 0.42, .align = Align::left},
                         {.name = "lvl", .width = 0.2},
                         {.name = "invite"}},
                        coe::GridView::GVS_NO_HEADER | coe::GridView::GVS_NO_SELECTION);
    makeRowsPressable(*table_);
    table_->listen(coe::ItemEvent::CLICK, {this, &YaoQingUI::onRow});
    fill(*panel_, {{"txt", Texts::text("bang_pai_text7")}});
    onTap(*panel_, "btn",
          {this, "find", [this](Event&) { ask(CsKeys::QCMD_FIND_USER, {}, textIn(*panel_, "name_txt")); }});
}

void YaoQingUI::refresh() {
    onFound({});
    fill(*panel_, {{"name_txt", ""}});
    stage()->setFocus(panel_->need<DisplayObject>("name_txt"));
}

void YaoQingUI::onFound(const Value& answer) {
    found_ = answer["es"];
    fillRows(*table_, found_, [](coe::GridItem& row, const Value& user) {
        fillUser(row, portraitOf(user["f"], user["g"], true), nameOf(user["n"], {}));
        fill(row, {{"lvl", user["v"].str() + Texts::text("bang_pai_text5")}});
        row.setHtmlText("invite", linkTo("Invite", "bang_pai_control_invite"));
    });
}

void YaoQingUI::onRow(coe::ItemEvent& event) {
    if (event.text == "Invite") ask(CsKeys::QCMD_INVITE_JOIN_CLAN, {}, found_[event.index]["i"]);
}

}  // namespace ui
