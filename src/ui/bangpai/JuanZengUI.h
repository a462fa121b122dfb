#pragma once
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Gives money to the clan, by ten thousands.
class JuanZengUI : public PanelScreen, public Single<JuanZengUI> {
private:
    friend class Single<JuanZengUI>;
    JuanZengUI() : PanelScreen("bang_pai", "juan_zengUI") {}
    void build() override;
    void refresh() override;
    void donate();
};

}  // namespace ui
