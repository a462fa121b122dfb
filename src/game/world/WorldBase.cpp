/*
 * Builds the layers of the scene, starts its ticks and carries the change from one scene to the
 * next. After create(), enterScene() clears the old scene and lets the map load; the map answers
 * with PATH_READY, and onPathReady() fits the sky grid and the view to it and reports completion.
 * Between the two, loadingSceneId_ holds the new id, and as long as it is set, taps, scrolling and
 * shaking rest. Sky mode, the player and the marker of his goal are handled here too, since they
 * tie the ground layer and the sky layer together.
 */
#include "game/world/WorldBase.h"

#include <algorithm>
#include <utility>

#include "game/Timers.h"
#include "game/mappath/SkyTest.h"
#include "game/world/addin/CustomCursor.h"
#include "game/world/addin/TerminalSign.h"
#include "game/world/effect/SkillBase.h"
#include "game/world/map/TileMap.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "stage/display/Stage.h"

namespace game {

namespace {
constexpr double markerAlphaOnAlphaCells = 0.6;
}

WorldBase::WorldBase() = default;

// Gives back the addRef() that setPlayer() and setCamera() take by hand.
WorldBase::~WorldBase() {
    if (player_) player_->releaseRef();
    if (camera_) camera_->releaseRef();
}

void WorldBase::init() {
    // Directions run clockwise from up, which is 1: odd ones are straight, even ones diagonal and
    // made of two keys.
    defineArrowKey(key::up, 0, 1);
    defineArrowKey(key::up, key::right, 2);
    defineArrowKey(key::right, 0, 3);
    defineArrowKey(key::right, key::down, 4);
    defineArrowKey(key::down, 0, 5);
    defineArrowKey(key::down, key::left, 6);
    defineArrowKey(key::left, 0, 7);
    defineArrowKey(key::left, key::up, 8);

    map_ = createMap();
    listenForPointer(*map_);
    map_->listen(MapEvent::PATH_READY, {this, &WorldBase::onPathReady});
    map_->listen(MapEvent::IO_ERROR, {this, &WorldBase::onMapError});
    add(map_);

    // Two containers, one in the other: the outer takes the display offset of the map, the inner
    // the view position. So placeLayers() and moveLayers() do not overwrite each other.
    envHolder_ = make<Container>();
    envHolder_->setTakesPointer(false);
    add(envHolder_);
    envContainer_ = make<Container>();
    envContainer_->setTakesPointer(false);
    listenForPointer(*envContainer_);
    envHolder_->add(envContainer_);

    mainEnv_ = make<Env>(Env::MAIN);
    skyEnv_ = make<Env>(Env::SKY);
    for (const Ref<Env>& env : {mainEnv_, skyEnv_}) {
        env->setWorld(this);
        envContainer_->add(env);
    }
    skyEnv_->pathInfo()->setTestProvider(SkyTest::inst());
    // The sky hangs above the ground: with a height of 150, a thing at y 400 in the sky layer
    // shows where y 250 of the unscaled ground is.
    skyEnv_->setY(-cfg_skyHeight);
    map_->setPathInfo(mainEnv_->pathInfo());

    setTerminalSign(make<TerminalSign>());
    cursor_ = make<CustomCursor>(this);
}

Ref<IMap> WorldBase::createMap() { return make<TileMap>(); }

void WorldBase::listenForPointer(Container& target) {
    target.listen(PointerEvent::PRESS, {this, &WorldBase::onPress});
    target.listen(PointerEvent::CLICK, {this, &WorldBase::onClick});
    target.listen(PointerEvent::RIGHT_CLICK, {this, &WorldBase::onRightClick});
}

void WorldBase::create() {
    created_ = true;
    listen(Event::ADDED_TO_STAGE, {this, &WorldBase::onAddedToStage});
    // Already on the stage, the world would wait in vain for the event, so the handler is called
    // by hand.
    if (stage()) onAddedToStage();
    map_->create(false);
    steeringDelay_ = 0;
    steering_ = ignoreClick_ = false;
    keyboardMoveRequest_ = 0;
    Timers::inst().add(1, 0, {this, &WorldBase::frameScript});
    Timers::walkSupport().add(1, 0, {this, &WorldBase::walkScript});
}

void WorldBase::onAddedToStage() {
    Stage& all = *stage();
    all.listen(KeyEvent::DOWN, {this, &WorldBase::onKeyDown});
    all.listen(KeyEvent::UP, {this, &WorldBase::onKeyUp});
    // Before anyone else hears of it. A release over nothing is told to the stage itself, without a way down.
    all.listen(PointerEvent::RELEASE, {this, &WorldBase::onReleaseAnywhere}, true);
    all.listen(PointerEvent::RELEASE, {this, &WorldBase::onReleaseAnywhere});
}

void WorldBase::reset() {
    SkillBase::leaveScene();
    // While this is set, setSkyMode() does nothing, so a thing that goes cannot rescale a scene
    // that is half cleared.
    cleaningUp_ = true;
    // Things may leave others behind, which go as well; but not for ever.
    constexpr int rounds = 10;
    auto alive = [](const auto& entry) { return !entry.second->disposed(); };
    // Each round disposes a copy of the registry. A thing that is added during one round is found
    // alive by the check and goes in the next; the registries are emptied only after the last
    // round.
    for (int i = 0; i < rounds && std::any_of(things_.begin(), things_.end(), alive); ++i) disposeThings();
    things_.clear();
    for (auto& [type, things] : thingsByType_) things.clear();
    mainEnv_->clearThings();
    skyEnv_->clearThings();
    hideTerminalSign();
    cleaningUp_ = false;
    mainEnv_->pathInfo()->recoverAll();
}

void WorldBase::enterScene(const std::string& id, const std::string& datPath, const std::string& imagePath,
                           int mapFlags) {
    if (!created_) throw Error("create first");
    reset();
    // Set before the load begins, because onPathReady() ignores a map that is ready while no id is
    // waiting.
    loadingSceneId_ = id;
    keysDown_ = keyboardMoveRequest_ = 0;
    map_->load(datPath, imagePath.empty() ? datPath : imagePath, mapFlags);
}

void WorldBase::onPathReady() {
    if (!loadingScene()) return;
    // Scroll, follow request and shake belong to the scene before and would otherwise move the new
    // one.
    scrollTarget_.reset();
    followAsked_ = false;
    followAnimated_ = true;
    shakeStep_ = 0;
    // Loading halts a shake in the middle, with the map still off its place; as the step is now 0,
    // nothing else would bring it back.
    map_->setPosition(0, 0);
    placeLayers();
    skyEnv_->pathInfo()->createByRef(*mainEnv_->pathInfo());
    // Also clamps the view to the size of the new map. It comes before the ids change, so that
    // onMapMoved() is not yet called.
    setViewPos(viewPos().x, viewPos().y + cfg_skyHeight);

    // Moves the id over and empties the waiting one at once: from here loadingScene() is false,
    // and listeners to the completion find a scene that takes input.
    sceneId_ = std::exchange(loadingSceneId_, {});
    mainEnv_->setName(sceneId_);
    skyEnv_->setName(sceneId_);
    onLoadSceneComplete();
}

void WorldBase::onLoadSceneComplete() { dispatch(make<WorldEvent>(WorldEvent::LOAD_SCENE_COMPLETE)); }

// The waiting id stays set, so loadingScene() remains true and taps are ignored until a later
// scene has loaded.
void WorldBase::onMapError(MapEvent& event) { dispatch(make<WorldEvent>(WorldEvent::LOAD_SCENE_ERROR, event.text)); }

void WorldBase::placeLayers() {
    Point offset = map_->displayOffset();
    envHolder_->setPosition(offset.x, offset.y);
}

void WorldBase::setSkyMode(bool on) {
    if (on == skyMode_ || cleaningUp_) return;
    skyMode_ = on;
    // Everything below reads the new scale, onResize() included. Only the grid of the sky is
    // scaled, not its layer: at 0.5, ground pixel 1000 is drawn at 500 and the sky cells move
    // along, while things in the sky keep their size.
    groundScale_ = on ? cfg_skyModeGroundScale : 1;
    mainEnv_->setScaleX(groundScale_);
    mainEnv_->setScaleY(groundScale_);
    map_->setScale(groundScale_);
    placeLayers();
    skyEnv_->pathInfo()->setScale(groundScale_);
    onResize();

    CritterBase* player = player_ && !player_->disposed() ? player_.get() : nullptr;
    Thing* carrier = player ? player->env()->floatingScene() : nullptr;
    // The carrier goes first, as the player stands on it; the loop then leaves both out.
    if (carrier) carrier->refreshPosition();
    if (player) player->refreshPosition();
    for (const Ref<Thing>& thing : things())
        if (thing != player && thing != carrier && !thing->disposed() && thing->env()->inSky())
            thing->refreshPosition();

    adjustViewPos(false);
    dispatch(make<WorldEvent>(on ? WorldEvent::SKY_MODE_ON : WorldEvent::SKY_MODE_OFF));
}

void WorldBase::setPlayer(CritterBase* player) {
    // A camera on the old player is let go before he is, which leaves the view where it was.
    if (player_ && camera_ == player_) setCamera(nullptr);
    // Taken before the old one is released, so that setting the same player again does not let go
    // of him in between.
    if (player) player->addRef();
    if (player_) player_->releaseRef();
    player_ = player;
    if (!player_) return;
    player->decodeFirst();
    terminalSign_->update();
    setCamera(player);
    onPlayerPositionChanged();
}

void WorldBase::setTerminalSign(const Ref<TerminalSign>& sign) {
    if (terminalSign_) hideTerminalSign();
    terminalSign_ = sign;
    terminalSign_->world = this;
}

// Needs a player. The sky layer sits cfg_skyHeight higher than the ground, so that much is added
// again: y 400 becomes 550 in a layer shifted by -150 and shows at 400.
void WorldBase::showTerminalSign(Cell cell) {
    Env& env = *player_->env();
    Point at = env.pathInfo()->getRealPosition(cell);
    // Under a flying player it lies on the ground.
    terminalSign_->setPosition(at.x, at.y + (env.isSky() ? cfg_skyHeight : 0));
    terminalSign_->setAlpha(env.pathInfo()->isAlpha(cell) ? markerAlphaOnAlphaCells : 1);
    env.add(terminalSign_);
    env.iDepthChanged = true;
}

void WorldBase::hideTerminalSign() { terminalSign_->removeFromParent(); }

void WorldBase::addCustomCursor(int type, const Ref<DisplayObject>& picture) { cursor_->add(type, picture); }
int WorldBase::cursor() const { return cursor_->type(); }
void WorldBase::setCursor(int type) { cursor_->setType(type); }

bool WorldBase::canAttack(const CritterBase* critter) { return critter->warrior(); }

}  // namespace game
