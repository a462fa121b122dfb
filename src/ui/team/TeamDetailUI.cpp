/*
 * Shows the members of the team that a given player is in, and lets the user join or leave it, or
 * dismiss members if he leads it. The window remembers a player and not a team: open() sets
 * userId_, refresh() asks for his team, and onTeam() fills the table and the button from the
 * answer. When members change, look() asks again, if need be through somebody who is still there.
 * Answers to joining, leaving and dismissing come back through onTeamChanged() and onTeamLeft().
 */
#include "ui/team/TeamDetailUI.h"

#include <algorithm>

#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "stage/base/Numbers.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/users.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using mv::Player;

namespace {
bool isMember(const Value& team, const std::string& userId) {
    const List* members = team["ms"].list();
    return members && std::ranges::any_of(*members, [&](const Value& one) { return one["id"].view() == userId; });
}
}  // namespace

// These two are free functions so that other screens can hand them to their requests. exists() is
// asked first, as there may be no window that needs to follow.
void onTeamLeft(const Value& result) {
    if (result["code"].integer() == 0 && TeamDetailUI::exists()) TeamDetailUI::inst().hide();
}

void onTeamChanged(const Value& result) {
    if (result["code"].integer() == 0 && TeamDetailUI::exists()) TeamDetailUI::inst().update();
}

TeamDetailUI::TeamDetailUI() : TeamAsking("snsui", false) { iSmartPositioning = false; }

void TeamDetailUI::onMade() {
    Screen::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_TEAM, CsKeys::QCMD_TEAM_VIEW, {this, &TeamDetailUI::onTeam}, true);
}

void TeamDetailUI::build() {
    const Ref<DisplayObject> background = core::SwfLib::ui_common().createObject("浮动框背景");
    const Ref<Container> panel = art().createObject<Container>("mobile队伍成员列表面板");
    contentPane()->add(background);
    contentPane()->add(panel);
    closeWith(panel->need<DisplayObject>("btnClose"));
    struct Widths {
        std::string_view screens;
        double portrait, name, level, health, defence, status;
    };
    constexpr Widths widths[] = {{coe::SCREEN_1280x720, 54, 236, 90, 110, 10, 10},
                                 {coe::SCREEN_480x320, 24, 96, 34, 46, 5, 5},
                                 {"", 30, 120, 60, 100, 100, 60}};
    // The first entry whose name begins the resolution's suffix wins. The last has an empty name,
    // which begins every string, so something is always found; it has to stay last, or those after
    // it would never be reached.
    const Widths& wide = *std::ranges::find_if(
        widths, [](const Widths& one) { return coe::CoeConfig::RES_SUFFIX.starts_with(one.screens); });
    table_ = placeTable(*panel, "mcPlaceHolder",
                        {{.name = "img", .width = wide.portrait, .picture = true},
                         {"name", Texts::text("user"), wide.name, Align::left},
                         {"level", Texts::text("level"), wide.level},
                         {"team_gong", Texts::text("team_gong"), wide.health},
                         {"team_fang", Texts::text("team_fang"), wide.defence},
                         {"team_status", Texts::text("team_status"), wide.status, Align::right}},
                        coe::GridView::GVS_NO_HEADER);
    table_->setVisibleRowCount(10);
    table_->setBackground(false);
    table_->listen(coe::ItemEvent::CLICK, {this, &TeamDetailUI::onRow});

    button_ = make<coe::AutoFitButton>();
    button_->listen(core::EventConfig::CLICK, {this, &TeamDetailUI::onButton});
    button_->setText(Texts::text("team_enter"));
    // The caption is set before this, since the place is worked out from the button's width to
    // align its right edge with the table's.
    button_->setPosition(table_->x() + table_->width() - button_->width(), table_->y() + table_->height() + 10);
    panel->add(button_);
    const Ref<DisplayObject> extent = panel->need<DisplayObject>("mcBg");
    background->setWidth(extent->width());
    // "mcBg" only lends its width. It is taken out before the panel's height is read, so that the
    // background is as high as what remains, the button included.
    extent->removeFromParent();
    background->setHeight(panel->height());
    setSize(background->width(), background->height());

    menu_ = make<UserPopupMenu>();
    menu_->addFunctions({"profile", "team_kick", "buy", "give_item", "give_money", "add_friend", "pm"});
    menu_->listen(coe::ItemEvent::CLICK, {this, &TeamDetailUI::onMenu});
}

// What was known of the former team goes first, so that its rows and its mine_ don't stand for the
// new one until the answer comes. The table exists only once the window is built.
void TeamDetailUI::open(const std::string& userId) {
    userId_ = userId;
    team_ = {};
    mine_ = false;
    if (built()) table_->removeAllRows();
    reopen();
    tooltip::TooltipManager::setTipWinPosition(this, coe::WindowManager::inst().pointer());
}

// The 1 marks an invitation; join() sends 0 with the leader's name when the user himself wants in.
void TeamDetailUI::sendJoinTeam(const std::string& userId) {
    askUncovered(CsKeys::QCMD_TEAM_JOIN, &onTeamChanged, 1, userId);
}

void TeamDetailUI::refresh() { ask(CsKeys::QCMD_TEAM_VIEW, hideWithoutTeam(), userId_); }

// A result in place of the team says why there is none to show. By then the window may be about another's.
core::Asking::Heard TeamDetailUI::hideWithoutTeam() {
    return {this, "none", [this, asked = userId_](const Value&) {
                if (asked == userId_) hide();
            }};
}

// In the user's own team any change counts, since one who just joined isn't in team_ yet. In
// another's, only a known member's does. The ids gather in changed_ until look() runs.
void TeamDetailUI::onMemberChanged(const std::string& userId) {
    if (!isShowing() || !(mine_ || isMember(team_, userId))) return;
    changed_.push_back(userId);
    game::Timers::inst().add(1, 1, {this, &TeamDetailUI::look});
}

// The team is that of one who is still in it.
void TeamDetailUI::look() {
    if (!isShowing()) return;
    const auto stays = [&](const std::string& id) { return std::ranges::count(changed_, id) == 0; };
    // Only when the player the window asks by is among the changed does it move on to another.
    // With members A, B and C, opened for A, a change of A makes it ask by B. If nobody else
    // remains, it still asks by A. changed_ is kept until onTeam(), so that later changes add to
    // it.
    if (const List* members = team_["ms"].list(); members && !stays(userId_)) {
        const auto other = std::ranges::find_if(*members, [&](const Value& one) { return stays(one["id"].str()); });
        if (other != members->end()) userId_ = (*other)["id"].str();
    }
    askUncovered(CsKeys::QCMD_TEAM_VIEW, hideWithoutTeam(), userId_);
}

bool TeamDetailUI::isMyAnswer(int, const Value& team) {
    const List* members = team["ms"].list();
    // An answer without members names nobody to compare and is taken as it is. Any other must
    // contain the player the window is about, or it is for an earlier request.
    return !members || members->size() == 0 || isMember(team, userId_);
}

void TeamDetailUI::onTeam(const Value& team) {
    team_ = team;
    changed_.clear();
    mine_ = false;
    fillRows(*table_, team["ms"], [this](coe::GridItem& row, const Value& member) {
        fillUser(row, portraitOf(member["fc"], member["se"], true), nameOf(member["na"], member["pv"]));
        fill(row, {{"level", member["lv"]}, {"team_gong", std::to_string(whole64(member["pp"].num())) + "%"}});
        // Found out while the rows are filled, so mine_ is reset before and the button is set
        // after.
        mine_ |= member["id"].view() == Player::inst().id();
    });
    table_->setSelectedIndex(-1);
    button_->setText(Texts::text(mine_ ? "team_leave" : "team_enter"));
    button_->setKind(mine_ ? coe::AutoFitButton::Kind::plain : coe::AutoFitButton::Kind::main);
}

void TeamDetailUI::onButton() {
    const std::string leader = team_["dz"].str();
    // The caption and this choice both rest on mine_, so the button does what it says. join()
    // first leaves the user's present team if he has one.
    mine_ ? leave(leader) : join(leader);
}

void TeamDetailUI::onRow(coe::ItemEvent& event) {
    const Value& member = team_["ms"][event.index];
    // Decided anew at each tap, because one menu serves all rows and the leader may differ from
    // team to team.
    menu_->setItemVisible("team_kick", team_["dz"].view() == Player::inst().id());
    menu_->openFor(member["id"].str(), member["na"].str(), event.onStage);
}

void TeamDetailUI::onMenu(coe::ItemEvent& event) {
    if (*event.text != "team_kick") return;
    // If the dismissed member is the one the window asks by, the next view would find him without
    // a team and close the window. The user leads this team, so asking by his own id shows the
    // same one.
    if (menu_->iUserId == userId_) userId_ = Player::inst().id();  // he has no team by then
    ask(CsKeys::QCMD_TEAM_KICK, &onTeamChanged, menu_->iUserId);
}

}  // namespace ui
