#include "ui/skill/SkillUI.h"

namespace ui {

void SkillUI::build() {}

void SkillUI::openToSkill(const std::string&) {}

}  // namespace ui
