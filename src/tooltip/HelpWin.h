#pragma once
#include "coe/Form.h"
#include "tooltip/TipWindow.h"

namespace coe {
class ScrollPane;
}

namespace tooltip {

// A help text under its title; a long one scrolls.
class HelpWin : public TipWindow {
public:
    // A record with `title` and `desc`, which may have markup.
    void show(const Value& help, Point at, int menu) override;

protected:
    void onMade() override;

private:
    Ref<DisplayObject> background_;
    Ref<coe::ScrollPane> pane_;
    Ref<coe::Form> form_;
};

}  // namespace tooltip
