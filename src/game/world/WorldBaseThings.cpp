/*
 * Keeps the registries of what stands in the scene: things_ by name, and thingsByType_ by type and
 * number. addThing() removes a namesake, introduces the new thing to its world and layer, creates
 * it and has place() enter it in both; scene effects are entered by name alone. Removal compares
 * identity before it erases, because a name or number may belong to a successor by then. Walks
 * over the scene use copies, as disposing may change the registries.
 */
#include <algorithm>

#include "game/utils/UtilsStr.h"
#include "game/world/WorldBase.h"
#include "game/world/effect/SceneEffect.h"
#include "game/world/thing/CritterBase.h"

namespace game {

namespace {
constexpr int mostCopies = 100;  // of one scene effect

template <class Map>
std::vector<Ref<Thing>> valuesOf(const Map& map) {
    std::vector<Ref<Thing>> all;
    all.reserve(map.size());
    for (const auto& [key, thing] : map) all.push_back(thing);
    return all;
}

}  // namespace

Thing* WorldBase::findThing(std::string_view name) const {
    auto found = things_.find(name);
    return found == things_.end() ? nullptr : found->second.get();
}

Thing* WorldBase::findThing(int type, int typedIndex) const {
    auto things = thingsByType_.find(type);
    if (things == thingsByType_.end()) return nullptr;
    auto found = things->second.find(typedIndex);
    return found == things->second.end() ? nullptr : found->second.get();
}

Thing* WorldBase::findThingByDefId(std::string_view defId) const {
    // Goes through all things in the order of their names, so the first name wins when several
    // share a definition.
    for (const auto& [name, thing] : things_)
        if (thing->iDefId == defId) return thing.get();
    return nullptr;
}

std::vector<Ref<Thing>> WorldBase::things() const { return valuesOf(things_); }

std::vector<Ref<Thing>> WorldBase::thingsByType(int type) const {
    auto found = thingsByType_.find(type);
    return found == thingsByType_.end() ? std::vector<Ref<Thing>>() : valuesOf(found->second);
}

void WorldBase::disposeNamesake(const std::string& name) {
    if (Thing* old = findThing(name)) removeThing(old);
}

void WorldBase::introduce(Thing& thing, const std::string& name, const std::string& defId, int type, int typedIndex,
                          Env* env) {
    // Comes before create(), so that a thing already knows its world, name and layer there.
    thing.setWorld(this);
    thing.iDefId = defId.empty() ? UtilsStr::getIdFromRid(name) : defId;
    thing.iType = type;
    // The running number is not set back between scenes.
    thing.iTypedIndex = typedIndex < 0 ? nextIndex_++ : typedIndex;
    thing.setName(name);
    thing.setEnv(env ? env : mainEnv_.get());
}

void WorldBase::place(Thing& thing, Cell cell) {
    thing.setPathPosition(cell);
    // The server has given the number to another: nothing that it says reaches the old one any more. Who dies goes by
    // himself, and 0 is no number.
    if (Thing* old = findThing(thing.iType, thing.iTypedIndex); old && old != &thing && old != player_.get() &&
                                                                thing.iTypedIndex > 0 &&
                                                                !(old->critter() && old->critter()->dying()))
        removeThing(old);
    things_[thing.name()] = &thing;
    thingsByType_[thing.iType][thing.iTypedIndex] = &thing;
    // Last, when the thing can be found by name and number.
    thing.processFlags();
}

Thing* WorldBase::addSceneEffect(const Ref<Record>& record, Env* env) {
    Thing* first = internalAddSceneEffect(record, env);
    // A count of 3 for "fire" gives "fire", "fire~2" and "fire~3"; 0 or 1 gives just the first.
    // The first call has put an id into the record if it lacked one, so the copies have something
    // to build on.
    int count = std::min(record->integer("count"), mostCopies);
    for (int i = 2; i <= count; ++i) {
        Ref<Record> another = record->copy();
        another->set("id", record->str("id") + "~" + std::to_string(i));
        internalAddSceneEffect(another, env);
    }
    return first;
}

void WorldBase::addSceneEffectList(const List& records, Env* env) {
    for (const Value& each : records)
        if (Ref<Record> record = each.record()) addSceneEffect(record, env);
}

Thing* WorldBase::internalAddSceneEffect(const Ref<Record>& record, Env* env) {
    if (!record->flag("id")) record->set("id", UtilsStr::generateUID());
    std::string id = record->str("id");
    if (Thing* present = findThing(id)) return present;

    Ref<SceneEffect> effect = Pool::getInstance<SceneEffect>();
    // The 0 keeps introduce() from using up a running number. The -1 after it is entered nowhere,
    // so no search by type finds an effect.
    introduce(*effect, id, id, 0, 0, env);
    effect->iTypedIndex = -1;
    return allOrNothing(*effect, [&] {
        effect->create(record);
        Cell cell{record->integer("pos_x"), record->integer("pos_y")};
        // Without a cell in the record, its pixel position is turned into one.
        if (!record->has("pos_x"))
            cell = effect->env()->pathInfo()->getPathPosition({record->num("x"), record->num("y")});
        effect->setPathPosition(cell);
        things_[id] = effect;
        effect->processFlags();
        return effect.get();
    });
}

// An error in the end of one thing must not keep it, or others, in the scene.
void WorldBase::disposeReporting(Thing& thing, const char* kind) {
    try {
        thing.dispose();
    } catch (const std::exception& error) {
        onError(kind, thing.name() + "|" + error.what());
    }
}

void WorldBase::removeThing(Thing* removed) {
    // Holds the thing to the end of the method, since the registries erased below may have the
    // last references to it.
    Ref<Thing> thing = removed;
    disposeReporting(*thing, "removeThing");
    // Also right for a thing whose creation failed before it was entered, or whose number has
    // passed to another: the entry is not its own and stays.
    if (findThing(thing->iType, thing->iTypedIndex) == thing.get())
        thingsByType_[thing->iType].erase(thing->iTypedIndex);
    if (findThing(thing->name()) == thing.get()) things_.erase(thing->name());
    thing->removeFromParent();
}

void WorldBase::removeThingsOnEnv(const Env* env) {
    for (const Ref<Thing>& thing : things())
        if (thing->env() == env) removeThing(thing.get());
}

void WorldBase::disposeThings() {
    // Leaves the registries as they are; reset() looks there for things still alive and clears
    // them afterwards.
    for (const Ref<Thing>& thing : things()) disposeReporting(*thing, "disposeThings");
}

}  // namespace game
