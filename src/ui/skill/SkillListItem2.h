#pragma once
#include "ui/rows.h"

namespace ui {

// A special skill of a pet, and which skill it has awakened.
class SkillListItem2 : public ArtRow {
public:
    double getHeight() const override { return panel_->height() + 5; }

private:
    const char* symbol() const override { return "mobile特殊技能列表项目"; }
    const char* library() const override { return "skillsui"; }
    void show(const Value& skill) override;
};

}  // namespace ui
