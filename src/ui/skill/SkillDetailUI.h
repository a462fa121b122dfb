#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// One skill, with its talismans.
class SkillDetailUI : public Screen, public Single<SkillDetailUI> {
public:
    // Takes the talisman out of the shown skill.
    void setLingFuid(const Value& talisman);

private:
    friend class Single<SkillDetailUI>;
    SkillDetailUI() : Screen("skillsui") {}
    void build() override;
};

}  // namespace ui
