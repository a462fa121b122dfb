#pragma once
#include "coe/IListItem.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// A special skill of a pet, and which skill it has awakened.
class SkillListItem2 : public coe::IListItem {
public:
    void create(coe::ListView& owner) override;
    void setData(const Value& skill);
    void setWidth(double) override {}
    void setText(const std::string&) override {}
    void setSelected(bool selected) override { panel_->need<Clip>("mcBg")->gotoAndStop(selected ? 2 : 1); }
    double getHeight() const override { return panel_->height() + 5; }
    double getWidth() const override { return panel_->width(); }

private:
    Ref<Container> panel_;
};

}  // namespace ui
