#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Another player's stall; the player's own id opens the own one.
class UserShopUI : public Screen, public Single<UserShopUI> {
public:
    void open(const std::string& userId, const std::string& name);
    void onBuy(const std::string& rid, int64_t count, double price);

private:
    friend class Single<UserShopUI>;
    UserShopUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
