/*
 * Shows one attribute in a list row; its button stops at frame 2 and takes no taps once the
 * attribute is locked.
 */
#include "ui/build/FjAttrItem.h"

#include "ui/panels.h"

namespace ui {

void FjAttrItem::build(coe::ListView& owner) {
    // A list without "lockAttr" gives an empty function, so a tap does nothing.
    const Lock lock = owner.getUserData<Lock>("lockAttr").value_or(Lock());
    onTap(*panel_, "btnBuild", {this, "lock", [this, lock](Event&) {
                                    if (lock) lock(data()["id"].str());
                                }});
}

void FjAttrItem::show(const Value& attribute) {
    fill(*panel_, {{"txt_fj", attribute["text"]}});
    const bool locked = attribute["locked"].truthy();
    auto* button = panel_->need<Clip>("btnBuild");
    button->gotoAndStop(locked ? 2 : 1);
    button->setTakesPointer(!locked);
}

}  // namespace ui
