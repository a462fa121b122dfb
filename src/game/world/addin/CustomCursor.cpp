/*
 * Shows the picture of the current type at the pointer while that is over the map or the
 * environment container. setType() adds or removes the listeners; onEnter() puts this container on
 * the stage and hides the system's pointer, onLeave() undoes both, and onMove() keeps the
 * position.
 */
#include "game/world/addin/CustomCursor.h"

#include "game/world/WorldBase.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"

namespace game {

void CustomCursor::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    setCached(true);
}

void CustomCursor::add(int type, const Ref<DisplayObject>& picture) {
    if (type != 0) pictures_[type] = picture;
}

void CustomCursor::setType(int type) {
    if (type == type_) return;
    removeAll();
    type_ = type;
    Stage& stage = Stage::inst();
    DisplayObject* areas[] = {world_->map(), world_->envContainer()};
    if (type_ == 0) {
        // The pointer may still be over the scene, and with the listeners gone no roll-out would
        // bring the system's pointer back.
        onLeave();
        stage.unlisten(PointerEvent::MOVE, {this, &CustomCursor::onMove});
        for (DisplayObject* area : areas) {
            area->unlisten(PointerEvent::ROLL_OVER, {this, &CustomCursor::onEnter});
            area->unlisten(PointerEvent::ROLL_OUT, {this, &CustomCursor::onLeave});
        }
        return;
    }
    // Container is named because the add() of this class hides the inherited one.
    if (auto picture = pictures_.find(type_); picture != pictures_.end()) Container::add(picture->second);
    stage.listen(PointerEvent::MOVE, {this, &CustomCursor::onMove});
    for (DisplayObject* area : areas) {
        area->listen(PointerEvent::ROLL_OVER, {this, &CustomCursor::onEnter});
        area->listen(PointerEvent::ROLL_OUT, {this, &CustomCursor::onLeave});
    }
}

void CustomCursor::onEnter() {
    if (stage()) return;
    // Placed before it is added, so that it does not first appear where it was last shown.
    onMove();
    Stage::inst().pointerInput().setCursorHidden(true);
    Stage::inst().add(this);
}

void CustomCursor::onLeave() {
    if (!stage()) return;
    Stage::inst().pointerInput().setCursorHidden(false);
    removeFromParent();
}

void CustomCursor::onMove() {
    Point at = Stage::inst().pointerInput().position();
    setPosition(at.x, at.y);
}

}  // namespace game
