#include "coe/MobileCheckBoxCtrl.h"

#include "core/EventConfig.h"

namespace coe {

void MobileCheckBoxCtrl::onMade() {
    iClip->keep(this);
    iClip->gotoAndStop(1);
    constexpr int first = 1;  // the window may listen to the clip's taps already
    iClip->listen(core::EventConfig::CLICK, {this, &MobileCheckBoxCtrl::onTap}, false, first);
}

void MobileCheckBoxCtrl::setChecked(bool checked) {
    iChecked = checked;
    if (Clip* clip = iClip.get()) clip->gotoAndStop(checked ? 2 : 1);
}

void MobileCheckBoxCtrl::onTap() {
    setChecked(tapped());
    iClip->dispatch(Event::CHANGE);
}

}  // namespace coe
