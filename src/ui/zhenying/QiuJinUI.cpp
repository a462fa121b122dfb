/*
 * Lists the captives and sends a release order for the one who is tapped and confirmed. setData
 * stores the list before it reopens the window, because refresh fills the table from captives_.
 */
#include "ui/zhenying/QiuJinUI.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "ui/rows.h"
#include "ui/zhenying/orders.h"

namespace ui {

using core::Texts;

void QiuJinUI::setData(const Value& captives) {
    captives_ = captives;
    reopen();
}

void QiuJinUI::build() {
    PanelScreen::build();
    table_ = placeTable(*panel_, "mcbg",
                        {{"na", Texts::text("cy_zhi_yin_v1b"), 0.5},
                         {"lv", Texts::text("level"), 0.25},
                         {"fct", Texts::text("zhen_ying_txt25")}},
                        coe::GridView::GVS_NO_SELECTION);
    table_->listen(coe::ItemEvent::CLICK, {this, &QiuJinUI::onRow});
}

void QiuJinUI::refresh() {
    fillRows(*table_, captives_, [](coe::GridItem& row, const Value& captive) {
        fill(row, {{"na", captive["na"]},
                   {"lv", captive["lv"]},
                   {"fct", Texts::g["faction_names"][captive["fct"].integer()]}});
    });
}

// A row's index is also the index into captives_. The name is copied before the question is put,
// since setData may replace the list while it waits for an answer; the order carries that name,
// not an id.
void QiuJinUI::onRow(coe::ItemEvent& event) {
    const std::string name = captives_[event.index]["na"].str();
    core::GamePort::inst().confirm(Texts::text("zhen_ying_txt26", name), [this, name] {
        ask(core::CsKeys::QCMD_KING_OPS, afterOrder, KingOrder::release, name);
    });
}

}  // namespace ui
