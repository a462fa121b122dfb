#pragma once
#include "coe/UISprite.h"
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"

namespace coe {

// A box to tick, with a label. A tap toggles it and sends Event::CHANGE, before others hear of the tap; changes
// by code send nothing.
class CheckBox : public UISprite {
public:
    // The text field of a layout can become the label. The box then stands just left of where it was.
    explicit CheckBox(Ref<TextField> label = {}) : iTextField(std::move(label)) {}

    bool checked() const { return iChecked; }
    void setChecked(bool checked);
    // The control is as wide as its label needs, unless the label's size is fixed.
    const std::string& text() const { return iTextField->text(); }
    void setText(const std::string& text);
    bool autoSize() const { return iTextField->fitsText(); }
    void setAutoSize(bool on) { iTextField->setFitsText(on); }
    void setWidth(double width) override;

    uint32_t textColor() const { return *iTextField->defaultFormat().color; }
    void setTextColor(uint32_t color);
    void setTextFilters(const Filters& filters) { iTextField->setFilters(filters); }
    TextField* textField() const { return iTextField.get(); }

    bool enabled() const { return takesPointer(); }
    void setEnabled(bool enabled);

protected:
    void onMade() override;

private:
    void onTap();

    Ref<Clip> iBox;
    Ref<TextField> iTextField;
    bool iChecked = false;
};

}  // namespace coe
