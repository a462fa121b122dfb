#pragma once
#include "vl_loader/SlideBackground.h"

namespace vl_loader::ui_v1 {

// The pictures as they are, in the middle of the screen.
class SlideBackground : public vl_loader::SlideBackground {
public:
    void init();

private:
    Ref<Image> picture(int number) override { return pictures_[number - 1]; }

    std::array<Ref<Image>, pictures> pictures_;
};

}  // namespace vl_loader::ui_v1
