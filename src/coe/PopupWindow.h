#pragma once
#include "coe/Window.h"
#include "stage/base/Value.h"

namespace coe {

// A window at a button or a point. A press outside of it hides it.
class PopupWindow : public Window {
public:
    // Which side of the button it opens on; POPUP_AUTO is below it, where there is room.
    static constexpr int POPUP_AUTO = 0, POPUP_UP = 1, POPUP_DOWN = 2;

    explicit PopupWindow(bool hasFrame = false);

    // Again at the same button hides it.
    void showOnButton(DisplayObject* button, int mode = POPUP_AUTO);
    void showAt(double x, double y);

    // The owner's.
    Value data;

protected:
    // The size that has to fit on the screen.
    virtual double getContentWidth() const { return width(); }
    virtual double getContentHeight() const { return height(); }
};

}  // namespace coe
