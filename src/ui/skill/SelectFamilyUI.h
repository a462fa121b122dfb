#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The choice of a sect.
class SelectFamilyUI : public Screen, public Single<SelectFamilyUI> {
private:
    friend class Single<SelectFamilyUI>;
    SelectFamilyUI() : Screen("skillsui") {}
    void build() override;
};

}  // namespace ui
