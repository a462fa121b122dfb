#pragma once
#include "vl_loader/IntroText.h"

namespace vl_loader::ui_v1 {

// The stories, a few lines of them under the loading panel.
class PopTexts : public IntroText {
public:
    // False on screens that are too small for them.
    bool init(Container& loadingPanel);
};

}  // namespace vl_loader::ui_v1
