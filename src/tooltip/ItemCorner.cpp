/*
 * Makes the column at the right of an item tip: the picture, the price below it, and a line that
 * tells either that the item is bound or what it is offered for. ItemPanel fills it after the
 * texts and sets it at their top(). The forms beside it keep cornerHeight() free, so a further
 * line here has to count there too.
 */
#include "coe/Label.h"
#include "coe/UILoader.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "tooltip/CellSprite.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"

namespace tooltip {

using coe::CoeConfig;
using core::Texts;

int ItemCorner::cornerHeight() { return CoeConfig::CELL_SPRITE_WIDTH + 2 * CoeConfig::FORM_TEXTFIELD_HEIGHT; }

void ItemCorner::onMade() {
    Sprite::onMade();
    setTakesPointer(false);
    icon_ = make<CellSprite>();
    icon_->create(1, 1);
    icon_->setX(itemPanelWidth() - 10 - icon_->gridSize());
    add(icon_);
    double y = icon_->gridSize();
    for (Ref<coe::Label>* line : {&price_, &bound_}) {
        *line = make<coe::Label>(CoeConfig::SMALL_FONT_SIZE, ItemPanel::COMMON_COLOR, Align::right);
        (*line)->setWidth(itemPanelWidth() - 20);
        (*line)->setPosition(10, y);
        add(*line);
        y += CoeConfig::FORM_TEXTFIELD_HEIGHT;
    }
}

void ItemCorner::fill(const ItemFacts& item) {
    const std::string god = item.detail->str("gid");
    // A gid in the detail puts the god's picture in place of the item's own.
    icon_->setCell(0, god.empty() ? item.defId : god, {}, item.item);
    TooltipManager::inst().unmount(icon_->getImageSprite(0));  // it is in a tip already
    price_->show(item.price());

    // The asking price is that of the list's record; a bound item shows none, even when the record
    // has one.
    const Value& price = item.item["price"];
    const bool bound = item.def->flag("bd") || item.detail->flag("bd");
    bound_->setColor(bound ? ItemPanel::FAILED_COLOR : ItemPanel::COMMON_COLOR);
    if (bound)
        bound_->show(Texts::text("tips_text9"));
    else if (price.truthy())
        bound_->show(game::Utils::formatPrice(price.str()) + Texts::text("money_unit") + Texts::text("gua_shou"));
    else
        bound_->show("");
}

}  // namespace tooltip
