/*
 * Ties a pet to its owner, whose name becomes its title, and hands path requests to iPetLogic if
 * there is one.
 */
#include "mv/thing/Pet.h"

#include "core/Defs.h"
#include "core/Texts.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/Label.h"
#include "mv/PetLogic.h"

namespace mv {

void Pet::onCreate() {
    iPetLogic = nullptr;
    owner_ = nullptr;
    Critter::onCreate();
}

void Pet::onDispose() {
    // The owner's setPet calls back setOwner(nullptr), so owner_ is cleared before the base class
    // goes on.
    if (owner_) owner_->setPet(nullptr);
    Critter::onDispose();
}

void Pet::processFlags() {
    if (!data()->flag("name")) data()->set("name", core::Defs::getString("pet", iDefId, "name"));
    Critter::processFlags();
    // The base call may have disposed of the pet, which must then not be linked to an owner.
    if (disposed()) return;
    if (auto* owner = dynamic_cast<Critter*>(world()->findThing(USER, data()->integer("owner")))) owner->setPet(this);
}

void Pet::setOwner(Critter* owner) {
    // The link changes even on a disposed pet; only the label is then left alone.
    owner_ = owner;
    if (disposed()) return;
    if (owner && owner->own()) data()->set("self", true);
    updateNameTag();
}

void Pet::updateDisplayName() {
    label()->setNameAndTitle(data()->str("name"),
                             owner_ ? core::Texts::text("the_pet", owner_->data()->str("name")) : "");
    iBodyHeightChanged = true;
}

void Pet::onSendPathRequest(const std::vector<game::Cell>& cells) {
    if (iPetLogic) iPetLogic->cm_onSendPathRequest(cells);
}

}  // namespace mv
