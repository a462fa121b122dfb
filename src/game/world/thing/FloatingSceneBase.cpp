/*
 * Runs a scene that floats over the ground and carries things in an env of its own. Once the path
 * data of its map is ready, the base point of its grid is laid on the scene's position, the grid
 * is merged into that of the main env under iTypedIndex, and the frame script starts. From then on
 * a change of cell takes the grid out, moves the scene and merges it again. The map picture is not
 * a child of the scene, so it is placed, moved and removed separately.
 */
#include "game/world/thing/FloatingSceneBase.h"

#include "game/Timers.h"
#include "game/world/WorldBase.h"
#include "game/world/map/AniMap.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/WalkSupport.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {
constexpr double walkSpeedRatio = 0.3;
}

FloatingSceneBase::FloatingSceneBase() = default;
FloatingSceneBase::~FloatingSceneBase() = default;

void FloatingSceneBase::onMade() {
    setTakesPointer(false);
    childEnv_ = make<Env>(Env::FLOATING, this);
    add(childEnv_);
    map_ = createMap();
    // Map and child env work on one PathInfo, so what the map loads is the grid that the things
    // aboard stand on.
    map_->setPathInfo(childEnv_->pathInfo());
    map_->setTakesPointer(false);
    map_->listen(MapEvent::PATH_READY, {this, &FloatingSceneBase::onMapPathReady});
    walkSupport_ = make<WalkSupport>(this);
}

Ref<IMap> FloatingSceneBase::createMap() { return make<AniMap>(); }

void FloatingSceneBase::onCreate() {
    baseRealOffset_ = {};
    setOutline({});
    walkSupport_->create();
    walkSupport_->setWalkSpeedRatio(walkSpeedRatio);
    childEnv_->setWorld(world());
    childEnv_->setName(name());
    childEnv_->setPosition(0, 0);
    // An empty grid makes merging and recovering harmless until the new paths arrive.
    childEnv_->pathInfo()->clear();
    map_->create(true);
    setMapSource();
}

void FloatingSceneBase::setMapSource() { map_->load(iDefId, iDefId); }

void FloatingSceneBase::onDispose() {
    walkSupport_->dispose();
    map_->removeFromParent();
    map_->dispose();
    if (!world()->cleaningUp()) {
        // Has to come before leaveWorld(), since it reaches the main env through world(). When the
        // whole world is being cleaned up, this work is skipped.
        recoverGrid();
        world()->removeThingsOnEnv(childEnv_.get());
    }
    leaveWorld();
    childEnv_->clearThings();
    Timers::inst().remove({this, &FloatingSceneBase::frameScript});
}

void FloatingSceneBase::processFlags() {
    if (env()->isSky()) onAirChanged(true);
}

void FloatingSceneBase::onMapPathReady() {
    // Loading takes time, and the scene may be gone when the paths arrive.
    if (disposed()) return;
    const PathInfo& grid = *childEnv_->pathInfo();
    map_->setViewPos(0, 0);
    // The base point lies on the scene's own position.
    baseRealOffset_ = grid.getRealPosition(grid.basePoint());
    // With the base point at (200, 100), the child env moves to (-200, -100), so that this point
    // falls on (0, 0) of the scene.
    childEnv_->setPosition(-baseRealOffset_.x, -baseRealOffset_.y);
    setOutline({-baseRealOffset_.x, -baseRealOffset_.y, double(grid.mapWidth()), double(grid.mapHeight())});
    mergeGrid();
    // Started only here, so neither the child env nor the walking runs before there is a grid.
    Timers::inst().add(1, 0, {this, &FloatingSceneBase::frameScript});
    setXY(x(), y());
    updateInViewState();

    // Things may have come aboard before the offset was known; their positions are worked out
    // again with it.
    for (const Ref<Thing>& thing : world()->things())
        if (!thing->disposed() && thing->env() == childEnv_.get()) thing->refreshPosition();
    onPathReady();
    if (isCameraOnMe()) world()->adjustViewPos(false);
}

void FloatingSceneBase::frameScript() {
    childEnv_->frameScript();
    walkSupport_->run();
}

// The cells of the ground that lie under its grid.
CellRect FloatingSceneBase::groundBelow() const {
    const PathInfo& grid = *childEnv_->pathInfo();
    // A scene at cell (50, 40) with base point (10, 8) and a grid of 20 by 16 covers the ground
    // from (40, 32), 20 wide and 16 high.
    const Cell cell = pathPosition(), base = grid.basePoint();
    return {cell.x - base.x, cell.y - base.y, grid.pathWidth(), grid.pathHeight()};
}

void FloatingSceneBase::mergeGrid() {
    const CellRect ground = groundBelow();
    world()->mainEnv()->pathInfo()->mergePath(*childEnv_->pathInfo(), iTypedIndex, {0, 0, ground.width, ground.height},
                                              {ground.x, ground.y});
}

void FloatingSceneBase::recoverGrid() { world()->mainEnv()->pathInfo()->recoverPath(iTypedIndex, groundBelow()); }

void FloatingSceneBase::setEnv(Env* env) {
    Thing::setEnv(env);
    // The picture goes to the bottom layer of the env, which is why setXY() has to move it along.
    env->addToBottomLayer(map_, Env::Bottom::UNDER_LAYER);
}

void FloatingSceneBase::setPathPosition(Cell cell, bool place) {
    // Before the grid has arrived these two change nothing: it is empty.
    recoverGrid();
    // groundBelow() reckons from the present cell, so the old cells must be given back before this
    // line and the new ones merged after it.
    Thing::setPathPosition(cell, place);
    mergeGrid();
    if (inView()) world()->updateThingsViewState();
    const CritterBase* player = world()->player();
    // A player aboard is carried along though his own cell stays the same, so the world is told
    // here.
    if (player && !player->disposed() && player->env() == childEnv_.get()) world()->onPlayerPositionChanged();
}

void FloatingSceneBase::setXY(double x, double y) {
    Thing::setXY(x, y);
    map_->setPosition(x, y);
    if (isCameraOnMe()) world()->adjustViewPos();
}

// The end of the steps being walked, or the present cell when there are none.
Cell FloatingSceneBase::serverPosition() const {
    const Cell* last = walkSupport_->lastWalkingPoint();
    return last ? *last : pathPosition();
}

bool FloatingSceneBase::isCameraOnMe() const {
    const Thing* camera = world()->camera();
    // One that stood on it in its last life is still the camera until the next scene has a player.
    return camera && !camera->disposed() && camera->env() == childEnv_.get();
}

void FloatingSceneBase::shiftTo(Env* env, const std::optional<Cell>& cell) {
    if (Env* last = this->env(); env != last) {
        // Steps planned in the old env have no meaning in the new one, so the walk ends before the
        // change. The cell is set last and thus merged from the new place.
        cancelWalking();
        setEnv(env);
        if (env->isSky() || last->isSky()) onAirChanged(env->isSky());
    }
    if (cell) setPathPosition(*cell);
}

void FloatingSceneBase::onAirChanged(bool inAir) {
    // With the camera aboard, the whole world changes its sky mode; otherwise only this scene is
    // placed anew.
    if (isCameraOnMe())
        world()->setSkyMode(inAir);
    else
        refreshPosition();
}

Cell FloatingSceneBase::basePathOffset() const { return childEnv_->pathInfo()->basePoint(); }

int FloatingSceneBase::globalOffsetX() const {
    // In the sky, x is first brought back to ground scale: 600 at a scale of 0.5 gives 1200, less
    // a base offset of 200 makes 1000.
    return whole((env()->isSky() ? x() / world()->groundScale() : x()) - baseRealOffset_.x);
}

int FloatingSceneBase::globalOffsetY() const {
    return whole((env()->isSky() ? y() / world()->groundScale() : y()) - baseRealOffset_.y);
}

// Leaves the sky scale out, for where the scene is seen: the same 600 and 200 give 400.
int FloatingSceneBase::visualGlobalOffsetX() const { return whole(x() - baseRealOffset_.x); }
int FloatingSceneBase::visualGlobalOffsetY() const { return whole(y() - baseRealOffset_.y); }

void FloatingSceneBase::addWalkSteps(const std::vector<Cell>& cells) { walkSupport_->addWalkSteps(cells); }
void FloatingSceneBase::clearWalkSteps() { walkSupport_->clearWalkSteps(); }
void FloatingSceneBase::cancelWalking() { walkSupport_->cancelWalking(); }

}  // namespace game
