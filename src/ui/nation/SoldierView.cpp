/*
 * Lists the army of one seat and lets those in charge dismiss or appoint its soldiers. setData
 * picks the seat, and reflush takes the holder and the player's own post out of a record; refresh
 * then paints from these two. Because the seat number is kept, a later record shows whoever holds
 * that seat by then.
 */
#include "ui/nation/SoldierView.h"

#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/nation/NationDialogs.h"
#include "ui/nation/RenZhiUI.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/users.h"

namespace ui::nation {

using core::Texts;

namespace {
constexpr const char *dismiss = "nation_ba_mian", *appoint = "nation_ren_ming";
}

void SoldierView::setData(const Value& nation, int seat) {
    // Must be set before reflush, which looks the holder up by it.
    seat_ = seat;
    reflush(nation);
    show();
}

void SoldierView::reflush(const Value& nation) {
    holder_ = seatOf(nation, seat_);
    own_ = myPost(nation);
    update();
}

void SoldierView::build() {
    PanelScreen::build();
    table_ = placeTable(*panel_, "mcList",
                        {{.name = "img", .width = 0.15, .picture = true},
                         {"name", Texts::text("name_player"), 0.55},
                         {"lv", Texts::text("lv_player")}},
                        coe::GridView::GVS_NO_SELECTION);
    table_->listen(coe::ItemEvent::CLICK, {this, &SoldierView::onRow});
    menu_ = make<UserPopupMenu>();
    menu_->addFunctions({"profile", "team", "buy", "give_item", "give_money", "add_friend", "add_blacklist", "pm"});
    for (const char* entry : {dismiss, appoint}) menu_->addItem(Texts::text(entry), entry);
    menu_->listen(coe::ItemEvent::CLICK, {this, &SoldierView::onMenu});
    onTap(*panel_, "renZhi_btn", {this, "appoint", [](Event&) { RenZhiUI::inst().open(); }});
}

void SoldierView::refresh() {
    fillRows(*table_, holder_.army, [](coe::GridItem& row, const Value& soldier) {
        row.setIcon("img", portraitOf(soldier["fct"], soldier["sex"], true));
        fill(row, {{"name", soldier["na"]}, {"lv", soldier["lv"].str() + Texts::text("nation_ji")}});
    });
    auto* button = panel_->need<Clip>("renZhi_btn");
    // Without the right to manage, the button stays visible but is dimmed and takes no taps, while
    // the menu entries disappear.
    button->setTakesPointer(manages());
    button->setAlpha(manages() ? 1 : 0.5);
    menu_->setItemsVisible({dismiss, appoint}, manages());
}

// True for the king, for the holder of this seat, and for a minister looking at a general's army.
// The check for an empty id keeps a vacant seat from passing as the player's own.
bool SoldierView::manages() const {
    return own_ == Post::king || (!holder_.id.empty() && holder_.id == mv::Player::inst().id()) ||
           (own_ == Post::minister && holder_.post == Post::general);
}

void SoldierView::onRow(coe::ItemEvent& event) {
    // The index of the row serves as the index in the army, so the table has to keep the order of
    // the list.
    const Value& soldier = holder_.army[event.index];
    menu_->openFor(soldier["id"].str(), soldier["na"].str(), event.onStage);
}

void SoldierView::onMenu(coe::ItemEvent& event) {
    // Name and id come from the menu, not from the table, whose rows a new record may have
    // replaced since it opened.
    if (*event.text == dismiss) BaMianUI::inst().setData(Post::soldier, menu_->iUserName, menu_->iUserId);
    if (*event.text == appoint) RenZhiUI::inst().openFor(menu_->iUserName);
}

}  // namespace ui::nation
