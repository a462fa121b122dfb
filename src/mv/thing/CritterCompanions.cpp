/*
 * Links a critter with its pet, its TianShen and its mount, and shows the last two as sprites on
 * the critter. Each setter first undoes the old link, then takes the newcomer from its last owner,
 * and only then links it, so both sides agree on who belongs to whom. Riding adds a change between
 * ground and sky, and it is put off while a QingGong leap is under way. For the critter that own()
 * accepts, it also flags the main screen and locks input on temporary mounts.
 */
#include "core/Defs.h"
#include "core/ports/GamePort.h"
#include "game/jta/AniDef.h"
#include "game/world/WorldBase.h"
#include "mv/Player.h"
#include "mv/effect/QingGong.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Mount.h"
#include "mv/thing/MountSprite.h"
#include "mv/thing/Pet.h"
#include "mv/thing/TianShen.h"
#include "mv/thing/TianShenSprite.h"

namespace mv {

using core::Defs;
using core::GamePort;
using game::AniDef;

namespace {

// What stands in the scene for this mount while nobody rides it.
constexpr const char *tetheredMount = "m15", *tethered = "r625";

void showTethered(game::WorldBase& world, bool shown) {
    if (game::Thing* thing = world.findThingByDefId(tethered)) thing->setDisplay(shown);
}

}  // namespace

// Passing null just sends the old pet away. The call-back notice goes out while pet_ still points
// to the old pet, and the call-out notice once the new link is complete. pet_ is cleared before
// the old pet's setOwner runs.
void Critter::setPet(Pet* pet) {
    if (pet == pet_) return;
    if (pet_) {
        if (iPlayerLogic) iPlayerLogic->cm_onPetCallBack();
        std::exchange(pet_, nullptr)->setOwner(nullptr);
    }
    if (!pet) return;
    if (Critter* last = pet->owner()) last->setPet(nullptr);
    pet_ = pet;
    pet_->setOwner(this);
    if (iPlayerLogic) iPlayerLogic->cm_onPetCallOut();
}

void Critter::setTianShen(TianShen* god) {
    if (god == tianShen_) return;
    if (tianShen_) {
        if (iPlayerLogic) iPlayerLogic->cm_onTianShenCallBack();
        if (tianShenSprite_) removeElfSprite(std::exchange(tianShenSprite_, nullptr));
        std::exchange(tianShen_, nullptr)->setOwner(nullptr);
    }
    if (!god) return;
    if (Critter* last = god->owner()) last->setTianShen(nullptr);
    tianShen_ = god;
    tianShen_->setOwner(this);
    tianShenSprite_ = addElfSprite<TianShenSprite>(god->iDefId);
    if (iPlayerLogic) iPlayerLogic->cm_onTianShenCallOut();
}

// Riding.

void Critter::setMount(Mount* mount) {
    if (mount == mount_) return;
    if (mount_) {
        // Getting down reads mount_ through ridden(), so it has to come before the link is cut.
        jumpDownMount();
        std::exchange(mount_, nullptr)->setOwner(nullptr);
    }
    if (!mount) return;
    if (Critter* last = mount->owner()) last->setMount(nullptr);
    mount_ = mount;
    mount_->setOwner(this);
    rideOnMount();
}

QingGong* Critter::leap() const { return dynamic_cast<QingGong*>(fastMoving()); }

// Copies what getting off needs to know, so that it can still be used once mount_ is gone. mount_
// must not be null here.
Critter::Ridden Critter::ridden() const {
    return {mount_->iDefId, mount_->env()->isSky(), mount_->data()->flag("tmp")};
}

void Critter::rideOnMount() {
    if (QingGong* leap = this->leap()) {
        // In mid-leap the new sprite is not put on yet; the leap is told to do the mounting at its
        // end. The pending getting-off is dropped, so a temporary mount waiting there must give
        // back the input lock at this point.
        leap->iRideOnAtEnd = true;
        // The next mount may let the player steer.
        if (getsOffAtLanding_ && getsOffAtLanding_->temporary && own()) GamePort::inst().disableInput(false);
        getsOffAtLanding_.reset();
        return;
    }
    if (!mount_) return;
    mountBianShen(mount_->data()->integer("bs") == 1);
    const Ridden mount = ridden();
    if (mount.inSky) shiftTo(world()->skyEnv());
    if (!own()) return;
    MainUpdates::updateMountFlag |= MainUpdates::UPDATE_STATUS;
    if (mount.id == tetheredMount) showTethered(*world(), false);
    if (mount.temporary) GamePort::inst().disableInput(true);
}

void Critter::jumpDownMount() {
    if (QingGong* leap = this->leap()) leap->iRideOnAtEnd = false;
    if (!mountSprite_ || !mount_) return;
    // The details are kept by value because setMount clears mount_ right after this call, before
    // the leap has landed.
    if (leap())
        getsOffAtLanding_ = ridden();
    else
        getOff(ridden());
}

// While the world is being cleaned up, only the sprite is removed: no shift of environment, no
// flags, no input change.
void Critter::getOff(const Ridden& mount) {
    if (!mountSprite_) return;
    if (!world()->cleaningUp()) {
        if (mount.inSky) shiftTo(world()->mainEnv());
        if (own()) {
            MainUpdates::updateMountFlag |= MainUpdates::UPDATE_STATUS;
            if (mount.id == tetheredMount) showTethered(*world(), true);
            if (mount.temporary) GamePort::inst().disableInput(false);
        }
    }
    removeMountSprite(std::exchange(mountSprite_, nullptr));
}

void Critter::mountBianShen(bool transformed) {
    if (mount_) setMountSprite(mount_->iDefId, transformed);
}

void Critter::setMountSprite(const std::string& id, bool transformed) {
    Ref<Record> mount = Defs::getDef("mount", id);
    // The second call passes false, so the change of shape goes one step and cannot loop, even if
    // the new definition has a bs_id of its own.
    if (transformed && mount->flag("bs_id")) return setMountSprite(mount->str("bs_id"), false);
    // These two fly without wings, on a cloud.
    const bool winged = mount->flag("loc") && id != "m9" && id != "m10";
    // A user sits on a winged mount and other riders stand on it. On any other mount, m9 and m10
    // included, RIDE_STAND is used.
    const int action = !winged ? AniDef::RIDE_STAND : iType == USER ? AniDef::SITTED : AniDef::STAND;
    if (mountSprite_) removeMountSprite(std::exchange(mountSprite_, nullptr));
    mountSprite_ = addMountSprite<MountSprite>(id, action, winged, mount->num("spd", 1), mount);
}

}  // namespace mv
