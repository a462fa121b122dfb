/*
 * Turns queued updates into calls on the world, the player and the map screen. MainHandler::apply
 * picks a helper by the kind of update and passes it the untyped argument list, whose layout
 * depends on that kind. Most helpers first look a thing up, by type and index or by name, and do
 * nothing when the lookup fails, since a thing may be gone by the time its message is applied. The
 * world's own state is reached through World::inst(), so the helpers keep nothing between calls.
 */
#include <map>

#include "app/MainHandler.h"
#include "game/world/thing/CritterBase.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/QingGong.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "ui/main/MapUI.h"

// What the queued messages do with the world. Things that are not in the scene are passed over.
namespace app {

using game::Cell;
using game::CritterBase;
using game::Thing;
using mv::MainUpdates;
using mv::World;

namespace {

using Arguments = MainHandler::Arguments;
World& world() { return World::inst(); }

// The member pointer lets one check serve every kind of thing whose World method has this
// signature. The record names its scene in "eid"; when that differs from the current scene, or the
// argument holds no record, nothing is created.
void add(const Arguments& arguments, game::Thing* (World::*create)(const Ref<Record>&)) {
    Ref<Record> thing = arguments[0].record();
    if (thing && thing->str("eid") == world().sceneId()) (world().*create)(thing);
}

// Keeps the same rule as add(), but calls its World method directly.
void addTanBao(const Arguments& arguments) {
    Ref<Record> marker = arguments[0].record();
    if (marker && marker->str("eid") == world().sceneId()) world().addTanBao(marker);
}

// Corpses and loose items arrive in the same message. A truthy "corpse_type" in the record is what
// makes it a corpse; the scene check is still left to add().
void addItem(const Arguments& arguments) {
    add(arguments, arguments[0]["corpse_type"].truthy() ? &World::addCorpse : &World::addSceneItem);
}

// Accepts null, so the overloads below can hand over the result of a lookup unchecked.
void remove(Thing* thing) {
    if (thing) world().removeThing(thing);
}
// Removals carry the index in argument 0, whereas moves and shifts carry it in argument 1.
void remove(const Arguments& arguments, int type) { remove(world().findThing(type, arguments[0].integer())); }
void removeNamed(const Arguments& arguments) { remove(world().findThing(arguments[0].view())); }

// A corpse can lie under the creature that it was.
void removeItem(const Arguments& arguments) {
    // A thing of type ITEM with this index wins. Only if there is none are all things searched for
    // one whose data holds a "corpse" record with the same index.
    const int index = arguments[0].integer();
    if (Thing* item = world().findThing(mv::ITEM, index)) return remove(item);
    for (const Ref<Thing>& thing : world().things()) {
        const Record* corpse = thing->data() ? thing->data()->record("corpse") : nullptr;
        // The default of -1 keeps a corpse record without "ind" from matching any index of 0 or
        // more.
        if (!corpse || corpse->integer("ind", -1) != index) continue;
        // The local corpse pointer was borrowed from this field, so it must not be read from here
        // on. The return that follows also ends the walk over the list before the removal can
        // disturb it.
        thing->data()->remove("corpse");
        return remove(thing.get());
    }
}

// Gives the cells of argument 2, or an empty path when it holds something else. The empty vector
// is static because a reference is returned; the other result points into the arguments and lives
// no longer than they do.
const std::vector<Cell>& pathOf(const Arguments& arguments) {
    static const std::vector<Cell> none;
    const auto* path = arguments[2].as<game::CellPath>();
    return path ? path->cells : none;
}

// Argument 0 is passed on as a number and argument 2 as the path. Both a null thing and a thing
// that is no critter are ignored, so callers need not check.
void moveCritter(const Arguments& arguments, Thing* thing) {
    if (CritterBase* critter = thing ? thing->critter() : nullptr)
        world().moveCritter(critter, arguments[0].integer(), pathOf(arguments));
}
void move(const Arguments& arguments, int type) {
    moveCritter(arguments, world().findThing(type, arguments[1].integer()));
}

// A ridden mount goes where its rider goes.
void moveMount(const Arguments& arguments) {
    // The index is the mount's, yet it is the owner that gets moved. A mount without an owner is
    // dropped by the null check in moveCritter().
    const auto* mount = dynamic_cast<mv::Mount*>(world().findThing(mv::MOUNT, arguments[1].integer()));
    if (mount) moveCritter(arguments, mount->owner());
}

// Scene things are moved by a World method of their own, without the critter conversion, but with
// the same argument layout as the other moves.
void moveScene(const Arguments& arguments) {
    if (Thing* scene = world().findThing(mv::SCENE, arguments[1].integer()))
        world().moveScene(scene, arguments[0].integer(), pathOf(arguments));
}

// Argument 1 is the index, 2 the number of the environment and 3 the target cell.
void shift(const Arguments& arguments, int type) {
    Thing* thing = world().findThing(type, arguments[1].integer());
    CritterBase* critter = thing ? thing->critter() : nullptr;
    if (!critter) return;
    critter->cancelWalking();  // the rest of its way would lead it back
    critter->shiftTo(world().getEnv(arguments[2].integer()), game::cellOf(arguments[3]));
}

// Others see a player leap.
void shiftUser(const Arguments& arguments) {
    // Same layout as shift(), but the leap is played by QingGong instead of the critter being put
    // in place by shiftTo(). The old walk is cancelled first here too.
    auto* user = dynamic_cast<mv::Critter*>(world().findThing(mv::USER, arguments[1].integer()));
    if (!user) return;
    user->cancelWalking();
    mv::QingGong::play(*user, game::cellOf(arguments[3]), world().getEnv(arguments[2].integer()));
}

void attack(const Arguments& arguments) {
    if (Ref<Record> attack = arguments[0].record()) world().playAttack(attack);
}

// The attributes come as one flat list of codes and values in turn: [3, 50, 7, 20] sets attribute
// 3 to 50, then 7 to 20. The flag texts decides whether values are passed on as strings or as
// integers.
void changeAttributes(const Arguments& arguments, bool texts) {
    const Value& change = arguments[0];
    // Held by a Ref, so that the thing stays valid through the loop even if setting an attribute
    // gets it removed from the world.
    Ref<Thing> thing = world().findThing(change["type"].integer(), change["trg"].integer());
    const List* attributes = change["attrs"].list();
    if (!thing || !attributes) return;
    // A last code without a value is skipped: with five entries, i = 4 fails 5 < 5. The loop also
    // ends as soon as one change has disposed of the thing.
    for (size_t i = 0; i + 1 < attributes->size() && !thing->disposed(); i += 2) {
        const int code = attributes->get(i).integer();
        const Value& value = attributes->get(i + 1);
        texts ? thing->setStringAttrValue(code, value.str()) : thing->setAttrValue(code, value.integer());
    }
}

// Copies into the thing's data only those fields that the message tells, so the others keep their
// values. The bar is refreshed after the copying because it has to show the new numbers. The
// raised flags then ask for a redraw of either the pet or the critter display, never both.
void updateCritterInfo(const Arguments& arguments) {
    const Value& info = arguments[0];
    Thing* thing = world().findThing(info["rid"].view());
    if (!thing || !thing->data()) return;
    for (const char* field : {"lvl", "max_hp", "eff_hp", "hp", "max_mp", "mp"})
        if (MainHandler::told(info[field])) thing->data()->set(field, info[field]);
    if (CritterBase* critter = thing->critter()) critter->updateHpBar();
    if (thing == mv::Player::inst().pet())
        MainUpdates::updatePetFlag = MainUpdates::UPDATE_ALL;
    else if (thing->data()->flag("showing_on_main"))
        MainUpdates::updateCritterFlag = MainUpdates::UPDATE_ALL;
}

// Argument 2 chooses which of the two lists is changed. The map is told after the change, so that
// it reads the new list.
void addRobotType(const Arguments& arguments) {
    world().getNPCList(arguments[2].truthy())->set(arguments[0].view(), arguments[1]);
    ui::MapUI::inst().notifyNPCListUpdated();
}

// The choice of list is in argument 1 here, because a removal carries no value.
void removeRobotType(const Arguments& arguments) {
    world().getNPCList(arguments[1].truthy())->remove(arguments[0].view());
    ui::MapUI::inst().notifyNPCListUpdated();
}

void taskMove(const Arguments& arguments) {
    mv::Player& player = mv::Player::inst();
    const std::string target = arguments[1].str();
    const Cell cell = game::cellOf(arguments[2]);
    player.iCurrentTaskMoveTarget = target;
    // An x of 0 means that no cell was given: (0, 12) starts routing with the target alone, while
    // (5, 0) is passed on as a cell.
    player.startAutoRouting(arguments[0].str(), target, cell.x ? std::optional(cell) : std::nullopt);
}

}  // namespace

// There is no default case, so a value without a case does nothing, and compilers can warn when a
// new Update is left out.
void MainHandler::apply(Update update, const Arguments& arguments) {
    switch (update) {
        case Update::AddThings:
            // The record goes to the world whole; the scene check of add() is not made here.
            return world().addThings(arguments[0].record());
        case Update::AddUser:
            return add(arguments, &World::addUser);
        case Update::AddPet:
            return add(arguments, &World::addPet);
        case Update::AddMount:
            return add(arguments, &World::addMount);
        case Update::AddNPC:
            return add(arguments, &World::addNPC);
        case Update::AddItem:
            return addItem(arguments);
        case Update::AddScene:
            return add(arguments, &World::addFloatScene);
        case Update::AddGod:
            return add(arguments, &World::addGod);
        case Update::AddTanBao:
            return addTanBao(arguments);
        case Update::AddExit:
            return add(arguments, &World::addExit);
        case Update::AddOp:
            return add(arguments, &World::addOp);

        case Update::RemoveUser:
            return remove(arguments, mv::USER);
        case Update::RemovePet:
            return remove(arguments, mv::PET);
        case Update::RemoveMount:
            return remove(arguments, mv::MOUNT);
        case Update::RemoveNPC:
            return remove(arguments, mv::NPC);
        case Update::RemoveItem:
            return removeItem(arguments);
        case Update::RemoveScene:
            return remove(arguments, mv::SCENE);
        case Update::RemoveGod:
            return remove(arguments, mv::GOD);
        // These three are found by name alone, so their argument 0 is text and not an index.
        case Update::RemoveExit:
        case Update::RemoveOp:
        case Update::RemoveTanBao:
            return removeNamed(arguments);

        case Update::MoveUser:
            return move(arguments, mv::USER);
        case Update::MovePet:
            return move(arguments, mv::PET);
        case Update::MoveMount:
            return moveMount(arguments);
        case Update::MoveNPC:
            return move(arguments, mv::NPC);
        case Update::MoveScene:
            return moveScene(arguments);
        case Update::ShiftUser:
            return shiftUser(arguments);
        case Update::ShiftPet:
            return shift(arguments, mv::PET);
        case Update::ShiftNPC:
            return shift(arguments, mv::NPC);
        case Update::ShiftMount:  // its rider is shifted
            return;

        case Update::Attack:
            return attack(arguments);
        case Update::ChangeAttrs:
            return changeAttributes(arguments, false);
        case Update::ChangeAttrs2:
            return changeAttributes(arguments, true);
        case Update::UpdateCritterInfo:
            return updateCritterInfo(arguments);
        case Update::AddRobotType:
            return addRobotType(arguments);
        case Update::RemoveRobotType:
            return removeRobotType(arguments);
        case Update::AddLingQi:  // nothing shows it
            return;
        case Update::TaskMove:
            return taskMove(arguments);
        case Update::FinishTask:
            return showFinishedTask(arguments[0]);
    }
}

}  // namespace app
