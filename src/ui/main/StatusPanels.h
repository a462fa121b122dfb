#pragma once
#include "coe/UILoader.h"
#include "game/world/thing/CritterRef.h"
#include "stage/display/Clip.h"
#include "ui/main/UserPopupMenu.h"

namespace game {
class Thing;
}

namespace ui {

class HotkeyBar;

// The states of the player, of his pet and of whom he deals with. In a fight they change many times a second: the
// world only marks what did in mv::MainUpdates, and once a tick that is drawn.
class StatusPanels : public Object {
public:
    // Within the art of the main screen.
    StatusPanels(const Container& art, const Ref<HotkeyBar>& hotkeys);

    void updatePlayerInfo();
    void showPetPanel(bool shown);
    // Shows a target until another one takes its place or it leaves the scene.
    void showCritterStatus(game::Thing* thing);
    // The player has no mount before his companions are there.
    void hideFly() { fly_->setVisible(false); }

protected:
    void onMade() override;

private:
    // Bars, texts and portrait of one of the three.
    struct Panel {
        Ref<Sprite> art;
        Ref<coe::UILoader> portrait;

        void setBar(const char* bar, const char* text, const Record& of, const char* value, const char* most) const;
        void setName(const Record& of) const;
    };
    static Panel panelOf(const Container& art, const char* name);

    void makeMenu();
    void onTick();
    void checkTarget();
    void refreshPlayer(int changes);
    void refreshPet(int changes);
    void refreshTarget(int changes);
    void refreshMount();
    void onFlyTapped();
    void onMoreTapped();

    const Ref<HotkeyBar> hotkeys_;
    const Panel user_, pet_, critter_;
    const Ref<Clip> fly_, expBar_;
    const Ref<Sprite> more_;
    Ref<UserPopupMenu> menu_;
    game::CritterRef target_;
    int untilCheck_ = 0;  // ticks
};

}  // namespace ui
