/*
 * Puts a MapEffect into the world as a thing of its own. onCreate() reads depth, duration and
 * source from the record and passes the record on; entering and leaving the view starts and stops
 * the playing, and onDispose() ends it all.
 */
#include "game/world/effect/SceneEffect.h"

#include "game/Timers.h"
#include "game/world/Env.h"
#include "game/world/effect/MapEffect.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Frames.h"

namespace game {

SceneEffect::SceneEffect() = default;
SceneEffect::~SceneEffect() = default;

void SceneEffect::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    effect_ = make<MapEffect>();
    add(effect_);
}

void SceneEffect::onCreate() {
    const Record& record = *data();
    setAutoAlpha(false);
    iDepth = record.integer("depth", DEFAULT_DEPTH);
    // The duration is in milliseconds: 1500 become 1.5 times the frame rate in ticks, after which
    // the effect disposes of itself. With 0 it stays until others remove it.
    if (double duration = record.num("duration"); duration != 0)
        Timers::inst().add(whole(duration / 1000 * Frames::rate), 1, {this, &SceneEffect::dispose});
    std::string folder = record.str("src_path");
    effect_->create((folder.empty() ? effectPath : folder) + record.str("src"), record);
}

void SceneEffect::onDispose() {
    leaveWorld();
    effect_->dispose();
    // An effect removed early still has its timer, which would otherwise dispose of it a second
    // time.
    Timers::inst().remove({this, &SceneEffect::dispose});
}

void SceneEffect::onEnterView() { effect_->setPlaying(true); }
void SceneEffect::onLeaveView() { effect_->setPlaying(false); }

void SceneEffect::addToEnv() {
    // Only an effect of default depth goes to the bottom layer; with any other depth it is placed
    // like other things.
    if (iDepth != DEFAULT_DEPTH) return Thing::addToEnv();
    if (!parent()) env()->addToBottomLayer(this, Env::Bottom::BENEATH);
}

}  // namespace game
