#include "ui/skill/SkillDetailUI.h"

namespace ui {

void SkillDetailUI::build() {}

void SkillDetailUI::setLingFuid(const Value&) {}

}  // namespace ui
