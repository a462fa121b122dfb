#pragma once
#include "game/world/thing/Thing.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// The main screen: panels, icon bars, hotkeys, chat, quests and what others show on it. Below the entry screens
// and the windows, above the world; made once.
class MainUI : public Sprite, public Single<MainUI> {
public:
    // The control of that name in the icon bars, null for none.
    DisplayObject* button(const std::string& name);
    void enterFullScreen();
    void exitFullScreen();
    void reset();
    void showFbTools();
    void addQuitButton();
    void showFbResult(int picture);
    void showPkModel(int mode);
    void showCountdown(int seconds, const std::string& title, bool autoRemove = true);
    void updateStickVisible();
    void updatePlayerInfo();
    void setPlayerCoord(int x, int y);
    void setTime(double localSeconds);
    // -1 forgets the last weather without announcing it.
    void setWeather(int type);
    void showCritterStatus(game::Thing* thing);
    void showPetPanel(bool shown);
    void showGuaJiSign();
    void hideGuaJiSign();
    void setTasks(const Value& tasks);
    // The hotkey bar: slots 0 to 9 by their digit, and the four shown buttons.
    void fireHotkey(int slot);
    void setHotkeyByButtonIndex(int button, const std::string& id);
    void updateHotkeys();
    void notifyPreparing(const std::string& id, int percent);
    void notifyCooling(const std::string& id, int percent);

private:
    friend class Single<MainUI>;
    MainUI() = default;
};

}  // namespace ui
