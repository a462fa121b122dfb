/*
 * Fills the item cells of screens and fits grids into the places of the art. showItem and
 * fillCells send each item through completeItem, which writes into the item's own record, before
 * the cell gets it. addBoxBehind measures the cells where they stand, so they need their place in
 * the form first. The last two functions format and reduce the player's money.
 */
#include "ui/items.h"

#include <algorithm>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"

namespace ui {

using game::Utils;
using mv::Player;
using tooltip::CellSprite;

void completeItem(const Value& item, const std::string& owner) {
    Record* record = item.record();
    // An empty place in a list has no record and is left as it is.
    if (!record) return;
    Ref<Record> definition = core::Defs::getDef("item", Utils::getIdFromRid(record->str("rid")));
    record->set("def", definition);
    record->set("name", definition->get("name"));
    record->set("owner", owner);
}

void showItem(CellSprite& cells, int cell, const std::string& rid, const std::string& owner, tooltip::OpenType type) {
    const Value item = makeRecord({{"rid", rid}});
    completeItem(item, owner);
    cells.setCell(cell, rid, {}, item, type);
}

void fillCells(CellSprite& cells, const Value& items, const std::string& owner, tooltip::OpenType type) {
    for (int i = 0; i < cells.count(); ++i) {
        // Past the end of the list there is no record, so the cell is cleared of what it showed
        // before.
        const Value& item = items[i];
        completeItem(item, owner);
        if (item.record())
            cells.setCell(i, item["rid"].str(), item["count"].str(), item, type);
        else
            cells.clearCell(i);
    }
}

Ref<CellSprite> makeCells(Container& panel, const std::string& holder, int rows, int columns, int options) {
    Ref<DisplayObject> place = panel.need<DisplayObject>(holder);
    auto cells = make<CellSprite>(options);
    // Shares the space left over among the gaps: 200 wide with 4 cells of 40 leaves 40 for 3 gaps,
    // so 13 each. Cells that don't fit get no gap.
    const auto gap = [&](double room, int count) {
        return count > 1 ? std::max(0., std::floor((room - count * cells->gridSize()) / (count - 1))) : 0.;
    };
    cells->create(rows, columns, gap(place->width(), columns), gap(place->height(), rows));
    cells->setPosition(place->x(), place->y());
    panel.replace(place.get(), cells);
    return cells;
}

void addBoxBehind(Container& form, const CellSprite& cells) {
    const double margin = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_1280x720 ? 8 : 4;
    const Rect place = cells.boundsIn(&form);
    Ref<DisplayObject> box = coe::CoeAssets::createObject("列表背景");
    box->setPosition(place.x - margin, place.y - margin);
    box->setWidth(place.width + 2 * margin);
    box->setHeight(place.height + 2 * margin);
    box->setTakesPointer(false);
    // Index 0 puts it behind all else in the form.
    form.addAt(box, 0);
}

std::string moneyText() { return Utils::formatPrice(std::to_string(Player::inst().money())); }

void payMoney(int64_t price) { Player::inst().setMoney(std::max<int64_t>(0, Player::inst().money() - price)); }

}  // namespace ui
