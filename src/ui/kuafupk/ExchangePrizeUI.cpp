#include "ui/kuafupk/ExchangePrizeUI.h"

#include "core/CsKeys.h"
#include "ui/kuafupk/JiFenItem.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void ExchangePrizeUI::onMade() {
    PanelScreen::onMade();
    // Prizes don't say for which score they are: after some that come late the right ones still count.
    hearAnswer(CsKeys::ACMD_DH_IS_ARENA_ITEMS, CsKeys::QCMD_IS_ARENA_DH_ITEMS, {this, &ExchangePrizeUI::onPrizes},
               true);
}

void ExchangePrizeUI::build() {
    PanelScreen::build();
    tabs_ = makeTabs(*panel_, {"tabTong", "tabYin", "tabJin", "tabZuan"}, {this, &ExchangePrizeUI::refresh});
    list_ = placeList<JiFenItem>(*panel_, "mcbg");
    list_->setUserData("getPrize", JiFenItem::GetPrize(this, &ExchangePrizeUI::getPrize));
}

void ExchangePrizeUI::refresh() { ask(CsKeys::QCMD_IS_ARENA_DH_ITEMS, {}, tabs_->selectedIndex()); }

void ExchangePrizeUI::onPrizes(const Value& prizes) { fillRows(*list_, prizes["ls"]); }

void ExchangePrizeUI::getPrize(const std::string& id) {
    const auto done = [this](const Value& result) {
        if (result["code"].integer() == 0) update();
    };
    ask(CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA, {this, "taken", done}, tabs_->selectedIndex(), id, 1);
}

}  // namespace ui
