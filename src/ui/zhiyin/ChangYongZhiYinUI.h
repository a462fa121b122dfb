#pragma once
#include <array>

#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"
#include "ui/panels.h"

namespace ui {

// What there is to do today, and what a VIP has of it: a window with two sides, each with pages of its own.
class ChangYongZhiYinUI : public PanelScreen, public Single<ChangYongZhiYinUI> {
public:
    void showHuoDong(int tab) { open(activities, tab); }
    void showVip(int tab) { open(vip, tab); }

    // Some pages stand under two tabs; 1 is the second of them.
    int huoDongSelection() const { return selected(activities) == 1; }
    int vipSelection() const { return selected(vip) == 1; }
    int priceSelection() const { return selected(vip) == 3; }

    void updateTiLi(const Value& stamina);
    // A link or a row that leads somewhere. The window covers the world, so it makes way.
    void follow(const std::string& command);

private:
    friend class Single<ChangYongZhiYinUI>;
    ChangYongZhiYinUI() : PanelScreen("cy_zhi_yin", "mainPanel") {}
    void build() override;
    void refresh() override;

    enum Side { activities, vip };
    void open(Side side, int tab);
    void select(Side side, int tab);
    int selected(Side side) const { return bars_[side]->selectedIndex(); }
    // Tabs with their pages, below the tabs of the sides.
    Ref<Sprite> addSide(Side side, const char* bar, const std::vector<std::pair<const char*, Ref<Page>>>& pages);

    Ref<coe::TabController> sides_;
    std::array<Ref<coe::TabController>, 2> bars_;
    std::pair<Side, int> wanted_ = {activities, 0};  // until the art has come
};

}  // namespace ui
