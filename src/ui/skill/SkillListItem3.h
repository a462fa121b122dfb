#pragma once
#include "coe/IListItem.h"
#include "coe/UILoader.h"
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// A skill that a master teaches. Its button calls the list's "onLearn" with the skill's id.
class SkillListItem3 : public coe::IListItem {
public:
    using Learn = std::function<void(const std::string& skill)>;

    void create(coe::ListView& owner) override;
    void setData(const Value& skill);
    Point iconOnStage() const { return icon_->toStage({0, 0}); }
    void setWidth(double) override {}
    void setText(const std::string&) override {}
    void setSelected(bool selected) override;
    double getHeight() const override;
    double getWidth() const override { return panel_->width(); }

private:
    std::string id_;
    Ref<Container> panel_;
    Ref<coe::UILoader> icon_;
};

}  // namespace ui
