/*
 * Shows a player's look, power and attributes in the pane beside a ranking, starting out empty.
 */
#include "ui/sortboard/SortBoardRightUI.h"

#include "core/SwfLib.h"
#include "ui/character/Attire.h"
#include "ui/panels.h"

namespace ui {

SortBoardRightUI::SortBoardRightUI() = default;
SortBoardRightUI::~SortBoardRightUI() = default;

void SortBoardRightUI::onMade() {
    Sprite::onMade();
    panel_ = core::SwfLib::createObject<Container>("属性面板", "sortboard");
    add(panel_);
    attire_ = make<Attire>(*panel_, "peopleImg");
    setData({});
}

void SortBoardRightUI::setData(const Value& player) {
    attire_->show(player);
    fill(*panel_, player, {{"txt_zdl", "pow"}}, "0");
    // Without a record the attribute fields are blanked one by one, or those of the player shown
    // before would stay. The power falls back to "0".
    if (player.record()) return fillAttributes(*panel_, player, "+(");
    for (const char* attribute : {"txt_ll", "txt_ds", "txt_wx", "txt_tz", "txt_fh", "txt_bj"})
        fill(*panel_, {{attribute, ""}});
}

}  // namespace ui
