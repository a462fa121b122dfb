#pragma once
#include <string>

#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// What the player fights with: twelve slots for items and skills, four of them at a time, the rage that arms a burst
// skill, and the attack.
class HotkeyBar : public Object {
public:
    explicit HotkeyBar(const Ref<Sprite>& panel);

    // Reads all slots from the player's settings.
    void updateHotkeys();
    // Puts an item or a skill on one of the four buttons that are shown.
    void setHotkeyByButtonIndex(int button, const std::string& id);
    // Uses a slot, shown or not.
    void fireHotkey(int slot);
    void notifyPreparing(const std::string& id, int percent);
    void notifyCooling(const std::string& id, int percent);
    void updateNuQi(int rage);

    void show();
    void hide();

private:
    const Ref<Sprite> panel_;
};

}  // namespace ui
