#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Makes gems of smaller ones.
class BaoShiMakeUI : public Screen, public Single<BaoShiMakeUI> {
public:
    void open(int kind);

private:
    friend class Single<BaoShiMakeUI>;
    BaoShiMakeUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
