/*
 * Shows the user's own team in a row of its own above a list of teams nearby. Both kinds of row
 * share one button function, and onAction() tells them apart. One answer, handled by onTeams(),
 * fills both; tapping a row opens the window of that team's members.
 */
#include "ui/team/TeamPanel.h"

#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "ui/panels.h"
#include "ui/team/TeamDetailUI.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using mv::Player;

void TeamPanel::onMade() {
    Page::onMade();
    hearAnswer(CsKeys::ACMD_NEAR_TEAMS, CsKeys::QCMD_NEAR_TEAMS, {this, &TeamPanel::onTeams}, true);
    panel_ = core::SwfLib::createObject<Container>("mobile队伍面板", "snsui");
    add(panel_);
    list_ = placeList<TeamListItem>(*panel_, "mcHolder2");
    // Must come before own_->create(), which reads the function from this list although the row
    // never becomes part of it.
    list_->setUserData("onClickAction", TeamListItem::Action(this, &TeamPanel::onAction));
    list_->listen(coe::ItemEvent::CLICK, {this, &TeamPanel::onRow});

    own_ = make<TeamListItem>();
    own_->create(*list_);
    const Ref<DisplayObject> place = panel_->need<DisplayObject>("mcHolder1");
    own_->setPosition(place->x(), place->y());
    panel_->replace(place.get(), own_);
    own_->listen(core::EventConfig::CLICK, {this, &TeamPanel::onOwn});
    // Without data the own row says that there is no team, and its button offers to found one.
    onTeams({});
}

void TeamPanel::refresh() {
    // A look that is still waiting would only ask the same again.
    game::Timers::inst().remove({this, &TeamPanel::look});
    ask(CsKeys::QCMD_NEAR_TEAMS, {});
}

// Once, however many leave a team that ends.
void TeamPanel::lookAgain() { game::Timers::inst().add(1, 1, {this, &TeamPanel::look}); }
void TeamPanel::look() { askUncovered(CsKeys::QCMD_NEAR_TEAMS, {}); }

void TeamPanel::onTeams(const Value& teams) {
    const bool member = teams["id"].truthy();
    own_->setText(member ? TeamListItem::titleOf(teams) : Texts::text("none"));
    own_->setButtonText(Texts::text(member ? "tui_chu" : "chuang_jian"));
    // Noted before the rows are replaced: if none was selected, none shall be afterwards, as the
    // own row may be the selected one.
    const bool chosen = list_->selectedIndex() >= 0;
    fillRows(*list_, teams["ts"]);
    if (!chosen) list_->setSelectedIndex(-1);
}

// Writes the new team's title from the player's name without asking for the list again. A refusal
// leaves the row as it was.
void TeamPanel::onFounded(const Value& result) {
    if (result["code"].integer() != 0) return;
    own_->setText(Player::inst().data()->str("name") + Texts::text("team_of"));
    own_->setButtonText(Texts::text("tui_chu"));
}

void TeamPanel::onAction(const TeamListItem& row) {
    // The own row is known by its address. For it the player's team id decides between founding
    // and leaving, whatever the caption says.
    if (&row != own_.get()) return join(row.iUserId);
    if (Player::inst().teamId().empty())
        ask(CsKeys::QCMD_TEAM_CREATE, {this, &TeamPanel::onFounded}, "");
    else
        leave();
}

void TeamPanel::onOwn() {
    // The own row isn't in the list, so each handler clears the other's selection to keep a single
    // one lit.
    own_->setSelected(true);
    list_->setSelectedIndex(-1);
    if (!Player::inst().teamId().empty()) TeamDetailUI::inst().open(Player::inst().id());
}

void TeamPanel::onRow(coe::ItemEvent& event) {
    own_->setSelected(false);
    TeamDetailUI::inst().open(list_->getItem<TeamListItem>(event.index)->iUserId);
}

}  // namespace ui
