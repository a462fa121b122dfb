/*
 * Puts worn items into cells, one for each part of the body. The constructor lays the cells over
 * the panel's places and labels the empty ones; setEquip then finds the cell of an item from its
 * definition through slotOf. setOwnerId must come before setEquip, which uses the owner and the
 * pet to complete the item and to choose its actions.
 */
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

// The position is the number of the cell and of its place in the panel, so the order can't change
// without the art.
constexpr std::string_view people[] = {"bingqi", "xianglian", "maozi",  "jiezhi", "yifu",   "shoutao",
                                       "xiezi",  "shoulian",  "bishou", "dunpai", "longpao"};
constexpr std::string_view pets[] = {"bingqi",  "mianju", "hujia",   "xiangquan", "huyi",
                                     "jiaoshi", "tuijia", "zhuashi", "longci",    "zhuangjia"};
constexpr std::string_view robes[] = {"i1007", "i1008", "i1034"};  // whatever their types say

}  // namespace

const EquipPanel::Slots EquipPanel::ofPeople = people;
const EquipPanel::Slots EquipPanel::ofPets = pets;

// -1 for none.
int EquipPanel::slotOf(const std::string& definition) const {
    constexpr int weapon = 0;
    const std::string type = core::Defs::getString("item", definition, "type");
    const std::string main = Utils::getItemMainType(type);
    const bool robe = std::ranges::find(robes, definition) != std::end(robes);
    // Weapons need no sub type. Otherwise "fangju.yifu" gives people cell 4 and pets -1, as their
    // list has no such part; a robe goes to "longpao" whatever its type.
    if (main == "bingqi") return weapon;
    const auto slot = std::ranges::find(slots_, robe ? "longpao" : Utils::getItemSubType(type));
    return (robe || main == "fangju") && slot != slots_.end() ? static_cast<int>(slot - slots_.begin()) : -1;
}

EquipPanel::EquipPanel(Container& panel, Slots slots) : slots_(slots), cells_(make<CellSprite>()) {
    cells_->setGridScale(panel.need<DisplayObject>("g0")->width() / coe::CoeConfig::CELL_SPRITE_WIDTH);
    // The last number is included: eleven parts take g0 to g10.
    cells_->createFromAssets(panel, "g", 0, static_cast<int>(slots_.size()) - 1);
    for (size_t i = 0; i < slots_.size(); ++i)
        cells_->setEmptyText(static_cast<int>(i), core::Texts::g["item_types"][slots_[i]].str());
    panel.add(cells_);
}

EquipPanel::~EquipPanel() = default;

void EquipPanel::setOwnerId(const std::string& id, const std::string& pet) {
    owner_ = id;
    pet_ = pet;
}

void EquipPanel::clearEquips() { cells_->clearAll(); }

void EquipPanel::setEquip(const Value& item) {
    if (!item.record()) return;
    completeItem(item, owner_);
    // These marks are written into the caller's own record, which the cell is given as well.
    if (!pet_.empty()) {
        constexpr int ofPet = 1;
        item.record()->set("petId", pet_);
        item.record()->set("ownerType", ofPet);
        item.record()->set("wearing", true);
    }
    const std::string rid = item["rid"].str();
    // Goes by the owner alone, so what the player's pets wear counts as his own, too.
    const bool own = owner_ == mv::Player::inst().id();
    cells_->setCell(slotOf(Utils::getIdFromRid(rid)), rid, {}, item, own ? tooltip::WORN : tooltip::NO_ACTIONS);
}

}  // namespace ui
