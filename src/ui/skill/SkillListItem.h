#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// A skill in a list: its icon, name, level and a remark.
class SkillListItem : public ArtRow {
public:
    double getHeight() const override;
    double getWidth() const override { return background_->width() + 2; }

private:
    const char* symbol() const override { return "mobile技能列表项目"; }
    const char* library() const override { return "skillsui"; }
    void build(coe::ListView& owner) override;
    void show(const Value& skill) override;

    Ref<coe::UILoader> icon_;
    double nameY_ = 0;
};

}  // namespace ui
