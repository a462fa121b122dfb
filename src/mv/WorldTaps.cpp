/*
 * Turns taps on the scene into orders for the player and keeps the two switches that hide other
 * players or their names. A tap on a thing first moves the focus or the treasure label, then goes
 * on to Player. A tap on the ground goes to Player too, unless the cursor is placing a treasure,
 * when PlayPort takes or cancels the spot.
 */
#include "game/world/addin/Label.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/ports/NpcPort.h"
#include "mv/ports/PlayPort.h"
#include "mv/thing/Pet.h"
#include "mv/thing/SceneItem.h"

namespace mv {

using game::Thing;

namespace {

bool isRightClick(const PointerEvent* event) { return event && event->type() == PointerEvent::RIGHT_CLICK; }

}  // namespace

// A tap that closes the dialogue must not count for the world as well.
bool World::acceptMouseEvent(const PointerEvent& event) {
    // In the unit of event.time: after a talk tap at 1000, a tap at 1150 is refused and one at
    // 1200 passes.
    constexpr double sameTap = 200;
    return event.time - NpcPort::inst().lastTalkTap() >= sameTap;
}

bool World::canAttack(const game::CritterBase* critter) { return Player::inst().canAttack(critter); }

// The focus on an owner covers the pet as well. With nothing in focus the answer is false, even
// for null.
bool World::inFocus(const Critter* critter) const {
    auto* focused = static_cast<const Critter*>(focusedCritter_.critter());
    return focused && (critter == focused || critter == focused->pet());
}

// Names that are hidden show for whom the player has tapped.
void World::focus(Critter* critter) {
    auto* last = static_cast<Critter*>(focusedCritter_.critter());
    if (critter == last) return;
    focusedCritter_.setCritter(critter);
    // The focus has changed by now, so a name that asks inFocus gets the new answer. Either of the
    // two may be null.
    for (Critter* each : {last, critter}) {
        if (!each) continue;
        each->updateNameShown();
        if (each->pet()) each->pet()->updateNameShown();
    }
}

void World::clickObject(Thing* thing, const PointerEvent* event) {
    auto* pet = dynamic_cast<Pet*>(thing);
    // A tap on a pet puts its owner in focus. A pet without an owner, or a thing that is no
    // creature, leaves the focus where it was.
    if (Critter* critter = pet ? pet->owner() : dynamic_cast<Critter*>(thing)) focus(critter);
    if (auto* item = dynamic_cast<SceneItem*>(thing); item && item->data()->flag("is_tanbao")) {
        auto* last = static_cast<SceneItem*>(focusedMarker_.thing());
        // One marker at a time shows its label, so the last one hides first; a second tap on the
        // same marker keeps it shown.
        if (last && last != item) last->label()->setVisible(false);
        focusedMarker_.setThing(item);
        item->label()->setVisible(true);
    }
    Player::inst().clickObject(thing, isRightClick(event) ? ActionType::VIEW : ActionType::AUTO);
}

void World::clickPoint(game::Cell cell, const PointerEvent* event) {
    constexpr int placingTreasure = 1;
    // Without an event both flags are false, so Player can tell a call from code from a real tap.
    if (cursor() != placingTreasure)
        return Player::inst().clickPoint(cell, event && (isRightClick(event) || event->keys.ctrl), event != nullptr);
    if (isRightClick(event))
        PlayPort::inst().cancelPicking();
    else
        PlayPort::inst().completePicking(cell);
}

void World::setHideOtherPlayers(bool hide) {
    // The wish is stored even before the scene is ready; addUser and addPet read it for those who
    // come later. An unchanged wish costs no pass over the creatures.
    if (hide == std::exchange(hideOtherPlayers_, hide) || !sceneReady) return;
    forEachCritter([&](Critter& critter) {
        const bool others =
            critter.iType == USER ? !critter.isPlayer() : critter.iType == PET && !critter.isPlayerPet();
        if (others) critter.setIconized(hide);
    });
}

void World::setHideOtherPlayersName(bool hide) {
    if (hide == std::exchange(hideOtherPlayersName_, hide) || !sceneReady) return;
    forEachCritter([](Critter& critter) { critter.updateNameShown(); });
}

}  // namespace mv
