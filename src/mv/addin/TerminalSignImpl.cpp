/*
 * Redraws the marker of the player's walk when his sex is not the one it was drawn for.
 */
#include "mv/addin/TerminalSignImpl.h"

#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "mv/addin/CommonArt.h"

namespace mv {

void TerminalSignImpl::update() {
    constexpr int male = 1;
    const game::CritterBase* player = world->player();
    // Without a player the sex counts as unchanged, and the marker stays as it is.
    const int sex = player ? player->data()->integer("sex") : iType;
    if (sex == iType) return;
    iType = sex;
    removeAll();
    stage::Ref<stage::DisplayObject> marker = commonArt(sex == male ? "点击地面男" : "点击地面女");
    marker->setPosition(-26, sex == male ? -48 : -58);
    add(marker);
}

}  // namespace mv
