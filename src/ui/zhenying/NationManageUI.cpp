/*
 * Turns the king's buttons into windows or requests. The handlers read figures_ at the moment of
 * the tap, so figures that arrive after the window was built count without rebuilding it.
 * Summoning alone is sent from here; the other buttons pass their figures or an order number on to
 * the window that does the rest.
 */
#include "ui/zhenying/NationManageUI.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "ui/panels.h"
#include "ui/zhenying/JinYanUI.h"
#include "ui/zhenying/QiuJinUI.h"
#include "ui/zhenying/ShenZhiNationUI.h"
#include "ui/zhenying/orders.h"

namespace ui {

namespace {
constexpr int priceFactor = 10;  // the server counts in tens
}

void NationManageUI::build() {
    PanelScreen::build();
    onTap(*panel_, "jinyan", {this, "mute", [this](Event&) {
                                  JinYanUI::inst().setData(KingOrder::mute, figures_["fcc"].integer(),
                                                           figures_["mfcc"].integer());
                              }});
    onTap(*panel_, "qiujin", {this, "imprison", [this](Event&) {
                                  JinYanUI::inst().setData(KingOrder::imprison, figures_["capc"].integer(),
                                                           figures_["mcapc"].integer());
                              }});
    // appointQueen has the same number as summon, 4, so it may only tell JinYanUI what to do; as
    // an operation of QCMD_KING_OPS it would mean a summons.
    onTap(*panel_, "renming", {this, "queen", [](Event&) { JinYanUI::inst().setData(KingOrder::appointQueen, 0, 0); }});
    onTap(*panel_, "shifang", {this, "release", [this](Event&) { QiuJinUI::inst().setData(figures_["capls"]); }});
    onTap(*panel_, "zhaoji", {this, &NationManageUI::summon});
    onTap(*panel_, "shengzhi", {this, "decree", [this](Event&) {
                                    ShenZhiNationUI::inst().writeShenZhi(figures_["sszc"].integer() * priceFactor);
                                }});
}

void NationManageUI::summon() {
    // An szjc of 5 is shown as a price of 50. The request itself carries no price.
    const int price = figures_["szjc"].integer() * priceFactor;
    core::GamePort::inst().confirm(core::Texts::text("zhen_ying_txt15", price),
                                   [this] { ask(core::CsKeys::QCMD_KING_OPS, afterOrder, KingOrder::summon, ""); });
}

}  // namespace ui
