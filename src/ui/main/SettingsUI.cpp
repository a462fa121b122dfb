/*
 * Shows the player's settings as boxes and radio buttons and writes them back. build() wraps the
 * clips of the art into controls kept by name in boxes_, refresh() sets these from Personality,
 * and save() carries their state back and closes the window. Music and sound are the exception: a
 * tap applies them at once, and closing without saving doesn't undo that. A control has to be
 * wrapped before it is read or set by name.
 */
#include "ui/main/SettingsUI.h"

#include <algorithm>
#include <cmath>

#include "core/EventConfig.h"
#include "core/GameConfig.h"
#include "core/GameFunction.h"
#include "core/GameLine.h"
#include "core/Personality.h"
#include "core/ports/GamePort.h"
#include "mv/World.h"
#include "ui/main/MainUI.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GamePort;
using core::Personality;

namespace {

// Settings that are 1 while their box is on. Some are sent at every save, others when they have changed.
struct Box {
    // Ties the name of a setting to the name of the clip that shows it. `always` makes save()
    // write the setting even if its value is the same.
    const char *setting, *box;
    bool always = false;
};
constexpr Box boxes[] = {
    {"team_auto_allow", "checkAutoTeam"},
    {"hideOtherPlayers", "checkHideOtherPlayers"},
    {"hideOtherEffects", "checkHideOtherEffects"},
    {"forbid_robot", "checkHideGuaiWu"},
    {"forbid_world_msg", "checkChatAll", true},
    {"forbid_nation_msg", "checkChatZhengYin", true},
    {"forbid_clan_msg", "checkChatBangPai", true},
    {"forbid_team_msg", "checkChaTeams", true},
    {"forbid_private_msg", "checkChatFriends", true},
    {"forbid_tanbao", "checkHideWaBao", true},
    {"forbid_all_user", "checkHideAllUser", true},
    {"forbid_team_user", "checkHideTeamMember", true},
    {"forbid_clan_user", "checkHideBangPai", true},
    {"forbid_nation_user", "checkHideZhengYin", true},
};

// How many other players the server shows.
constexpr int crowds[] = {0, 10, 20, 30, 50};
// The index is the place in `crowds`, not the number of players: radioShow3 stands for 30.
std::string crowdButton(size_t index) { return "radioShow" + std::to_string(index); }

// `absent` is what a setting counts as while it has no value. With show_stick and 1, a ticked box
// writes nothing for a missing setting, while an unticked one writes 0.
void setIfChanged(const char* setting, int value, int absent = 0) {
    Personality& settings = Personality::inst();
    if (settings.getInt(setting, absent) != value) settings.set(setting, value);
}

}  // namespace

void SettingsUI::build() {
    const bool narrow = coe::CoeConfig::RES_SUFFIX2 == coe::SCREEN_1080x720;
    panel_ = art().createObject<Sprite>(narrow ? "系统设置_1080x720" : "系统设置");
    contentPane()->add(panel_);
    setSize(panel_->width(), panel_->height());

    // All wrapping comes first, because the later methods look the controls up by these names.
    for (const Box& each : boxes) wrap(each.box, false);
    for (const char* box : {"checkMusic", "checkSound", "checkStick"}) wrap(box, false);
    for (const char* button : {"radioChatAll", "radioChatFriends"}) wrap(button, true);
    for (size_t i = 0; i < std::size(crowds); ++i) wrap(crowdButton(i), true);

    onTap(*panel_, "checkMusic", {this, &SettingsUI::applyMusic});
    onTap(*panel_, "checkSound", {this, &SettingsUI::applySound});
    closeWith(panel_->need<DisplayObject>("btnClose"), true);
    onTap(*panel_, "btnSave", {this, &SettingsUI::save});
    onTap(*panel_, "btnSwitchZhenYing", {this, &SettingsUI::switchNation});
    onTap(*panel_, "btnSwitchRole", {this, "role", [](Event&) { GamePort::inst().doFunction(core::FN_CHANGE_ROLE); }});
    onTap(*panel_, "btnQuit", {this, "quit", [](Event&) { GamePort::inst().doConfirmExit(); }});

    Personality& settings = Personality::inst();
    // Settings that have no value yet start as 1. This has to happen before refresh() reads them,
    // or the boxes would show them as off.
    for (const char* hidden : {"hideOtherPlayers", "hideOtherEffects", "hideEffects"})
        if (settings.get(hidden).empty()) settings.set(hidden, 1);
    if (narrow)
        setCenterPosition();
    else
        setInitXY(coe::CoeConfig::WINDOW_DEFAULT_LEFT_X, (coe::CoeConfig::INIT_SCREEN_HEIGHT - getHeight()) / 2);

    // Apps there are not to end themselves.
    if (core::GameConfig::IOS) {
        // The save button moves to the place that the hidden button leaves free.
        auto* quit = panel_->need<DisplayObject>("btnQuit");
        quit->setVisible(false);
        panel_->need<DisplayObject>("btnSave")->setX(quit->x());
    }
}

// Makes the control for one clip. isOn() and setOn() use the result of their search unchecked, so
// a name that didn't come through here must not reach them.
void SettingsUI::wrap(const std::string& name, bool radio) {
    auto* clip = panel_->need<Clip>(name);
    Ref<coe::MobileCheckBoxCtrl>& box = boxes_[name];
    if (!radio) {
        box = make<coe::MobileCheckBoxCtrl>(clip);
        return;
    }
    box = make<coe::MobileRadioCtrl>(clip);
    // The group is the name up to the first of these characters: radioChatAll and radioChatFriends
    // both give radioChat, and radioShow3 gives radioShow. A new radio button has to fit this
    // pattern, and the part before the cut must contain none of these characters.
    const std::string group = name.substr(0, name.find_first_of("AF01234"));
    onTap(*panel_, name, {this, Name(name), [this, group, name](Event&) { select(group, name); }});
}

// Goes through every control whose name begins with the group, so setting one button also clears
// the others.
void SettingsUI::select(std::string_view group, std::string_view chosen) {
    for (const auto& [name, box] : boxes_)
        if (name.starts_with(group)) box->setChecked(name == chosen);
}

void SettingsUI::refresh() {
    const Personality& settings = Personality::inst();
    for (const Box& each : boxes) setOn(each.box, settings.getInt(each.setting) == 1);
    setOn("checkMusic", settings.soundOn2());
    setOn("checkSound", settings.soundOn());
    setOn("checkStick", settings.getInt("show_stick", 1) == 1);
    // Any value but 1 selects the friends button.
    select("radioChat", settings.getInt("pm_allow") == 1 ? "radioChatAll" : "radioChatFriends");
    // A number that is not in the list makes the search stop at the end, index 5, and the min
    // turns that into 4, the last button. So 20 selects radioShow2, while 25 selects radioShow4.
    const auto crowd = std::ranges::find(crowds, settings.getInt("max_show_user"));
    const size_t last = std::size(crowds) - 1;
    select("radioShow", crowdButton(std::min<size_t>(crowd - std::begin(crowds), last)));
}

// Called by a tap and again by save(). The comparison keeps save() from setting the same value a
// second time.
void SettingsUI::applyMusic() {
    if (Personality::inst().soundOn2() != isOn("checkMusic")) Personality::inst().setSoundOn2(isOn("checkMusic"));
}

void SettingsUI::applySound() { Personality::inst().setSoundOn(isOn("checkSound")); }

void SettingsUI::save() {
    Personality& settings = Personality::inst();
    setIfChanged("team_auto_allow", isOn("checkAutoTeam"));
    // The buttons of a group exclude each other, so one number is stored. If none is on, the old
    // number stays.
    for (size_t i = 0; i < std::size(crowds); ++i)
        if (isOn(crowdButton(i))) settings.set("max_show_user", crowds[i]);
    setIfChanged("pm_allow", isOn("radioChatAll"));
    applyMusic();
    applySound();
    // The third argument has to match the default that refresh() uses for this setting; otherwise
    // a missing value would be shown one way and compared another.
    setIfChanged("show_stick", isOn("checkStick"), 1);
    // Stands after the line that stores show_stick, so the setting already has its new value when
    // the stick is updated.
    MainUI::inst().updateStickVisible();
    for (const Box& each : boxes)
        each.always ? settings.set(each.setting, int(isOn(each.box))) : setIfChanged(each.setting, isOn(each.box));
    // The world gets these two directly from the boxes, whether or not the settings changed.
    mv::World::inst().setHideOtherPlayers(isOn("checkHideOtherPlayers"));
    mv::World::inst().setHideOtherPlayersName(isOn("checkHideOtherEffects"));
    hide();
}

// Nation "1" asks for "2", and any other nation asks for "1". The wait goes up before the request
// is sent, and nothing in this class takes it down.
void SettingsUI::switchNation() {
    constexpr int change = 1;
    GamePort::inst().showModalWait();
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_ACROSS_NATION, change,
                                                mv::World::inst().nationId() == "1" ? "2" : "1");
}

}  // namespace ui
