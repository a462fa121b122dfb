#pragma once
#include "coe/PopupMenu.h"
#include "stage/base/Single.h"
#include "ui/skill/SkillDetails.h"

namespace ui {

// A skill without tricks, or one of a pet.
class SkillDetailUI2 : public SkillDetails, public Single<SkillDetailUI2> {
private:
    friend class Single<SkillDetailUI2>;
    SkillDetailUI2() : SkillDetails("mobile技能详情面板2", tooltip::NO_ACTIONS) {}
    void refresh() override;
    bool attacks() const override;
    void onTalismanTapped(int slot, Point at) override;

    Ref<coe::PopupMenu> menu_;
    std::string talisman_;
};

}  // namespace ui
