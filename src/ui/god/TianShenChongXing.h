#pragma once
#include <string>
#include <vector>

#include "coe/ListView.h"
#include "coe/MobileCheckBoxCtrl.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Cards of gods are spent on the stars of one.
class TianShenChongXing : public PanelScreen, public Single<TianShenChongXing> {
public:
    void setData(const Value& god);

protected:
    void onMade() override;

private:
    friend class Single<TianShenChongXing>;
    TianShenChongXing() : PanelScreen("my_god", "mobile_chongXingPanel") {}
    void build() override;
    void refresh() override;

    enum Mode { figures, raise };
    // Every change of the cards is followed by the figures for them.
    void chongXing(Mode mode);
    void onFigures(const Value& figures);
    void offer(const Value& cards);
    void addCard();
    void removeCard(size_t index);
    void autoSelect();
    void showCards();

    // Figures do not say whose they are. Those that were asked for the god before are asked for anew.
    bool asked_ = false, late_ = false;
    Value god_, usable_;
    std::vector<Value> cards_;  // chosen ones, of `usable_`
    Ref<coe::MobileCheckBoxCtrl> deposit_;
    Ref<coe::UILoader> picture_;
    std::vector<Ref<coe::UILoader>> slots_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
