#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The prizes that one gets for the scores of the arena.
class ExchangePrizeUI : public PanelScreen, public Single<ExchangePrizeUI> {
private:
    friend class Single<ExchangePrizeUI>;
    ExchangePrizeUI() : PanelScreen("kuafu", "兑换奖品") {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void onPrizes(const Value& prizes);
    void getPrize(const std::string& id);

    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
