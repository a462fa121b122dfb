#pragma once
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Exchanges the scores of the arena. The tabs say in which one pays, the rows what one gets.
class JinFenExchangeUI : public PanelScreen, public Single<JinFenExchangeUI> {
private:
    friend class Single<JinFenExchangeUI>;
    JinFenExchangeUI() : PanelScreen("kuafu", "积分互换") {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void onScores(const Value& scores);
    void exchange(int row);

    Ref<coe::TabController> tabs_;
};

}  // namespace ui
