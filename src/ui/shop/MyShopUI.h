#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The player's own stall.
class MyShopUI : public Screen, public Single<MyShopUI> {
private:
    friend class Single<MyShopUI>;
    MyShopUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
