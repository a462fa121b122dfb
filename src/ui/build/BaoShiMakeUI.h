#pragma once
#include <vector>

#include "coe/ComboBox.h"
#include "coe/MobileCheckBoxCtrl.h"
#include "stage/base/Single.h"
#include "tooltip/CellSprite.h"
#include "ui/PanelScreen.h"

namespace ui {

// Makes gems of smaller ones of their kind, one or as many as there are.
class BaoShiMakeUI : public PanelScreen, public Single<BaoShiMakeUI> {
public:
    void open(int kind);

protected:
    void onMade() override;

private:
    friend class Single<BaoShiMakeUI>;
    BaoShiMakeUI() : PanelScreen("build_equip", "宝石合成面板") {}
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override { makingAll_ = false; }
    bool isMyAnswer(int, const Value& counts) override;

    static constexpr int levels = 8, steps = levels - 1;
    void readGems();
    std::string gem(int level) const;  // of the chosen kind, from 0; empty for none
    void onCounts(const Value& counts);
    void makeOnce(int step);
    void onMadeGem(const Value& result);
    void prompt(int request, const Value& result) override;

    struct Kind {
        std::string name;
        std::string gems[levels];
    };
    std::vector<Kind> kinds_;
    int kind_ = 0, step_ = 0;
    bool makingAll_ = false;
    Ref<coe::ComboBox> choice_;
    Ref<coe::MobileCheckBoxCtrl> check_;
    Ref<tooltip::CellSprite> cells_;
};

}  // namespace ui
