#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// What a master teaches.
class LearnSkillUI : public Screen, public Single<LearnSkillUI> {
public:
    void open(const std::string& masterId, const std::string& name);

private:
    friend class Single<LearnSkillUI>;
    LearnSkillUI() : Screen("skillsui") {}
    void build() override;
};

}  // namespace ui
