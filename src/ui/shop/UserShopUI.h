#pragma once
#include "stage/base/Single.h"
#include "ui/shop/StallUI.h"

namespace ui {

// Another player's stall. One buys in the tip of an item.
class UserShopUI : public StallUI, public Single<UserShopUI> {
public:
    // The player's own id opens the own stall.
    void open(const std::string& userId, const std::string& name);
    void onBuy(const std::string& rid, int64_t count, double price);

private:
    friend class Single<UserShopUI>;
    UserShopUI() : StallUI(STYLE_LEFT, tooltip::FOR_SALE) {}
    std::string ownerId() const override { return ownerId_; }
    void addHeading(coe::Form& form) override;
    void onList(const Value& list) override;
    void onTypeChosen() override;
    void onRefused() override { hide(); }

    std::string ownerId_, ownerName_;
};

}  // namespace ui
