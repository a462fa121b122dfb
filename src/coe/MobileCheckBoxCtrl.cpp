#include "coe/MobileCheckBoxCtrl.h"

#include "stage/input/PointerEvent.h"

namespace coe {

void MobileCheckBoxCtrl::onMade() {
    iClip->keep(this);
    iClip->gotoAndStop(1);
    iClip->listen(PointerEvent::PRESS, {this, &MobileCheckBoxCtrl::onPress});
}

void MobileCheckBoxCtrl::setChecked(bool checked) {
    iChecked = checked;
    if (Clip* clip = iClip.get()) clip->gotoAndStop(checked ? 2 : 1);
}

void MobileCheckBoxCtrl::onPress() {
    setChecked(pressed());
    iClip->dispatch(Event::CHANGE);
}

}  // namespace coe
