#pragma once
#include <map>
#include <string_view>

#include "coe/MobileRadioCtrl.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The settings that the server keeps for the player, and the ways out of the game.
class SettingsUI : public Screen, public Single<SettingsUI> {
private:
    friend class Single<SettingsUI>;
    SettingsUI() : Screen("settingsui", false) {}
    void build() override;
    void refresh() override;

    void wrap(const std::string& name, bool radio);
    bool isOn(std::string_view name) const { return boxes_.find(name)->second->checked(); }
    void setOn(std::string_view name, bool on) { boxes_.find(name)->second->setChecked(on); }
    // Of the buttons that begin so, only this one.
    void select(std::string_view group, std::string_view chosen);

    void applySound();
    void applyMusic();
    void save();
    void switchNation();

    Ref<Sprite> panel_;
    std::map<std::string, Ref<coe::MobileCheckBoxCtrl>, std::less<>> boxes_;
};

}  // namespace ui
