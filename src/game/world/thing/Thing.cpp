/*
 * Places a thing on the grid of its Env and keeps it on display only while it is seen.
 * setPathPosition() needs an Env and ends in updateInViewState(), which adds or removes the thing
 * and reports entering or leaving view when that changes. Positions are kept in pixels of the Env,
 * and the global and screen getters derive theirs from these. The hover handlers share the world's
 * single hover thing, which resolveHover() chooses.
 */
#include "game/world/thing/Thing.h"

#include <cmath>

#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

constexpr double alphaOnAlphaCells = 0.6;
constexpr double depthBand = 1e7;

Filters hoverLook(uint32_t color) { return {Glow{.color = color, .alpha = 1, .blurX = 8, .blurY = 8, .strength = 2}}; }

}  // namespace

const Filters Thing::HOVER_FILTERS_NORMAL = hoverLook(0xFFFFFF);
const Filters Thing::HOVER_FILTERS_RED = hoverLook(0xCC0033);
const Filters Thing::HOVER_FILTERS_BLUE = hoverLook(0x0033FF);

void Thing::create(const Ref<Record>& data) {
    inView_ = iconized_ = false;
    autoAlpha_ = display_ = clickable_ = true;
    direction_ = 1;
    // Last, because it calls onCreate(), which may then change the defaults set above.
    LiveObject::create(data);
}

void Thing::dispose() {
    // Done while the thing still lives, or the world would keep pointing at an object that may
    // return as another one.
    if (world_ && world_->hoverThing() == this) {
        rollOutHandler();
        world_->setHoverThing(nullptr);
    }
    LiveObject::dispose();
}

void Thing::leaveWorld() {
    if (world_ && !world_->cleaningUp()) world_->removeThing(this);
}

void Thing::setEnv(Env* env) {
    if (env == env_) return;
    env_ = env;
    if (disposed()) return;  // it is being prepared for its next life
    if (isCamera()) world_->setSkyMode(env_->inSky());
    // Must come first: addToEnv() does nothing for a thing that still has a parent, which would
    // leave it in the old Env.
    removeFromEnv();
    if (display_ && inView_) addToEnv();
}

void Thing::setDisplay(bool display) {
    display_ = display;
    if (!display_)
        removeFromEnv();
    else if (inView_)
        addToEnv();
}

void Thing::setIconized(bool iconized) {
    if (iconized == iconized_) return;
    iconized_ = iconized;
    removeFromEnv();
    if (!inView_) return;
    if (display_) addToEnv();
    if (iconized_) return;
    // Coming into view anew brings the full look back.
    inView_ = false;
    onLeaveView();
    inView_ = true;
    onEnterView();
}

void Thing::setPathPosition(Cell cell, bool place) {
    pathPosition_ = cell;
    const PathInfo& grid = *env_->pathInfo();
    if (autoAlpha_) setAlpha(grid.isAlpha(cell) ? alphaOnAlphaCells : 1);
    if (place) {
        Point centre = grid.getRealPosition(cell);
        setXY(centre.x, centre.y);
    }
    // Comes after setXY(), since being in view is judged by the new pixels.
    updateInViewState();
    if (parent()) env_->iDepthChanged = true;
}

void Thing::setXY(double x, double y) {
    setPosition(x, y);
    if (isCamera()) world_->adjustViewPos();
}

int Thing::envX() const { return whole(x()); }
int Thing::envY() const { return whole(y()); }

int Thing::globalX() const {
    if (env_->isFloating()) return whole(x() + env_->floatingScene()->globalOffsetX());
    // Pixels of the sky become those of the ground by dividing: at a ground scale of 0.5, an x of
    // 300 gives 600.
    return whole(env_->isSky() ? x() / world_->groundScale() : x());
}

int Thing::globalY() const {
    if (env_->isFloating()) return whole(y() + env_->floatingScene()->globalOffsetY());
    return whole(env_->isSky() ? y() / world_->groundScale() : y());
}

int Thing::visualGlobalX() const {
    // Unlike globalX(), this leaves pixels of the sky undivided.
    return whole(env_->isFloating() ? x() + env_->floatingScene()->visualGlobalOffsetX() : x());
}

int Thing::visualGlobalY() const {
    return whole(env_->isFloating() ? y() + env_->floatingScene()->visualGlobalOffsetY() : y());
}

int Thing::screenX() const {
    const Container* scrolled = world_->envContainer();
    return whole(scrolled->parent()->x() + scrolled->x() + visualGlobalX() * world_->groundScale());
}

int Thing::screenY() const {
    const Container* scrolled = world_->envContainer();
    int lifted = env_->inSky() ? world_->cfg_skyHeight : 0;
    return whole(scrolled->parent()->y() + scrolled->y() + visualGlobalY() * world_->groundScale() - lifted);
}

bool Thing::isCamera() const { return world_ && world_->camera() == this; }

// Lower things on the screen weigh more, and iDepth comes before that: one step of it equals 10000
// pixels of y. A y of 12.3456 with depth -3 gives 12345 - 30000000 = -29987655.
double Thing::sortWeight() const { return std::trunc(y() * 1000) + iDepth * depthBand; }

void Thing::updateInViewState() {
    if (!world_ || disposed()) return;
    const CritterBase* player = world_->player();
    // The player counts as seen wherever he is, with a distance of 0.
    bool seen = player == this;
    if (seen) {
        iDistToPlayer = 0;
    } else {
        double x = globalX(), y = globalY();
        const Rect& view = world_->viewRect();
        // Both rectangles must truly overlap; touching edges are not enough. If covered_ reaches
        // from -44 to 44 and the view starts at 0, a thing at x = -44 is out and one at -43 is in,
        // as far as x goes.
        seen = x + covered_.right() > view.x && x + covered_.x < view.right() && y + covered_.bottom() > view.y &&
               y + covered_.y < view.bottom();
        if (player) iDistToPlayer = whole(std::hypot(x - player->globalX(), y - player->globalY()));
    }
    if (seen && display_) addToEnv();
    if (!seen) removeFromEnv();
    if (seen == inView_) return;
    // Set before the handlers run, so that they find the new state and an update from within them
    // does not report the same change again.
    inView_ = seen;
    seen ? onEnterView() : onLeaveView();
}

void Thing::addToEnv() {
    if (parent()) return;
    env_->add(this);
    env_->iDepthChanged = true;
}

void Thing::removeFromEnv() { removeFromParent(); }

void Thing::listenForHover(DisplayObject& area) {
    area.listen(PointerEvent::MOVE, {this, &Thing::onMouseMove});
    area.listen(PointerEvent::ROLL_OVER, {this, &Thing::onRollOver});
    area.listen(PointerEvent::ROLL_OUT, {this, &Thing::onRollOut});
}

void Thing::onMouseMove() { resolveHover(); }
void Thing::onRollOver() { resolveHover(); }

void Thing::onRollOut() {
    // Another thing may have taken over the hover already, and its look must not be touched.
    if (world_->hoverThing() != this) return;
    rollOutHandler();
    world_->setHoverThing(nullptr);
}

void Thing::resolveHover() {
    // The thing itself is asked first, then the sky, then the main Env, so one pointer event can
    // pass the hover to a thing other than the one that received it.
    Thing* found = hoverTest() ? this : world_->skyEnv()->getHoveredThing(this);
    if (!found) found = world_->mainEnv()->getHoveredThing(this);
    Thing* current = world_->hoverThing();
    if (found == current) return;
    if (current && (found || current->stage())) current->rollOutHandler();
    world_->setHoverThing(found);
    if (found) found->rollOverHandler();
}

bool Thing::hoversPixels(const Bitmap& view) {
    constexpr int reach = 8, visibleAlpha = 30;
    if (!view.image() || !view.stage()) return false;
    Point at = view.pointer();
    // Looks at a square around the pointer, so that thin pictures are easier to hit: a pointer at
    // (20, 30) tests x from 12 to 27 and y from 22 to 37.
    int left = whole(at.x) - reach, top = whole(at.y) - reach;
    for (int y = top; y < top + 2 * reach; ++y)
        for (int x = left; x < left + 2 * reach; ++x)
            if (view.image()->hits(x, y, visibleAlpha)) return true;
    return false;
}

}  // namespace game
