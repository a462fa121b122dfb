/*
 * Lays out a three-line text window directly below the loading panel, using the place of the
 * panel's bar and sizes chosen by screen type.
 */
#include "vl_loader/ui_v1/PopTexts.h"

#include <cmath>

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v1 {

bool PopTexts::init(Container& loadingPanel) {
    constexpr int lines = 3;
    LoaderCore& core = LoaderCore::inst();
    // Refused before anything is set, so the caller must not start the texts then.
    if (core.resType() == LoaderCore::RS_480) return false;
    const bool small = core.resType() == LoaderCore::RS_800;
    const int lineHeight = small ? 30 : 32;
    setFont(small ? 24 : 26, lineHeight);
    setY(std::trunc(loadingPanel.y() + loadingPanel.height()));
    const Rect bar = loadingPanel.need<DisplayObject>("pb")->boundsIn(&core);
    // Three lines of 32 make a height of 96, and of 30 on RS_800 a height of 90.
    setWindow(core.screenWidth(), lines * lineHeight, bar.x, bar.width);
    return true;
}

}  // namespace vl_loader::ui_v1
