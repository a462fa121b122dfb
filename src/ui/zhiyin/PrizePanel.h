#pragma once
#include "coe/ListView.h"
#include "ui/Page.h"
#include "ui/zhiyin/SignBoard.h"

namespace ui {

// Prizes for those who recharge, and the board of those who come each day.
class PrizePanel : public Page {
public:
    void refresh() override;

private:
    void onMade() override;
    void onRebate(const Value& result);
    void onBalance(const Value& balance);

    Ref<Container> panel_, rebate_;
    Ref<coe::ListView> items_;
    Ref<SignBoard> board_;
};

}  // namespace ui
