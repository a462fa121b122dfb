#pragma once
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Finds players by name and invites them into the clan.
class YaoQingUI : public PanelScreen, public Single<YaoQingUI> {
protected:
    void onMade() override;

private:
    friend class Single<YaoQingUI>;
    YaoQingUI() : PanelScreen("bang_pai", "yao_qingUI") {}
    void build() override;
    void refresh() override;
    void onFound(const Value& answer);
    void onRow(coe::ItemEvent& event);

    Ref<coe::GridView> table_;
    Value found_;
};

}  // namespace ui
