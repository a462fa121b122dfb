/*
 * Turns records of gods, groups and cards into rows of the gods' windows. GodRow::build places the
 * picture once, and each show then sets its source and the texts from the record it is given. A
 * row for choosing a god also opens a small menu window while the pointer is over it.
 */
#include "ui/god/GodRows.h"

#include "core/Defs.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/input/PointerEvent.h"
#include "stage/text/TextField.h"
#include "ui/god/TianShenSelectMenu.h"
#include "ui/panels.h"

namespace ui {

void GodRow::build(coe::ListView&) { icon_ = placeIcon(*panel_, "img"); }

void MainListItem::show(const Value& god) {
    icon_->setIconSrc(godKind(god));
    fill(*panel_, god, {{"lvl", "lvl"}});
    const int status = god["status"].integer();
    // Frame 3 is for a possessing god, 2 for a fighting one and 1 for every other status.
    panel_->need<Clip>("mcStatus")->gotoAndStop(status == POSSESSING ? 3 : status == FIGHTING ? 2 : 1);
    showName(*panel_, god, nameMarkup(god));
}

void GuiWeiListItem::show(const Value& group) { fill(*panel_, group, {{"title_txt", "name"}}); }

void GuiWeiListItem::setOpenText(const std::string& text, uint32_t color) {
    // The colour has to be there before the text, which takes it from the default format.
    panel_->need<TextField>("open_txt")->setDefaultFormat({.color = color});
    fill(*panel_, {{"open_txt", text}});
}

void SelectGodListItem::build(coe::ListView& owner) {
    // Places the picture; without it show would have no icon_ to set.
    GodRow::build(owner);
    listen(PointerEvent::ROLL_OVER, {this, "over", [this](Event&) {
                                         // The record is read when the pointer enters, so it is
                                         // the one the row has then and not the one it had when
                                         // built.
                                         TianShenSelectMenu::inst().setData(data(), *core::GamePort::inst().root());
                                     }});
    listen(PointerEvent::ROLL_OUT, {this, "out", [](Event&) { TianShenSelectMenu::inst().hide(); }});
}

void SelectGodListItem::show(const Value& god) {
    icon_->setIconSrc(godKind(god));
    showName(*panel_, god, tierMarkup(god) + game::UtilsStr::encodeHTML(godName(god)));
}

void GodCardsListItem::show(const Value& card) {
    const std::string god = game::UtilsStr::getIdFromRid(card["gid"].str());
    const std::string item = game::UtilsStr::getIdFromRid(card["cid"].str());
    // A card with a god in "gid" shows his picture and name; one without shows the item in "cid".
    icon_->setIconSrc(god.empty() ? item : god);
    fill(*panel_, {{"txtName", god.empty() ? core::Defs::getString("item", item, "name")
                                           : core::Defs::getString("god", god, "name")},
                   {"txt", card["count"].truthy() ? card["count"].str() : ""}});
}

void GodCardsListItem2::show(const Value& god) {
    icon_->setIconSrc(godKind(god));
    showName(*panel_, god, nameMarkup(god));
}

}  // namespace ui
