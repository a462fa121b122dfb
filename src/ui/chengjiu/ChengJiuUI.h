#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// All achievements, by their kinds. The titles that they give are put on in the window beside it.
class ChengJiuUI : public Screen, public Single<ChengJiuUI> {
public:
    // Fetches the prize of a reached achievement, from servers that do not give it by themselves.
    void claim(const std::string& achievement, int number);

private:
    friend class Single<ChengJiuUI>;
    ChengJiuUI() : Screen("cheng_jiu") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override;
    void onAchievements(const Value& answer);

    bool opensDetails_ = false;  // with the next answer
    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
