#pragma once
#include "stage/text/TextField.h"
#include "tooltip/TipWindow.h"

namespace tooltip {

// A text in a frame of its size. Presses go through it.
class TooltipWin : public TipWindow {
public:
    void show(const Value& content, Point at, int menu) override;

protected:
    void onMade() override;

private:
    Ref<DisplayObject> background_;
    Ref<TextField> text_;
};

}  // namespace tooltip
