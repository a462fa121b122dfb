#pragma once
#include "coe/IListItem.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// An extra attribute of a piece of equipment. Its button calls the list's "lockAttr" with the attribute's key, once.
class FjAttrItem : public coe::IListItem {
public:
    using Lock = std::function<void(const std::string& key)>;

    void create(coe::ListView& owner) override;
    void setData(const std::string& key, const std::string& text, bool locked);
    void setWidth(double) override {}
    void setText(const std::string&) override {}
    void setSelected(bool) override {}
    double getHeight() const override { return panel_->height(); }
    double getWidth() const override { return panel_->width(); }

private:
    std::string key_;
    Ref<Container> panel_;
};

}  // namespace ui
