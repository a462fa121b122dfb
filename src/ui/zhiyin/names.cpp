/*
 * Helps the panels with lists of names and with items written as pairs. addNames lays a grid
 * without a header over a placeholder, and itemIn splits a pair and looks up the item's name.
 */
#include "ui/zhiyin/names.h"

#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "ui/rows.h"

namespace ui {

using coe::GridView;

Ref<GridView> addNames(Container& panel, const Ref<DisplayObject>& place, bool replaces) {
    constexpr int margin = 10;
    auto names = make<GridView>(GridView::GVS_NO_HEADER);
    makeRowsPressable(*names);
    names->setBackground(false);
    panel.addAt(names, panel.indexOf(place.get()) + 1);
    game::Utils::setObjectAreaWithHolder(names.get(), place.get(), replaces);
    names->addColumn("", "", margin);
    // The empty first column is the left margin. This one leaves as much on the right: a list 200
    // wide gives it 180. The width is right only once the list has taken the area of its place.
    names->addColumn("iName", "", names->width() - 2 * margin, Align::left);
    return names;
}

NamedItem itemIn(const std::string& pair) {
    const std::vector<std::string> parts = game::UtilsStr::split(pair, ':');
    // A pair without a colon, such as "i31", has an empty count.
    return {parts[0], core::Defs::getString("item", parts[0], "name"), parts.size() > 1 ? parts[1] : ""};
}

}  // namespace ui
