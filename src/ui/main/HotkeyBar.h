#pragma once
#include <array>
#include <string>

#include "coe/DragDropEvent.h"
#include "coe/UILoader.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// What the player fights with: twelve slots for items and skills, four of them at a time, the rage that arms a burst
// skill, and the attack. The slots are settings of the player, "hotkey.0" to "hotkey.11".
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
    // The buttons show four of the slots.
    void showPage(int page);

    // Away, only the switch stays, which brings the bar back.
    void show();
    void hide();

protected:
    void onMade() override;

private:
    static constexpr int SLOTS = 12, BUTTONS = 4, pages = SLOTS / BUTTONS;
    struct Slot {
        std::string value;  // an item's or a skill's id
        std::string iid;    // of its definition
        bool isYao = false;
    };
    struct Button {
        Ref<Clip> art;
        Ref<coe::UILoader> icon;
        Ref<Clip> preparing, cooling;
    };

    void makeButton(int index);
    void loadSlot(int slot, const std::string& value);
    void drawButton(int index);
    void turnPage(int by) { showPage((page_ + by + pages) % pages); }
    Slot& slotOf(int button) { return slots_[page_ * BUTTONS + button]; }
    bool useItem(const Slot& item) const;
    void setShown(bool shown);
    void armBurst(int level);

    int buttonOf(const Event& event) const;
    void onButtonTapped(Event& event);
    void onButtonPressed(PointerEvent& event);
    void onReleased();
    void onDropped(coe::DragDropEvent& event);
    void onSwitchTapped();

    const Ref<Sprite> panel_;
    const Ref<Clip> switch_, flash_, rageGlow_;
    const Ref<Sprite> rageBar_;
    const double rageBottom_;
    const Ref<coe::UILoader> burstIcon_;
    std::array<Slot, SLOTS> slots_;
    std::array<Button, BUTTONS> buttons_;
    Ref<Clip> pressed_;
    int page_ = 0;
    std::string burst_;  // the skill that the rage has armed
    bool shown_ = false;
};

}  // namespace ui
