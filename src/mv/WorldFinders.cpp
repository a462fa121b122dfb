/*
 * Looks for things in the current scene and picks up items. Exits and places are searched by type,
 * critters through forEachCritter(), and items on the player's layer. The finders return plain
 * pointers, which do not keep a thing alive, while the items are held by reference until the
 * picking is over.
 */
#include <algorithm>
#include <cmath>

#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "mv/thing/SceneItem.h"

namespace mv {

using game::Cell;
using game::Thing;

namespace {

template <class Test>
Thing* findFirst(const std::vector<Ref<Thing>>& things, Test&& fits) {
    auto found = std::find_if(things.begin(), things.end(), [&](const Ref<Thing>& thing) { return fits(*thing); });
    return found == things.end() ? nullptr : found->get();
}

// Those that lie within the player's reach. Picking one may take it away at once.
std::vector<Ref<SceneItem>> itemsAround(World& world) {
    std::vector<Ref<SceneItem>> items;
    if (!world.player()) return items;
    const game::Env* env = world.player()->env();
    // A player in the sky gets the items of the main layer.
    if (env->isSky()) env = world.mainEnv();
    for (int i = 0; i < env->count(); ++i)
        if (auto* item = dynamic_cast<SceneItem*>(env->at(i)); item && !item->data()->flag("is_tanbao"))
            items.push_back(item);
    return items;
}

}  // namespace

void World::forEachCritter(const std::function<void(Critter&)>& call) const {
    for (const Ref<Thing>& thing : things())
        if (auto* critter = dynamic_cast<Critter*>(thing.get()); critter && !critter->disposed()) call(*critter);
}

// Rather one who talks than one who fights.
game::CritterBase* World::findNearestCritterById(const std::string& definition) {
    // One pass keeps two bests: the nearest of all that match, and the nearest without the kill
    // flag. The second wins however far it is: with a fighter at 3 and a talker at 9, the talker
    // is returned. The definition "*" matches any NPC.
    Critter *nearest = nullptr, *friendly = nullptr;
    forEachCritter([&](Critter& critter) {
        if (critter.iType != NPC || critter.dying() || (definition != "*" && critter.iDefId != definition)) return;
        auto keep = [&](Critter*& best) {
            if (!best || critter.iDistToPlayer < best->iDistToPlayer) best = &critter;
        };
        keep(nearest);
        if (!critter.data()->flag("kill")) keep(friendly);
    });
    return friendly ? friendly : nearest;
}

Thing* World::findExitTo(const std::string& sceneId) {
    return findFirst(thingsByType(EXIT), [&](const Thing& exit) { return exit.data()->str("to_eid") == sceneId; });
}

Thing* World::findExitOn(double x, double y) {
    return findFirst(thingsByType(EXIT), [&](const Thing& exit) {
        // The outline is relative to the exit: for an exit at 100,50 the point 110,55 is tested as
        // 10,5.
        return exit.outline().contains({x - exit.x(), y - exit.y()});
    });
}

Thing* World::findOpOn(Cell cell) {
    return findFirst(thingsByType(OP), [&](const Thing& place) { return place.pathPosition() == cell; });
}

Thing* World::findNearsetDiaoYuChang(const Thing& from) {
    Thing* nearest = nullptr;
    double shortest = 0;
    for (const Ref<Thing>& place : thingsByType(OP)) {
        if (!std::string_view(place->name()).starts_with("diaoyu")) continue;
        const double distance = std::hypot(place->globalX() - from.globalX(), place->globalY() - from.globalY());
        // The first place is taken whatever its distance, so the starting 0 of shortest is never
        // compared. Of two equally near, the earlier stays.
        if (nearest && distance >= shortest) continue;
        shortest = distance;
        nearest = place.get();
    }
    return nearest;
}

void World::pickAllItem() {
    for (const Ref<SceneItem>& item : itemsAround(*this)) item->pick();
}

void World::pickNearestItem() {
    Ref<SceneItem> nearest;
    for (const Ref<SceneItem>& item : itemsAround(*this))
        if (!nearest || item->iDistToPlayer < nearest->iDistToPlayer) nearest = item;
    // Handled like a tap on the item, where pickAllItem() calls pick() directly.
    if (nearest) Player::inst().clickObject(nearest.get());
}

}  // namespace mv
