/*
 * Shows name, stars and level of a god beside the pointer and takes no pointer input itself.
 */
#include "ui/god/TianShenSelectMenu.h"

#include <algorithm>

#include "core/SwfLib.h"
#include "ui/god/gods.h"
#include "ui/panels.h"

namespace ui {

void TianShenSelectMenu::onMade() {
    Sprite::onMade();
    panel_ = core::SwfLib::createObject<Container>("tiShi", "my_god");
    add(panel_);
    setTakesPointer(false);
    setInsideTakesPointer(false);
}

void TianShenSelectMenu::setData(const Value& god, Container& in) {
    fill(*panel_, {{"name_txt", godName(god)}, {"star_txt", god["star"].str("0")}, {"lvl_txt", god["lvl"].str("0")}});
    in.add(this);
    // Where the pointer is, as far as the screen reaches.
    const Point at = in.pointer();
    // In a container 800 wide, a panel of 200 goes no further right than 600, even with the
    // pointer at 700.
    setPosition(std::min(at.x, in.width() - panel_->width()), std::min(at.y, in.height() - panel_->height()));
}

}  // namespace ui
