/*
 * Leads the player through a chain of scenes to a destination, with a timer that takes a step when
 * he is idle. start() stores the wish, and the first tick that finds the scene ready turns it into
 * a queue of legs with the destination last. From then on takeNext() picks the stop that fits the
 * present scene, and the onReach calls clear what has been reached. A tick that finds nothing left
 * to do cancels the route, which is also how a finished one ends.
 */
#include "mv/AutoRouting.h"

#include <utility>

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "stage/loop/Frames.h"

namespace mv {

using game::ActionType;
using game::Cell;
using game::Timers;

void AutoRouting::start(const std::string& scene, const std::string& thing, const std::optional<Cell>& cell,
                        ActionType action) {
    iDestination = {scene, {}, thing, cell, action};
    iStarted = true;
    iParsed = false;
    iTarget.reset();
    iRoute.clear();
    continues();
}

void AutoRouting::cancel() {
    pause();
    iStarted = false;
    iRoute.clear();
    iTarget.reset();
}

void AutoRouting::pause() { Timers::inst().remove({this, &AutoRouting::tick}); }

void AutoRouting::continues() {
    if (!iStarted) return;
    Timers::inst().add(Frames::rate, 0, {this, &AutoRouting::tick});
    tick();
}

void AutoRouting::onReachPoint(Cell cell) {
    if (iTarget && iTarget->pos == cell) iTarget->pos.reset();
}

void AutoRouting::onReachObject(const game::Thing& thing) {
    if (iTarget && iTarget->rid == thing.name()) iTarget.reset();
}

// The floating scene on which the player stands, else the scene around him.
std::string AutoRouting::here() { return game::Utils::getIdFromRid(Player::inst().user()->env()->name()); }

void AutoRouting::plan() {
    std::string from = here();
    if (iDestination.eid == World::inst().sceneId()) from = iDestination.eid;
    auto scenes = core::Defs::findMapPath(from, iDestination.eid);
    if (!scenes) return cancel();
    iRoute.clear();
    iTarget.reset();
    // A leg pairs a scene with the one to leave it for: from A, a path of B and C gives A to B and
    // B to C, then the destination.
    for (const std::string& scene : *scenes) iRoute.push_back({std::exchange(from, scene), scene});
    iRoute.push_back(iDestination);
    iParsed = true;
    Player::inst().cancelTargets();
}

bool AutoRouting::takeNext() {
    while (!iTarget && !iRoute.empty()) {
        const std::string& scene = iRoute.front().eid;
        // Stops of other scenes are dropped, so legs that the player has already passed are
        // skipped.
        if (scene == World::inst().sceneId() || scene == here()) iTarget = iRoute.front();
        iRoute.pop_front();
    }
    return iTarget.has_value();
}

void AutoRouting::tick() {
    if (!World::inst().sceneReady || !Player::inst().user()) return;
    if (!iParsed) plan();
    // plan() cancels when there is no path, so iStarted has to be tested after it.
    if (!iStarted || !Player::inst().idle()) return;
    if (!takeNext()) return cancel();
    if (!iTarget->exit.empty()) return leaveFor(iTarget->exit);

    Critter& user = *Player::inst().user();
    if (game::Thing* thing = findTarget()) {
        // From now on it is this very one.
        iTarget->pos.reset();
        // Otherwise a later tick could turn to another one of the kind, and onReachObject()
        // compares with this name.
        iTarget->rid = thing->name();
        return user.moveToObject(thing, iTarget->actionType);
    }
    if (!iTarget->pos) return cancel();
    const Cell cell = *iTarget->pos;
    game::Thing* place = World::inst().findOpOn(cell);
    if (!place) return user.moveTo(cell);
    iTarget->pos.reset();
    iTarget->rid = place->name();
    user.moveToObject(place, ActionType::VIEW);
}

void AutoRouting::leaveFor(const std::string& scene) {
    if (scene == World::inst().sceneId()) {
        // The scene has changed, so this leg is done; the next stop is taken at once, without
        // waiting for the timer.
        iTarget.reset();
        return tick();
    }
    game::Thing* exit = World::inst().findExitTo(scene);
    if (!exit) return cancel();
    Critter& user = *Player::inst().user();
    user.moveTo(user.placeOf(*exit));
}

game::Thing* AutoRouting::findTarget() const {
    const std::string& id = iTarget->rid;
    if (id.empty()) return nullptr;
    game::Thing* thing = World::inst().findThing(id);
    // An id with an @ stands for one thing; when that is gone, no other of its kind replaces it.
    if (thing || id.find('@') != std::string::npos) return thing;
    return World::inst().findNearestCritterById(id);
}

}  // namespace mv
