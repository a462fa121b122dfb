#pragma once
#include <string>
#include <vector>

#include "coe/RichTextArea.h"
#include "coe/UILoader.h"

// What all screens with quests show of them.
namespace ui {

using namespace stage;

// A text with links that scrolls, where the art has kept a place for it. Taps on links come as TextEvent::LINK.
Ref<coe::RichTextArea> placeQuestText(Container& panel, std::string_view holder);

// What a quest brings, in the slots of the art: "r0", "r1" and so on, with the numbers in "rt0". A tap says what it is.
class RewardSlots : public Object {
public:
    explicit RewardSlots(Container& panel, const std::string& frames = "r", const std::string& counts = "rt");

    struct Reward {
        std::string item;
        Value count;
    };
    void show(const std::vector<Reward>& rewards);

private:
    struct Slot {
        Ref<DisplayObject> frame;
        Ref<TextField> count;
        Ref<coe::UILoader> icon;
    };
    std::vector<Slot> slots_;
};

}  // namespace ui
