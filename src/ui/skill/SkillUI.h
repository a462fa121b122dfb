#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The skills of the player.
class SkillUI : public Screen, public Single<SkillUI> {
public:
    // Links of the game name a skill; the window opens none.
    void openToSkill(const std::string& skill);

private:
    friend class Single<SkillUI>;
    SkillUI() : Screen("skillsui") {}
    void build() override;
};

}  // namespace ui
