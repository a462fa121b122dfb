/*
 * Keeps the view on its camera. adjustViewPos() and shake() only leave a request; frameScript()
 * turns a follow request into a new view position, and walkScript(), on a timer of its own,
 * scrolls towards it in steps and shakes the map. Positions of the view are those of its top left
 * corner, and the container is moved by their negative. setViewPos() is where they are clamped to
 * the map.
 */
#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "game/world/WorldBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

constexpr int viewMargin = 50;
constexpr int viewStateInterval = 6;  // ticks
constexpr Point SHAKE_OFFSETS[] = {{-5, -5}, {5, 5},   {5, -5}, {-5, 5}, {-5, -5},
                                   {5, 5},   {-3, -3}, {3, 3},  {3, -3}, {-3, 3}};

// Rounds a scroll step so that it is never 0 while some way is left: 0.6 gives 1, -0.6 gives -1.
// Otherwise the view would stop short of its target.
double awayFromZero(double value) { return value > 0 ? std::ceil(value) : std::floor(value); }

// The nearest place from which the target is not farther than `reach`.
int within(int place, int target, int reach) { return std::clamp(place, target - reach, target + reach); }

}  // namespace

void WorldBase::resize(int width, int height) {
    viewWidth_ = width;
    viewHeight_ = height;
    onResize();
}

void WorldBase::onResize() {
    map_->setSize(viewWidth_, viewHeight_);
    // The view covers more ground when that is drawn smaller: 800 pixels at a scale of 0.5 are
    // 1600 of the ground, plus 50 on both sides, 1700.
    viewRect_.width = viewWidth_ / groundScale_ + 2 * viewMargin;
    viewRect_.height = viewHeight_ / groundScale_ + 2 * viewMargin;
    placeLayers();
    if (camera_ && !camera_->disposed())
        adjustViewPos(false);
    else
        setViewPos(viewPos().x, viewPos().y);
}

void WorldBase::setViewPos(double x, double y, bool animated, bool centred) {
    int left = whole(x), top = whole(y);
    if (centred) {
        left -= viewWidth_ / 2;
        top -= viewHeight_ / 2;
    }
    // A map smaller than the view is shown from its top left corner.
    const PathInfo& grid = *mainEnv_->pathInfo();
    // A map 2000 wide in a view of 800 lets left go up to 1200. One of 600 gives -200, which the
    // outer max turns into 0.
    left = std::max(0, std::min(left, whole(grid.mapWidth() * groundScale_) - viewWidth_));
    top = std::max(cfg_showTopBlankArea ? -cfg_skyHeight : 0,
                   std::min(top, whole(grid.mapHeight() * groundScale_) - viewHeight_));
    // Follows the goal even when the view has yet to scroll there, so things are tested against
    // where it will end.
    viewRect_.x = left / groundScale_ - viewMargin;
    viewRect_.y = top / groundScale_ - viewMargin;

    if (animated) {
        scrollTarget_ = Point{-static_cast<double>(left), -static_cast<double>(top)};
    } else {
        // A scroll still under way would pull the view back to its old target.
        scrollTarget_.reset();
        moveLayers(-left, -top);
    }
    tellMapMoved();
}

void WorldBase::moveLayers(double x, double y) {
    envContainer_->setPosition(x, y);
    // The container is moved in screen pixels, the map counts in pixels of the ground, hence the
    // division.
    map_->setViewPos(-x / groundScale_, -y / groundScale_);
    viewStateAsked_ = true;
}

void WorldBase::tellMapMoved() {
    if (!sceneId_.empty() && !loadingScene()) onMapMoved();
}

void WorldBase::setCamera(Thing* thing) {
    if (thing) thing->addRef();
    if (camera_) camera_->releaseRef();
    camera_ = thing;
    if (!camera_) return;
    // The layer of the camera decides the mode. Without a camera the mode stays as it was.
    setSkyMode(camera_->env()->inSky());
    camera_->updateInViewState();
    adjustViewPos(false);
}

void WorldBase::adjustViewPos(bool animated) {
    followAsked_ = true;
    if (!animated) followAnimated_ = false;
}

void WorldBase::shake() { shakeStep_ = 1; }

void WorldBase::frameScript() {
    followCamera();
    mainEnv_->frameScript();
    skyEnv_->frameScript();
    // Many moves share one pass over all things: asked for at tick 7, it comes at tick 12.
    if (viewStateAsked_ && ticks_ % viewStateInterval == 0) refreshViewState();
    walkByKeys();
    steer();
    walkOn();
    ++ticks_;
}

void WorldBase::followCamera() {
    // The request is kept until there is a living camera to follow.
    if (!followAsked_ || !camera_ || camera_->disposed()) return;
    bool animated = std::exchange(followAnimated_, true);
    followAsked_ = false;

    int x = camera_->visualGlobalX(), y = camera_->visualGlobalY();
    int strayX = cfg_MapMoveStartOffsetX, strayY = cfg_MapMoveStartOffsetY;
    // In the sky the view is centred without any slack, and half the sky height further up.
    if (camera_->env()->isSky()) {
        y -= cfg_skyHeight / 2;
        strayX = strayY = 0;
    }
    if (!animated) return setViewPos(x, y, false, true);

    int centreX = whole(viewPos().x) + viewWidth_ / 2, centreY = whole(viewPos().y) + viewHeight_ / 2;
    // Moves just as far as needed: with the centre at 400, the camera at 500 and a reach of 80,
    // the next centre is 420.
    int nextX = within(centreX, x, strayX), nextY = within(centreY, y, strayY);
    if (nextX != centreX || nextY != centreY) return setViewPos(nextX, nextY, true, true);
    // The view stands still but the camera has moved, so both notices that a move of the view
    // brings are given here.
    viewStateAsked_ = true;
    tellMapMoved();
}

void WorldBase::refreshViewState() {
    viewStateAsked_ = false;
    for (const Ref<Thing>& thing : things())
        if (!thing->disposed()) thing->updateInViewState();
}

void WorldBase::walkScript() {
    if (loadingScene()) return;
    if (scrollTarget_) scrollStep();
    if (shakeStep_ > 0) shakeStep();
}

void WorldBase::scrollStep() {
    Point now{envContainer_->x(), envContainer_->y()}, left = *scrollTarget_ - now;
    // A fifth of the rest by default, so the view slows down: 12 pixels go as 3, 2, 2 and then
    // single ones. All values are whole, which makes the comparison below exact.
    Point next{now.x + awayFromZero(left.x / cfg_MapMoveSteps), now.y + awayFromZero(left.y / cfg_MapMoveSteps)};
    if (next == *scrollTarget_) scrollTarget_.reset();
    moveLayers(next.x, next.y);
}

void WorldBase::shakeStep() {
    // Steps 1 to 10 take the offsets in turn; step 11 puts the map back to 0, 0 and ends the
    // shake.
    bool over = shakeStep_ > static_cast<int>(std::size(SHAKE_OFFSETS));
    Point offset = over ? Point() : SHAKE_OFFSETS[shakeStep_ - 1];
    map_->setPosition(offset.x, offset.y);
    shakeStep_ = over ? 0 : shakeStep_ + 1;
}

}  // namespace game
