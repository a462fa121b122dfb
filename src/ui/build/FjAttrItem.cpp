#include "ui/build/FjAttrItem.h"

#include "coe/ListView.h"
#include "core/SwfLib.h"
#include "ui/panels.h"

namespace ui {

void FjAttrItem::create(coe::ListView& owner) {
    panel_ = core::SwfLib::createObject<Container>("附加属性项目", "build_equip");
    const Lock lock = owner.getUserData<Lock>("lockAttr").value_or(Lock());
    onTap(*panel_, "btnBuild", {this, "lock", [this, lock](Event&) {
                                    if (lock) lock(key_);
                                }});
    add(panel_);
}

void FjAttrItem::setData(const std::string& key, const std::string& text, bool locked) {
    key_ = key;
    fill(*panel_, {{"txt_fj", text}});
    auto* button = panel_->need<Clip>("btnBuild");
    button->gotoAndStop(locked ? 2 : 1);
    button->setTakesPointer(!locked);
}

}  // namespace ui
