/*
 * Adds the effects that form a bridge, all at once or one by one from left to right. findFish()
 * prepares the list at first use and keeps it, and added_ counts how many of it the animated show
 * has placed. addNext() sets a single timer for its next call, or, once the list is used up, one
 * that ends the scene.
 */
#include "mv/effect/hd/FishBridge.h"

#include <algorithm>

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/world/Env.h"
#include "mv/World.h"

namespace mv {

using game::Timers;

namespace {
// Five fish come at ticks 0, 3, 6, 9 and 12 after loading, and the scene ends at 36.
constexpr int pace = 3, pause = 24;  // in ticks
constexpr game::Cell middle{348, 309};
}  // namespace

void FishBridge::show(bool animated) {
    World& world = World::inst();
    inst().findFish();
    if (!animated) return world.addSceneEffectList(*inst().fish_);
    inst().begin({.wideScreen = true, .view = true});
    inst().added_ = 0;
    const Point place = world.mainEnv()->pathInfo()->getRealPosition(middle);
    world.setViewPos(place.x, place.y, false, true);
    inst().prepare({"effect/show/ye_guang_yu1.jta", "effect/show/ye_guang_yu2.jta"}, {&inst(), &FishBridge::addNext});
}

void FishBridge::findFish() {
    if (fish_) return;
    fish_ = core::Defs::all->get("scene_effect")[World::inst().sceneId() + "a"].list();
    if (!fish_) fish_ = make<List>();
    // Being stable, the sort leaves fish with the same x in the order of their definitions.
    std::stable_sort(fish_->items.begin(), fish_->items.end(),
                     [](const Value& a, const Value& b) { return a["x"].num() < b["x"].num(); });
    for (const Value& one : *fish_)
        if (Record* record = one.record()) record->set("src_path", "effect/show/");
}

void FishBridge::addNext() {
    // An empty list adds nothing and goes straight to the closing pause.
    if (added_ < fish_->size()) World::inst().addSceneEffect(fish_->get(added_++).record());
    if (added_ < fish_->size())
        Timers::inst().add(pace, 1, {this, &FishBridge::addNext});
    else
        Timers::inst().add(pause, 1, {this, &ScriptedScene::end});
}

// The bridge carries already, so all of it must be seen however the scene ends.
void FishBridge::onEnd() {
    Timers::inst().remove({this, &FishBridge::addNext});
    Timers::inst().remove({this, &ScriptedScene::end});
    // After a full run added_ equals the size, so the list isn't handed over again.
    if (added_ < fish_->size() && World::inst().sceneReady) World::inst().addSceneEffectList(*fish_);
    added_ = fish_->size();
}

}  // namespace mv
