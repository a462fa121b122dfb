#include "coe/StarSprite.h"

#include "core/SwfLib.h"

namespace coe {

void StarSprite::onMade() {
    clip_ = dynamic_cast<Clip*>(core::SwfLib::createObject("装备星级", "ui_common").get());
    add(clip_);
}

}  // namespace coe
