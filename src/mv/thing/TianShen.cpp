/*
 * Ties a god to its owner: processFlags() looks the owner up among the users and hands itself
 * over, the owner sets the way back, and onDispose() undoes the link so that the owner keeps no
 * pointer to a god that has left.
 */
#include "mv/thing/TianShen.h"

#include "game/world/WorldBase.h"
#include "mv/thing/Critter.h"

namespace mv {

void TianShen::onCreate() {
    owner_ = nullptr;
    iTianShenLogic = nullptr;
}

void TianShen::processFlags() {
    auto* owner = dynamic_cast<Critter*>(world()->findThing(USER, data()->integer("owner")));
    // Without a matching Critter in the world the cast gives null and the god stays unlinked.
    if (owner) owner->setTianShen(this);
}

void TianShen::onDispose() {
    if (owner_) owner_->setTianShen(nullptr);
    leaveWorld();
}

}  // namespace mv
