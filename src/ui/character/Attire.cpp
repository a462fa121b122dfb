/*
 * Draws a character from one record both as a figure and as cells of equipment. The constructor
 * puts the figure where the placeholder stood; show goes through the worn items once, gives each
 * to the cells and picks out the clothing and weapon for the figure.
 */
#include "ui/character/Attire.h"

#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "tooltip/RoleImage.h"
#include "ui/character/EquipPanel.h"

namespace ui {

using game::Utils;

Attire::Attire(Container& panel, std::string_view place) : figure_(make<tooltip::RoleImage>()) {
    const Ref<DisplayObject> stand = panel.need<DisplayObject>(place);
    figure_->setTakesPointer(false);
    figure_->setInsideTakesPointer(false);
    figure_->setSize(static_cast<int>(stand->width()), static_cast<int>(stand->height()));
    figure_->setPosition(stand->x() + stand->width() / 2, stand->y() + stand->height());
    panel.replace(stand.get(), figure_);
    equipment_ = make<EquipPanel>(*panel.need<Container>("mcEquips"));
}

Attire::~Attire() = default;

void Attire::show(const Value& character) {
    equipment_->setOwnerId(character["id"].str());
    // The owner has to be set before the first setEquip, which goes by it when it chooses the
    // actions of a cell.
    equipment_->clearEquips();
    std::string clothing, weapon;
    if (const List* items = character["eqs"].list())
        for (const Value& item : *items) {
            equipment_->setEquip(item);
            const std::string id = Utils::getIdFromRid(item["rid"].str());
            const std::string type = core::Defs::getString("item", id, "type");
            // Clothing needs the whole type, a weapon only the main one; of several that match,
            // the last counts.
            if (type == "fangju.yifu") clothing = id;
            if (Utils::getItemMainType(type) == "bingqi") weapon = id;
        }
    figure_->setBody(character["fct"].integer(), character["sex"].integer());
    figure_->setClothing(clothing);
    figure_->setWeapon(weapon);
}

}  // namespace ui
