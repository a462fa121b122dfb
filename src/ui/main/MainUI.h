#pragma once
#include <vector>

#include "game/world/thing/Thing.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"
#include "ui/main/ChatMax.h"
#include "ui/main/ChatMicro.h"
#include "ui/main/HotkeyBar.h"
#include "ui/main/SceneSigns.h"
#include "ui/main/StatusPanels.h"
#include "ui/main/TaskBox.h"
#include "ui/main/ThumbStick.h"

namespace stage {
class TextField;
}

namespace ui {

using namespace stage;

// The main screen: panels, icon bars, hotkeys, chat, quests and what others show on it. Below the entry screens
// and the windows, above the world; made once, when the library "main" is there.
//
// It has two layouts. In the full-screen one, for fights, the bars of icons are away and the hotkeys are there; the
// other one shows the bars and goes back by itself when the player leaves them alone.
class MainUI : public Sprite, public Single<MainUI> {
public:
    // The art, with all controls by their names.
    Ref<Clip> iPanel;
    Ref<TaskBox> iTaskBox;
    Ref<ChatMicro> iChatMicro;
    Ref<ChatMax> iChatMax;
    Ref<ThumbStick> iStick;
    HotkeyBar& hotkeyBar() { return *hotkeys_; }

    // The control of that name in the icon bars, null for none.
    DisplayObject* button(const std::string& name);

    bool isFullScreen() const { return fullScreen_; }
    void enterFullScreen();
    void exitFullScreen();

    // The server's scene is there: what an earlier one left is taken away.
    void reset();
    // Another role enters.
    void forgetRole();
    void updateStickVisible();
    // The king's decree, kept for reading.
    void showShenZhiIcon(const std::string& text);

    void updatePlayerInfo() { status_->updatePlayerInfo(); }
    void showPetPanel(bool shown) { status_->showPetPanel(shown); }
    void showCritterStatus(game::Thing* thing) { status_->showCritterStatus(thing); }

    // See SceneSigns.
    SceneSigns& signs() { return *signs_; }
    void setTime(double localSeconds) { signs_->setTime(localSeconds); }
    void setWeather(int type) { signs_->setWeather(type); }
    void showCountdown(int seconds, const std::string& title, bool autoRemove = true) {
        signs_->showCountdown(seconds, title, autoRemove);
    }
    void showFbResult(int frame) { signs_->showFbResult(frame); }

private:
    friend class Single<MainUI>;
    MainUI() = default;
    void onMade() override;

    void wireButtons();
    void anchorChildren();
    void onResized();
    void toggleFullScreen();
    void autoEnterFullScreen();
    void waitForFullScreen();
    void onChatTapped();
    void addRates();
    void showRates();

    // How much of the lower icon bar is seen, in the layout that shows it.
    static double barHeight();
    // Moves what the layouts place differently to where the present one has it.
    void placeBars(double seconds);

    Ref<HotkeyBar> hotkeys_;
    Ref<StatusPanels> status_;
    Ref<SceneSigns> signs_;
    Ref<Sprite> icons_, iconsTop_;
    Ref<TextField> rates_;
    std::vector<DisplayObject*> anchored_;
    bool fullScreen_ = false;
};

}  // namespace ui
