#pragma once
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The prizes that one gets for the scores of the arena, a page for each score.
class ExchangePrizeUI : public PanelScreen, public Single<ExchangePrizeUI> {
private:
    friend class Single<ExchangePrizeUI>;
    ExchangePrizeUI() : PanelScreen("kuafu", "兑换奖品") {}
    void build() override;
    void refresh() override;

    Ref<coe::TabController> tabs_;
};

}  // namespace ui
