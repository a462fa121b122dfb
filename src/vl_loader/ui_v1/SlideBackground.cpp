/*
 * Creates all the pictures at the start, shows the first and centres it at its own size.
 */
#include "vl_loader/ui_v1/SlideBackground.h"

#include <cmath>

#include "vl_loader/LoaderCore.h"

namespace vl_loader::ui_v1 {

void SlideBackground::init() {
    const LoaderCore& core = LoaderCore::inst();
    // picture() only hands out what this loop stored, so the loop must come before show().
    for (int number = 1; number <= pictures; ++number) pictures_[number - 1] = core.createPicture(number);
    show(1);
    setPosition(std::trunc((core.screenWidth() - width()) / 2), std::trunc((core.screenHeight() - height()) / 2));
}

}  // namespace vl_loader::ui_v1
