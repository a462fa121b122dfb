#pragma once
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Whom the king holds captive; a tap on one sets him free.
class QiuJinUI : public PanelScreen, public Single<QiuJinUI> {
public:
    void setData(const Value& captives);

private:
    friend class Single<QiuJinUI>;
    QiuJinUI() : PanelScreen("zhenying", "囚禁") {}
    void build() override;
    void refresh() override;
    void onRow(coe::ItemEvent& event);

    Value captives_;
    Ref<coe::GridView> table_;
};

}  // namespace ui
