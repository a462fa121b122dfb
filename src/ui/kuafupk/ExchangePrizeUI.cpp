/*
 * Builds a window with four tabs, each with a page that asks the server for the prizes of its own
 * score. The window refreshes the page of the active tab. The rows get getPrize through the list's
 * user data, and a prize taken with success updates the window.
 */
#include "ui/kuafupk/ExchangePrizeUI.h"

#include "core/CsKeys.h"
#include "game/utils/Utils.h"
#include "ui/Page.h"
#include "ui/kuafupk/JiFenItem.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

namespace {

class PrizesPage : public Page {
public:
    PrizesPage(int score, DisplayObject* place) : score_(score), place_(place) {}
    void refresh() override { ask(CsKeys::QCMD_IS_ARENA_DH_ITEMS, {}, score_); }

protected:
    void onMade() override {
        Page::onMade();
        list_ = make<coe::ListView>();
        list_->setBackground(false);
        list_->setItemClass<JiFenItem>();
        list_->setUserData("getPrize", JiFenItem::GetPrize(this, &PrizesPage::getPrize));
        game::Utils::setObjectAreaWithHolder(list_.get(), place_, false);
        add(list_);
        // All four pages listen for this same answer, and isMyAnswer decides which of them takes
        // it.
        hearAnswer(CsKeys::ACMD_DH_IS_ARENA_ITEMS, CsKeys::QCMD_IS_ARENA_DH_ITEMS, {this, &PrizesPage::onPrizes});
    }

private:
    // Prizes don't say for which score they are.
    bool isMyAnswer(int, const Value&) override { return isNext(CsKeys::QCMD_IS_ARENA_DH_ITEMS); }
    void onPrizes(const Value& prizes) { fillRows(*list_, prizes["ls"]); }

    void getPrize(const std::string& id) {
        const auto done = [](const Value& result) {
            // Any other code means that nothing was taken, so the list stays.
            if (result["code"].integer() == 0) ExchangePrizeUI::inst().update();
        };
        ask(CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA, {this, "taken", done}, score_, id, 1);
    }

    const int score_;
    DisplayObject* const place_;
    Ref<coe::ListView> list_;
};

}  // namespace

void ExchangePrizeUI::build() {
    PanelScreen::build();
    std::vector<NamedTab> tabs;
    for (const char* tab : {"tabTong", "tabYin", "tabJin", "tabZuan"}) {
        // The count of tabs made so far is the score: 0 for tabTong, up to 3 for tabZuan. Changing
        // their order changes what is asked for.
        auto page = make<PrizesPage>(int(tabs.size()), panel_->need<DisplayObject>("mcbg"));
        panel_->add(page);
        tabs.emplace_back(tab, page.get());
    }
    tabs_ = makeTabs(*panel_, tabs, {this, &ExchangePrizeUI::refresh});
}

// The cast holds because build gives every tab a PrizesPage.
void ExchangePrizeUI::refresh() { refreshPage(static_cast<PrizesPage*>(tabs_->activeContent())); }

}  // namespace ui
