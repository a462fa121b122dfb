#pragma once
#include "coe/IListItem.h"
#include "coe/UILoader.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// A server area in the list: its name, how it is doing, and the player's role there.
class ServerItem : public coe::IListItem {
public:
    void create(coe::ListView& owner) override;
    const Value& data() const { return data_; }
    void setData(const Value& area);

    void setSelected(bool selected) override;
    double getHeight() const override { return iArt->height(); }
    double getWidth() const override { return iArt->width(); }
    // Its width is that of the art.
    void setWidth(double) override {}
    void setText(const std::string&) override {}

private:
    Ref<Clip> iArt;
    Ref<coe::UILoader> iIcon;
    Value data_;
};

}  // namespace ui
