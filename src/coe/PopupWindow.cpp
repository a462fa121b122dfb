/*
 * Places a window beside a button or at a point, moving it to the other side where it would leave
 * the stage.
 */
#include "coe/PopupWindow.h"

#include <algorithm>

#include "coe/WindowManager.h"
#include "stage/display/Stage.h"

namespace coe {

PopupWindow::PopupWindow(bool hasFrame) : Window(hasFrame) { iSmartPositioning = false; }

void PopupWindow::showOnButton(DisplayObject* button, int mode) {
    // Has to be asked before show(). The press on the button may just have hidden the window,
    // which counts as open here so that a second tap closes it.
    bool shown = isShowing() || WindowManager::inst().hiddenByPress(this);
    show();
    const Stage& stage = Stage::inst();
    Rect place = button->boundsIn(&stage);
    double width = getContentWidth(), height = getContentHeight();

    // Lines up the right edges instead: on a stage of 1000, a window of 300 at a button from 900
    // to 1000 goes to 700.
    double x = place.x + width > stage.stageWidth() ? place.right() - width : place.x;
    double y = place.bottom();
    if (mode == POPUP_UP || (mode == POPUP_AUTO && y + height > stage.stageHeight())) {
        y = place.y - height - 1;
        if (y < 0) {
            // Beside the button rather than over it.
            y = 0;
            x += place.width / 2;
        }
    }
    if (shown && x == this->x() && y == this->y()) return hide();
    setPosition(x, y);
}

void PopupWindow::showAt(double x, double y) {
    show();
    const Stage& stage = Stage::inst();
    double width = getContentWidth(), height = getContentHeight();
    if (x + width > stage.stageWidth()) x -= width;
    if (y + height > stage.stageHeight()) y = std::max(y - height - 1, 0.0);
    setPosition(x, y);
}

}  // namespace coe
