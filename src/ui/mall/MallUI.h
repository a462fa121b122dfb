#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The mall: goods for 仙币, which one buys for money, and in the last tab for lijin. One buys in the tip of an item.
class MallUI : public PanelScreen, public Single<MallUI> {
public:
    void buy(const std::string& definition, int64_t count);

private:
    friend class Single<MallUI>;
    MallUI() : PanelScreen("mall", "商城面板") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    bool isMyAnswer(int message, const Value& data) override;
    void onBalance(const Value& balance);
    void onGoods(const Value& goods);

    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
