#pragma once
#include <vector>

#include "game/world/thing/Thing.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"
#include "ui/main/ChatMax.h"
#include "ui/main/ChatMicro.h"
#include "ui/main/HotkeyBar.h"
#include "ui/main/TaskBox.h"
#include "ui/main/ThumbStick.h"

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

    // How much of the lower icon bar is seen, in the layout that shows it.
    static double barHeight();
    // Moves what the layouts place differently to where the present one has it.
    void placeBars(double seconds);

    Ref<HotkeyBar> hotkeys_;
    Ref<Sprite> icons_, iconsTop_;
    std::vector<DisplayObject*> anchored_;
    bool fullScreen_ = false;
};

}  // namespace ui
