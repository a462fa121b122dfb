#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "ui/Page.h"

namespace ui {

// The targets of a player's first seven days, each with its prize.
class SevenDayPanel : public Page {
public:
    void refresh() override;

private:
    void onMade() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onTargets(const Value& message);
    void onTargetTapped();
    void showReward(const Value& target);
    void nextDay();
    void takePrize();
    int day() const { return days_->selectedIndex() + 1; }

    Ref<Container> panel_;
    Ref<coe::TabController> days_;
    Ref<coe::ListView> list_;
    Value targets_;
    std::string prizeId_;
};

}  // namespace ui
