#include "ui/skill/LearnSkillUI.h"

namespace ui {

void LearnSkillUI::build() {}

void LearnSkillUI::open(const std::string&, const std::string&) {}

}  // namespace ui
