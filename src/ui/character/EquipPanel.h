#pragma once
#include <span>
#include <string>
#include <string_view>

#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace tooltip {
class CellSprite;
}

namespace ui {

using namespace stage;

// What somebody wears, in a cell for each part of the body: over a panel's places g0, g1 and so on.
//
//     equipment_->setOwnerId(character["id"].str());
//     equipment_->clearEquips();
//     for (const Value& item : *character["eqs"].list()) equipment_->setEquip(item);
class EquipPanel : public Object {
public:
    // The sub type of what goes into each cell; the first is for the weapon.
    using Slots = std::span<const std::string_view>;
    static const Slots ofPeople, ofPets;

    explicit EquipPanel(Container& panel, Slots slots = ofPeople);
    ~EquipPanel() override;

    // Whose it is, and which of his pets wears it. The player's own equipment can be taken off and worked on.
    void setOwnerId(const std::string& id, const std::string& pet = {});
    void clearEquips();
    // An item of the server's lists. What has no cell is not shown.
    void setEquip(const Value& item);

private:
    int slotOf(const std::string& definition) const;

    const Slots slots_;
    std::string owner_, pet_;
    Ref<tooltip::CellSprite> cells_;
};

}  // namespace ui
