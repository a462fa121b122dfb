#pragma once
#include "stage/display/Clip.h"

namespace coe {

using namespace stage;

// The star level of an item.
class StarSprite : public Sprite {
public:
    void setStarCount(int stars) { clip_->gotoAndStop(stars + 1); }

protected:
    void onMade() override;

private:
    Ref<Clip> clip_;
};

}  // namespace coe
