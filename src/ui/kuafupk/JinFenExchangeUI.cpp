/*
 * Trades arena scores for other things. A refresh asks the server for the scores, and onScores
 * writes them into the art whenever that answer comes. A row's button sends the row, the amount
 * typed there and the selected tab; success calls update.
 */
#include "ui/kuafupk/JinFenExchangeUI.h"

#include "coe/TypedNumber.h"
#include "core/CsKeys.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void JinFenExchangeUI::onMade() {
    PanelScreen::onMade();
    // The character's window asks for them, too.
    hearAnswer(CsKeys::ACMD_VIEW_IS_ARENA, CsKeys::QCMD_VIEW_IS_ARENA, {this, &JinFenExchangeUI::onScores}, true);
}

void JinFenExchangeUI::build() {
    constexpr int rows = 3;
    PanelScreen::build();
    tabs_ = makeTabs(*panel_, {"tabTong", "tabYin", "tabJin"}, {});
    // Rows count from 1, as in the names of the art: row 2 reads its amount from "txt2".
    for (int row = 1; row <= rows; ++row) {
        const std::string button = numbered("btnChange", row);
        fill(*panel_, {{numbered("txt", row), "0"}});
        onTap(*panel_, button, {this, Name(button), [this, row](Event&) { exchange(row); }});
    }
}

void JinFenExchangeUI::refresh() { ask(CsKeys::QCMD_VIEW_IS_ARENA, {}); }

void JinFenExchangeUI::onScores(const Value& scores) {
    // One score may fill two fields, as sc1 does; a missing one shows "0".
    fill(*panel_, scores,
         {{"txtTong", "sc0"},
          {"txtYin1", "sc1"},
          {"txtYin2", "sc1"},
          {"txtJin1", "sc2"},
          {"txtJin2", "sc2"},
          {"txtZuan", "sc3"}},
         "0");
}

void JinFenExchangeUI::exchange(int row) {
    const auto done = [this](const Value& result) {
        if (result["code"].integer() == 0) update();
    };
    ask(CsKeys::QCMD_IS_SCORE_EXCHANGE, {this, "exchanged", done}, row,
        coe::typedNumber(textIn(*panel_, numbered("txt", row))), tabs_->selectedIndex());
}

}  // namespace ui
