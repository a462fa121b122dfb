#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Improves a piece of equipment.
class EquipPromoteUI : public Screen, public Single<EquipPromoteUI> {
public:
    void open(const Value& equipment);

private:
    friend class Single<EquipPromoteUI>;
    EquipPromoteUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
