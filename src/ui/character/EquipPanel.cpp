#include "ui/character/EquipPanel.h"

#include <algorithm>
#include <iterator>

#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "ui/items.h"

namespace ui {

using game::Utils;
using tooltip::CellSprite;

namespace {

// By cell: the sub type that it is for.
constexpr std::string_view slots[] = {"bingqi", "xianglian", "maozi",  "jiezhi", "yifu",   "shoutao",
                                      "xiezi",  "shoulian",  "bishou", "dunpai", "longpao"};
constexpr int weapon = 0, robe = 10;
constexpr std::string_view robes[] = {"i1007", "i1008", "i1034"};  // whatever their types say

// -1 for none.
int slotOf(const std::string& definition) {
    if (std::ranges::find(robes, definition) != std::end(robes)) return robe;
    const std::string type = core::Defs::getString("item", definition, "type");
    const std::string main = Utils::getItemMainType(type);
    if (main == "bingqi") return weapon;
    const auto* slot = std::ranges::find(slots, Utils::getItemSubType(type));
    return main == "fangju" && slot != std::end(slots) ? static_cast<int>(slot - slots) : -1;
}

}  // namespace

EquipPanel::EquipPanel(Container& panel) : cells_(make<CellSprite>()) {
    cells_->setGridScale(panel.need<DisplayObject>("g0")->width() / coe::CoeConfig::CELL_SPRITE_WIDTH);
    cells_->createFromAssets(panel, "g", 0, static_cast<int>(std::size(slots)) - 1);
    for (size_t i = 0; i < std::size(slots); ++i)
        cells_->setEmptyText(static_cast<int>(i), core::Texts::g["item_types"][slots[i]].str());
    panel.add(cells_);
}

EquipPanel::~EquipPanel() = default;

void EquipPanel::clearEquips() { cells_->clearAll(); }

void EquipPanel::setEquip(const Value& item) {
    completeItem(item, owner_);
    const std::string rid = item["rid"].str();
    const bool own = owner_ == mv::Player::inst().id();
    cells_->setCell(slotOf(Utils::getIdFromRid(rid)), rid, {}, item, own ? tooltip::WORN : tooltip::NO_ACTIONS);
}

}  // namespace ui
