#pragma once
#include "coe/IListItem.h"
#include "coe/Label.h"
#include "stage/display/Clip.h"

namespace coe {

// An entry of a menu: a text, with a check mark before it in menus that have them.
class MenuItem : public IListItem {
public:
    void create(ListView& owner) override;
    double getHeight() const override { return iBackground->height(); }
    double getWidth() const override { return iBackground->width(); }
    void setWidth(double width) override;
    void setText(const std::string& caption) override;
    // None shows no mark.
    void setChecked(std::optional<bool> checked);
    // None is the usual colour.
    void setTextColor(std::optional<uint32_t> color);
    // Shown when the entry is tapped; none when empty.
    void setTips(const std::string& tips);
    void setSelected(bool) override {}
    void onRollOver() override;
    void onRollOut() override;

private:
    void placeText();

    Ref<Clip> iBackground, iCheckBox;
    Ref<Label> iTextField;
    uint32_t iTextColor = 0;
};

}  // namespace coe
