/*
 * Sets the look of the labels over things by filling in the settings inherited from game::Label.
 */
#include "mv/addin/LabelImpl.h"

#include "game/utils/Constants.h"

namespace mv {

using namespace stage;
using game::Constants;

void LabelImpl::create() { bitmapData()->fill(bitmapData()->rect(), 0); }

void LabelImpl::staticInit() {
    // The filters may be of several kinds; the drop shadows get the new strength and the rest stay
    // as they are.
    for (Filter& filter : cfg_textFilters)
        if (auto* edge = std::get_if<DropShadow>(&filter)) edge->strength = 2;
    cfg_textFormat = {.font = Constants::DEFAULT_FONT,
                      .size = Constants::SMALL_FONT_SIZE,
                      .color = 0x80FF4D,
                      .bold = false,
                      .align = Align::center,
                      .leading = 3};
    cfg_labelHeight = 70;
}

}  // namespace mv
