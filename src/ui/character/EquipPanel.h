#pragma once
#include <string>

#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace tooltip {
class CellSprite;
}

namespace ui {

using namespace stage;

// What a character wears, in a cell for each part of the body: over a panel's places g0 to g10.
//
//     equipment_->setOwnerId(character["id"].str());
//     equipment_->clearEquips();
//     for (const Value& item : *character["eqs"].list()) equipment_->setEquip(item);
class EquipPanel : public Object {
public:
    explicit EquipPanel(Container& panel);
    ~EquipPanel() override;

    // Whose it is. The player's own equipment can be taken off and worked on.
    void setOwnerId(const std::string& id) { owner_ = id; }
    void clearEquips();
    // An item of the server's lists. What has no cell is not shown.
    void setEquip(const Value& item);

private:
    std::string owner_;
    Ref<tooltip::CellSprite> cells_;
};

}  // namespace ui
