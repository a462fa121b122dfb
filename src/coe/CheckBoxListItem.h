#pragma once
#include "coe/CheckBox.h"
#include "coe/IListItem.h"

namespace coe {

// A row with a check box. A tap anywhere on it toggles the check before the list tells of the tap.
class CheckBoxListItem : public IListItem {
public:
    void create(ListView& owner) override;
    double getHeight() const override { return iBackground->height(); }
    double getWidth() const override { return iBackground->width() + 4; }
    void setWidth(double width) override;
    void setText(const std::string& caption) override;
    void setHtmlText(const std::string& markup);
    void setColor(uint32_t color);
    bool checked() const { return iCheckBox->checked(); }
    void setChecked(bool checked) { iCheckBox->setChecked(checked); }
    void setSelected(bool selected) override { iSelected = selected; }  // looks like the others
    void onRollOver() override { iCheckBox->setTextColor(iHoverTextColor); }
    void onRollOut() override { iCheckBox->setTextColor(iTextColor); }

private:
    void onTap() { setChecked(!checked()); }
    void fit() { iBackground->setWidth(iCheckBox->textField()->width() + 30); }

    Ref<Clip> iBackground;
    Ref<CheckBox> iCheckBox;
    uint32_t iTextColor = 0, iHoverTextColor = 0;
    bool iSelected = false;
};

}  // namespace coe
