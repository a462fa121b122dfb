#pragma once
#include "coe/IListItem.h"
#include "coe/UILoader.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// A skill in a list: its icon, name, level and a remark.
class SkillListItem : public coe::IListItem {
public:
    void create(coe::ListView& owner) override;
    void setData(const Value& skill);
    void setWidth(double) override {}
    void setText(const std::string&) override {}
    void setSelected(bool selected) override;
    double getHeight() const override;
    double getWidth() const override;

private:
    Ref<Container> panel_;
    Ref<coe::UILoader> icon_;
};

}  // namespace ui
