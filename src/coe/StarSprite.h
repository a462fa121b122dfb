#pragma once
#include <algorithm>

#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// The star level of an item.
class StarSprite : public Sprite {
public:
    void setStarCount(int stars) { clip_->gotoAndStop(1 + std::clamp(stars, 0, clip_->frameCount() - 1)); }

protected:
    void onMade() override;

private:
    Ref<Clip> clip_;
};

}  // namespace coe
