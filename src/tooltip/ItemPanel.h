#pragma once
#include <array>
#include <cstdint>

#include "stage/base/Value.h"
#include "stage/display/Sprite.h"
#include "stage/input/PointerEvent.h"

namespace coe {
class ScrollPane;
}

namespace tooltip {

using namespace stage;

// Where an item was opened, which says what can be done with it there: the menu mode of item tips.
enum OpenType : int {
    NO_ACTIONS = 0,
    IN_BACKPACK = 1,
    WORN = 2,       // by the player or the player's pet
    FOR_SALE = 3,   // in a shop, another player's stall or the mall
    TO_CHOOSE = 4,  // in SelectItemDialog
    ON_MY_STALL = 5,
    IN_SOCKET = 6,  // a gem in a piece of equipment
    IN_SKILL = 7,   // a talisman in a skill
};

class BuyForm;
class EquipDetails;
class ItemButtons;
class ItemCorner;
class ThingDetails;

// All that is known of an item, and what the player can do with it.
class ItemPanel : public Sprite {
public:
    // Of what the player can use, and can't.
    static constexpr uint32_t COMMON_COLOR = 0xFFFFFF, FAILED_COLOR = 0xFF3333;
    // Two steps of quality share one; see qualityTier().
    static constexpr std::array<uint32_t, 5> PZ_COLOR = {0xFFFFFF, 0x00FF00, 0x0099FF, 0xB23FD9, 0xFFDB4D};
    // The extra attributes of equipment and those of a set, in their order; "attr_names" has their names.
    static constexpr std::array<const char*, 10> FJ_KEYS = {"ll", "ds", "wx", "tz", "fh",
                                                            "bj", "fy", "hp", "mp", "atsd_r"};
    static constexpr std::array<const char*, 7> TZ_KEYS = {"at", "re", "hp", "mp", "mz", "sb", "bj_n"};
    static int qualityTier(const Value& quality);

    // An item of a list, or a definition. `def` stands in for the item's own, `detail` is what the server says of it.
    void render(const Value& item, const Value& def = {}, const Value& detail = {}, int openType = NO_ACTIONS);

    ItemPanel();
    ~ItemPanel() override;

protected:
    void onMade() override;

private:
    void fit(double detailHeight);
    void onTap(PointerEvent& event);

    Ref<DisplayObject> background_;
    Ref<Sprite> content_;
    Ref<coe::ScrollPane> pane_;
    Ref<EquipDetails> equipDetails_;
    Ref<ThingDetails> thingDetails_;
    Ref<ItemCorner> corner_;
    Ref<ItemButtons> buttons_;
    Ref<BuyForm> buyForm_;
};

}  // namespace tooltip
