#pragma once
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"
#include "stage/display/Geometry.h"

namespace tooltip {

// What the buttons of item and skill tips do in other screens. Items are the records that the screens gave to the tip.
struct ItemActionsPort : game::Port<ItemActionsPort> {
    virtual void use(const std::string& /*rid*/) {}
    // How many there are by now: some may have been used since its tip was shown.
    virtual int64_t countOf(const stage::Value& item) { return item["count"].integer64(); }
    // For the dialog that asks for an item; it stays when more may be chosen.
    virtual void choose(const std::string& /*rid*/, bool /*stay*/) {}
    // Asks at a point for the price at which the item shall stand on the player's stall.
    virtual void hangOn(const stage::Value& /*item*/, int /*openType*/, stage::Point) {}
    // From whoever offers it.
    virtual void buy(const stage::Value& /*item*/, const stage::Value& /*definition*/, int64_t /*count*/) {}

    virtual void upgrade(const stage::Value& /*equipment*/) {}
    virtual void embed(const stage::Value& /*equipment*/) {}
    virtual void makeGems(int /*kind*/) {}
    virtual void takeTalisman(const stage::Value& /*talisman*/) {}

    // Puts a skill on one of the four hotkeys that are seen, 0 to 3.
    virtual void setHotkey(int /*button*/, const std::string& /*skill*/) {}
};

}  // namespace tooltip
