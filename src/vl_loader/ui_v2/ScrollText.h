/*
 * An IntroText whose window is set from a rectangle its owner gives.
 */
#pragma once
#include "vl_loader/IntroText.h"

namespace vl_loader::ui_v2 {

class ScrollText : public IntroText {
public:
    void place(const Rect& place);
};

}  // namespace vl_loader::ui_v2
