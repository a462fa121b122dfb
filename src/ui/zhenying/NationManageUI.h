#pragma once
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// What a king can do: a button for each.
class NationManageUI : public PanelScreen, public Single<NationManageUI> {
public:
    // The camp's figures that are the king's: what he has used up, what he may, what his orders cost, whom he holds.
    void doSetData(const Value& figures) { figures_ = figures; }

private:
    friend class Single<NationManageUI>;
    NationManageUI() : PanelScreen("zhenying", "国家管理") {}
    void build() override;
    void summon();

    Value figures_;
};

}  // namespace ui
