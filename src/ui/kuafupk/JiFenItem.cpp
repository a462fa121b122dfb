/*
 * Fills one prize row with its icon, name and two numbers, "0" where one is missing, and passes
 * the prize's id to the list's getPrize when its button is tapped.
 */
#include "ui/kuafupk/JiFenItem.h"

#include "ui/panels.h"

namespace ui {

void JiFenItem::build(coe::ListView& owner) {
    icon_ = placeIcon(*panel_, "img");
    const GetPrize getPrize = owner.getUserData<GetPrize>("getPrize").value_or(GetPrize());
    onTap(*panel_, "btnChange", {this, "take", [this, getPrize](Event&) { getPrize(data()["id"].str()); }});
}

void JiFenItem::show(const Value& prize) {
    icon_->setIconSrc(prize["id"].str());
    fill(*panel_, {{"txtName", prize["na"]}});
    fill(*panel_, prize, {{"txtNum", "pc"}, {"txtYinLiang", "mny"}}, "0");
}

}  // namespace ui
