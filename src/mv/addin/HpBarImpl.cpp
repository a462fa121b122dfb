/*
 * Shows the owner's health as one frame of a clip, picked by the share that is lost.
 */
#include "mv/addin/HpBarImpl.h"

#include <algorithm>

#include "game/world/thing/CritterBase.h"
#include "mv/addin/CommonArt.h"
#include "stage/base/Numbers.h"
#include "stage/display/Clip.h"

namespace mv {

using namespace stage;

HpBarImpl::HpBarImpl() = default;
HpBarImpl::~HpBarImpl() = default;

void HpBarImpl::init() {
    Ref<DisplayObject> bar = commonArt("HP条");
    add(bar);
    clip_ = dynamic_cast<Clip*>(bar.get());
    if (clip_) clip_->gotoAndStop(1);
}

void HpBarImpl::update() {
    constexpr int last = 50;
    const double most = iOwner->data()->num("max_hp"), lost = most - iOwner->data()->num("hp");
    // With 150 of 200 left, 0.25 * 49 gives 12 and so frame 13. A maximum of 0 counts as full, and
    // the clamp keeps odd values within 1 to 50.
    const int frame = most > 0 ? whole(std::clamp(lost / most, 0.0, 1.0) * (last - 1)) + 1 : 1;
    if (clip_) clip_->gotoAndStop(frame);
}

}  // namespace mv
