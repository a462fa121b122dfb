/*
 * Declares a list row that draws its states with one clip and one label. Both are made in
 * create(), so the other methods that use them need that call first.
 */
#pragma once
#include "coe/IListItem.h"
#include "coe/Label.h"
#include "stage/display/Clip.h"

namespace coe {

// The usual row of a list: a caption in the middle.
class ListItem : public IListItem {
public:
    void create(ListView& owner) override;
    void setWidth(double width) override;
    void setText(const std::string& caption) override { iTextField->show(caption); }
    // Unlike setText(), this lets the caption itself take presses.
    void setHtmlText(const std::string& markup) { iTextField->showMarkup(markup); }
    // In every state.
    void setColor(uint32_t color);
    void setSelected(bool selected) override;
    double getHeight() const override { return iBackground->height(); }
    double getWidth() const override { return iBackground->width(); }
    void onRollOver() override;
    void onRollOut() override;

private:
    void show(int frame, uint32_t color);

    Ref<Clip> iBackground;
    Ref<Label> iTextField;
    uint32_t iTextColor = 0, iHoverTextColor = 0, iSelectedTextColor = 0;
    // Remembered for the roll methods, which can't tell from the clip whether they may change it.
    bool iSelected = false;
};

}  // namespace coe
