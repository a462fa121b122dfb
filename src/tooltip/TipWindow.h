#pragma once
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace tooltip {

using namespace stage;

// A window that fills itself from what it is given and places itself next to the tap, see
// TooltipManager::setTipWinPosition. The manager has put it on the screen by then.
class TipWindow : public Sprite {
public:
    // `menu` chooses the actions offered with an item or a skill; 0 is none.
    virtual void show(const Value& content, Point at, int menu) = 0;
};

}  // namespace tooltip
