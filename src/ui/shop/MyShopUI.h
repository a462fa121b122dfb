#pragma once
#include "stage/base/Single.h"
#include "ui/shop/StallUI.h"

namespace ui {

// The player's own stall: prices are changed and goods taken down in their tips.
class MyShopUI : public StallUI, public Single<MyShopUI> {
private:
    friend class Single<MyShopUI>;
    MyShopUI() : StallUI(STYLE_RIGHT, tooltip::ON_MY_STALL) {}
    std::string ownerId() const override;
    void addHeading(coe::Form& form) override;
    void refresh() override;
    void renew() override { StallUI::refresh(); }
    void onList(const Value& list) override;
};

}  // namespace ui
