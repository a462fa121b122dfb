/*
 * Turns the chosen tab into the type and subtype that item requests carry.
 */
#include "ui/bag/ItemTypeTabs.h"

#include <algorithm>

#include "core/SwfLib.h"

namespace ui {

// The position in this table is the tab index, so rows and select() calls must agree: index 2
// gives "equip" with no subtype.
const ItemTypeTabs::Kind ItemTypeTabs::kinds_[] = {
    {"tabAll", "", ""},
    {"tabYaopin", "xiaohao", "danyao"},
    {"tabZhuangbei", "equip", ""},
    {"tabBaoshi", "baoshi", ""},
    {"tabRenwu", "renwu", ""},
    {"tabShangcheng", "mall", ""},
    {"tabQita", "xiaohao", "yaopin"},
};

void ItemTypeTabs::onMade() {
    view_ = core::SwfLib::createObject<Container>("mobile背包tabs", "beibao");
    tabs_ = make<coe::TabController>();
    for (const Kind& kind : kinds_) tabs_->add(view_->need<Clip>(kind.tab));
}

// A negative index, with no tab chosen, counts as the first row, all items.
const ItemTypeTabs::Kind& ItemTypeTabs::selected() const { return kinds_[std::max(0, tabs_->selectedIndex())]; }

}  // namespace ui
