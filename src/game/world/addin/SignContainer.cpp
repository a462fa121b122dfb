/*
 * Keeps signs in a row, with a name used once at most, and lays the row out again after add() and
 * remove(). A single sign stays at 0; longer rows are shifted left by half their width.
 */
#include "game/world/addin/SignContainer.h"

namespace game {

void SignContainer::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    setCached(true);
}

void SignContainer::add(const Ref<DisplayObject>& sign) {
    Container::remove(find(sign->name()));
    Container::add(sign);
    adjustLayout();
}

Ref<DisplayObject> SignContainer::remove(const std::string& name) {
    Ref<DisplayObject> removed = Container::remove(find(name));
    if (removed) adjustLayout();
    return removed;
}

void SignContainer::clear() { removeAll(); }

void SignContainer::adjustLayout() {
    constexpr double gap = 3;
    if (count() == 0) return;
    if (count() == 1) {
        at(0)->setX(0);
        return setX(0);
    }
    double position = 0, width = 0;
    for (int i = 0; i < count(); ++i) {
        DisplayObject& sign = *at(i);
        const Rect& box = sign.bounds();
        // The bounds of a sign need not begin at its origin, so their left edge is what is put at
        // the position.
        sign.setX(position - box.x);
        position = sign.x() + box.right() + gap;
        width += sign.width() + gap;
    }
    // Two signs 20 and 10 wide, with bounds from 0, stand at 0 and 23; width is 36, which moves
    // the row to -18.
    setX(-width / 2);
}

}  // namespace game
