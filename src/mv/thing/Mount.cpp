/*
 * Keeps a mount's link to its rider and passes changes of shape and height on to him. The rider's
 * setMount makes and breaks the link, calling setOwner here.
 */
#include "mv/thing/Mount.h"

#include "game/world/WorldBase.h"
#include "mv/AttrCode.h"
#include "mv/thing/Critter.h"

namespace mv {

void Mount::processFlags() {
    // The rider is linked before the states are applied, so that they reach him too. States are
    // pairs of code and value, and an odd last entry is skipped.
    if (auto* owner = dynamic_cast<Critter*>(world()->findThing(USER, data()->integer("owner")))) owner->setMount(this);
    if (Ref<List> states = data()->list("stm"))
        for (size_t i = 0; i + 1 < states->size(); i += 2)
            setAttrValue(states->get(i).integer(), states->get(i + 1).integer());
}

void Mount::onDispose() {
    if (owner_) owner_->setMount(nullptr);
    leaveWorld();
}

void Mount::setOwner(Critter* owner) {
    owner_ = owner;
    if (owner && owner->own()) data()->set("self", true);
}

void Mount::setAttrValue(int code, int value) {
    if (code == ATTR_AIR) return setAir(value != 0);
    if (code != ATTR_BIAN_SHEN) return;
    data()->set("bs", value);
    if (owner_) owner_->mountBianShen(value == 1);
}

void Mount::setAir(bool air) {
    game::Env *ground = world()->mainEnv(), *sky = world()->skyEnv();
    // Only a mount in the opposite main environment moves, so repeats do nothing.
    if (env() != (air ? ground : sky)) return;
    setEnv(air ? sky : ground);
    if (owner_) owner_->shiftTo(env());
}

}  // namespace mv
