/*
 * Fills one row of the mall with the icon, name and price of an item, and mounts its tip as one
 * for sale.
 */
#include "ui/mall/MallListItem.h"

#include "stage/display/Clip.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"

namespace ui {

void MallListItem::build(coe::ListView&) {
    constexpr double border = 4;
    icon_ = placeIcon(*panel_, "icon", border);
    panel_->need<Clip>("mcSpecial")->gotoAndStop(1);
}

void MallListItem::show(const Value& goods) {
    constexpr int lijinTab = 4;
    const Value& definition = goods["def"];
    icon_->setIconSrc(goods["rid"].str());
    // The tab that MallUI put into the row decides which price is shown: index 4 takes "lj", the
    // others take "cash".
    const char* price = goods["index"].integer() == lijinTab ? "lj" : "cash";
    fill(*panel_, {{"txtName", definition["name"]}, {"txtPrice", std::to_string(definition[price].integer64())}});
    tooltip::TooltipManager::inst().mountItem(this, goods, tooltip::FOR_SALE);
}

}  // namespace ui
