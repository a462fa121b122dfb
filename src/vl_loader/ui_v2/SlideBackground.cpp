/*
 * Brings each picture to the size of the screen when it is first asked for and keeps the result
 * for later calls.
 */
#include "vl_loader/ui_v2/SlideBackground.h"

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v2 {

Ref<Image> SlideBackground::picture(int number) {
    const LoaderCore& core = LoaderCore::inst();
    // A reference, so the assignments below fill the array itself.
    Ref<Image>& stored = stretched_[number - 1];
    if (stored) return stored;
    Ref<Image> drawn = core.createPicture(number);
    if (drawn->width() == core.screenWidth() && drawn->height() == core.screenHeight()) return stored = drawn;
    stored = make<Image>(core.screenWidth(), core.screenHeight(), 0xFF000000);
    // The two scales are independent, so proportions can change: 1280 x 800 on 800 x 480 gives
    // 0.625 and 0.6.
    const double x = double(core.screenWidth()) / drawn->width(), y = double(core.screenHeight()) / drawn->height();
    stored->draw(*drawn, {.matrix = {.a = x, .d = y}, .smoothing = true});
    stored->setOpaque(true);
    return stored;
}

}  // namespace vl_loader::ui_v2
