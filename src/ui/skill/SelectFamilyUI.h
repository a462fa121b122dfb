#pragma once
#include "coe/AutoFitButton.h"
#include "stage/base/Single.h"
#include "stage/display/Clip.h"
#include "ui/Screen.h"

namespace ui {

// The choice of a sect: two of each faction are open.
class SelectFamilyUI : public Screen, public Single<SelectFamilyUI> {
private:
    friend class Single<SelectFamilyUI>;
    SelectFamilyUI() : Screen("select_fmy", false) {}
    void build() override;
    void refresh() override { select(0); }

    void select(int button);
    void enter();

    static constexpr int factions = 3, sects = 5;  // sects of each
    Ref<Container> panels_[factions], shown_;
    Ref<coe::AutoFitButton> enter_;
    int sect_ = 0;
};

}  // namespace ui
