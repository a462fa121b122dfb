#pragma once
#include "coe/UILoader.h"
#include "ui/rows.h"

namespace ui {

// A skill that a master teaches. Its button calls the list's "onLearn" with the skill's id.
class SkillListItem3 : public ArtRow {
public:
    using Learn = std::function<void(const std::string& skill)>;

    Point iconOnStage() const { return icon_->toStage({0, 0}); }
    double getHeight() const override { return background_->height() + 2; }

private:
    const char* symbol() const override { return "技能列表项目3"; }
    const char* library() const override { return "skillsui"; }
    void build(coe::ListView& owner) override;
    void show(const Value& skill) override;

    Ref<coe::UILoader> icon_;
};

}  // namespace ui
