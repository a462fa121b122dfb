#pragma once
#include "stage/loop/Clock.h"
#include "vl_loader/SlideBackground.h"

namespace vl_loader::ui_v2 {

// Begins with any picture, and stretches them over the screen.
class SlideBackground : public vl_loader::SlideBackground {
public:
    void init() { show(Chance::between(1, pictures)); }

private:
    Ref<Image> picture(int number) override;

    std::array<Ref<Image>, pictures> stretched_;
};

}  // namespace vl_loader::ui_v2
