/*
 * Ties each Graphics to its owner, so that a new drawing marks the Sprite or Shape as changed, and
 * hands dragging to the stage's PointerInput, which alone knows the sprite being dragged.
 */
#include "stage/display/Sprite.h"

#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"

namespace stage {

Sprite::Sprite() {
    graphics_.changed_ = [this] { changed(true); };
}

void Sprite::startDrag(bool centered, std::optional<Rect> limits) {
    Stage::inst().pointerInput().startDrag(this, centered, limits);
}

void Sprite::stopDrag() { Stage::inst().pointerInput().stopDrag(this); }
bool Sprite::dragged() const { return Stage::inst().pointerInput().dragged() == this; }
DisplayObject* Sprite::dropTarget() const { return Stage::inst().pointerInput().dropTarget(); }

Shape::Shape() {
    graphics_.changed_ = [this] { changed(true); };
}

}  // namespace stage
