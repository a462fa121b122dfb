/*
 * Ties twelve slots of a panel to skill records. onMade finds the clips and starts them empty;
 * show goes through all slots every time, so those past the end of a shorter list are cleared.
 */
#include "ui/god/GodSkills.h"

#include "coe/UILoader.h"
#include "core/Defs.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"

namespace ui {

using tooltip::TooltipManager;

void GodSkills::onMade() {
    constexpr int count = 12;
    for (int i = 0; i < count; ++i) {
        const std::string name = numbered("s", i + 1);
        auto* clip = panel_.need<Container>(name);
        Slot slot{clip, placeIcon(*clip, "img")};
        // The clip carries the tip and is what gets tapped, so its picture must not catch the
        // pointer.
        slot.icon->setTakesPointer(false);
        slots_.push_back(slot);
        // The index is kept and not a reference to the slot, as slots_ still grows in this loop
        // and may move its elements.
        onTap(panel_, name, {this, Name(name), [this, i](Event&) {
                                 if (tapped_ && !slots_[i].skill.empty()) tapped_(slots_[i].skill);
                             }});
    }
    show({});
}

void GodSkills::show(const Value& skills) {
    for (size_t i = 0; i < slots_.size(); ++i) {
        Slot& slot = slots_[i];
        const Value& skill = skills[i];
        slot.skill = skill["id"].str();
        slot.icon->setIconSrc(slot.skill);
        slot.clip->need<DisplayObject>("lvl")->setVisible(!slot.skill.empty());
        if (slot.skill.empty()) {
            // The tip of a skill that was here before must not stay on an empty slot.
            TooltipManager::inst().unmount(slot.clip);
            continue;
        }
        fill(*slot.clip, {{"lvl.lvl_txt", "Lv" + skill["lvl"].str("0")}});
        TooltipManager::inst().mountSkill(slot.clip, core::Defs::getDef("skill", slot.skill));
    }
}

}  // namespace ui
