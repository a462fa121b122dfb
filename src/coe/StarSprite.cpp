/*
 * Shows a number of stars as a frame of one clip, whose frame 1 stands for none.
 */
#include "coe/StarSprite.h"

#include "core/SwfLib.h"

namespace coe {

void StarSprite::onMade() {
    clip_ = core::SwfLib::ui_common().createObject<Clip>("装备星级");
    add(clip_);
}

}  // namespace coe
