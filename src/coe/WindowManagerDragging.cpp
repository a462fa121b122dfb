/*
 * Carries an icon's picture with the pointer and reports where it is dropped. After makeDragSprite
 * has built the one sprite for this, dragIcon notes what is dragged and starts a short timer, and
 * beginDrag draws the target and lets the sprite follow the pointer. A release or a lost press
 * leads to stopDragIcon, which clears up and, for a real drop, sends an event to the object under
 * the sprite or to the parent. onDropped answers an unclaimed one with a second event to the
 * source.
 */
#include <algorithm>

#include "coe/WindowManager.h"
#include "game/Timers.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"

namespace coe {

namespace {

constexpr int DRAG_HOLDER_SIZE = 150, DRAG_HOLDER_GAP = 15;
constexpr int largest = DRAG_HOLDER_SIZE - 2 * DRAG_HOLDER_GAP;
constexpr int holdTicks = 6;     // a quarter of a second
constexpr double leastWay = 10;  // a shorter one is no drop

Point pointerOnStage() { return Stage::inst().pointerInput().position(); }

}  // namespace

void WindowManager::makeDragSprite() {
    dragBitmap_ = make<Bitmap>(make<Image>(DRAG_HOLDER_SIZE, DRAG_HOLDER_SIZE));
    dragSprite_ = make<Sprite>();
    dragSprite_->setTakesPointer(false);
    dragSprite_->setInsideTakesPointer(false);
    dragSprite_->add(dragBitmap_);
}

void WindowManager::dragIcon(DisplayObject* target, DisplayObject* source, const Value& data) {
    drag_ = {target, source, data};
    dragStart_ = target->toStage({});
    dragOffset_ = dragStart_ - pointerOnStage();
    game::Timers::inst().add(holdTicks, 1, {this, &WindowManager::beginDrag});
}

void WindowManager::beginDrag() {
    if (!drag_.dragTarget || !parent()) return;
    drawDragged(*drag_.dragTarget);
    Point at = parent()->fromStage(pointerOnStage() + dragOffset_);
    dragSprite_->setPosition(at.x, at.y);
    parent()->add(dragSprite_);
    dragSprite_->startDrag();
    // Stops at the nearest window that yields; stopDragIcon shows it again through yielding_.
    for (Container* above = drag_.dragTarget->parent(); above && !yielding_; above = above->parent())
        if (auto* window = dynamic_cast<Window*>(above); window && window->yieldsToIcons()) yielding_ = window;
    if (yielding_) yielding_->setVisible(false);
    constexpr bool mayTap = true;  // it may have been a slow one
    // Raised around takePress, because onPressTaken would otherwise end the drag that has just
    // begun.
    takingPress_ = true;
    Stage::inst().pointerInput().takePress(mayTap);
    takingPress_ = false;
}

// The picture of the target in a white ring, with a yellow veil, its corner at the sprite's origin.
void WindowManager::drawDragged(DisplayObject& target) {
    // A target of 60 by 200 is cut to 60 by 120, as largest is 120. Its corner is then at 45, 15
    // in the bitmap, which is moved back by as much.
    int width = std::min(int(target.width()), largest), height = std::min(int(target.height()), largest);
    int left = (DRAG_HOLDER_SIZE - width) / 2, top = (DRAG_HOLDER_SIZE - height) / 2;
    dragBitmap_->setPosition(-left, -top);

    Image& image = *dragBitmap_->image();
    Rect box = {double(left), double(top), double(width), double(height)};
    image.fill(image.rect(), 0);
    // White 15 wide, then cleared up to 12, leaves a ring 3 wide; the order of these fills
    // matters.
    image.fill(box.grown(DRAG_HOLDER_GAP), 0xCCFFFFFF);
    image.fill(box.grown(DRAG_HOLDER_GAP - 3), 0);
    image.fill(box.grown(-1), 0x80FFFF00);
    Matrix place = {target.scaleX(), 0, 0, target.scaleY(), box.x, box.y};
    image.draw(target, {.matrix = place, .clip = Rect{0, 0, largest, largest}, .smoothing = true});
}

void WindowManager::stopDragIcon(bool drop, const PointerEvent* event) {
    // Emptied before the check, so that a release within the six ticks also cancels the pending
    // beginDrag, which returns when there is no target.
    DragDropEvent::Drag drag = std::exchange(drag_, {});
    if (!dragingIcon()) return;
    // Measured while the sprite still has its parent, since its place on the stage depends on
    // that.
    Point way = dragSprite_->toStage({}) - dragStart_;
    dragSprite_->stopDrag();
    parent()->remove(dragSprite_.get());
    if (const Ref<Window> window = std::exchange(yielding_, nullptr)) window->setVisible(true);
    // The longer axis decides: 10 across and 8 down is no drop, 11 across is one.
    if (!drop || std::max(std::abs(way.x), std::abs(way.y)) <= leastWay) return;

    Ref<DisplayObject> receiver = dragSprite_->dropTarget();
    if (!receiver || receiver == stage()) receiver = parent();
    if (event) {
        drag.keys = event->keys;
        drag.onStage = event->onStage;
    }
    receiver->dispatch(make<DragDropEvent>(DragDropEvent::DRAG_DROPPED, std::move(drag), true));
}

void WindowManager::onRelease(PointerEvent& event) {
    if (event.phase() != Event::Phase::bubble) stopDragIcon(true, &event);
}

// Something else is dragged, or the screen was hidden.
void WindowManager::onPressTaken() {
    if (!takingPress_) stopDragIcon(false);
}

// Nobody on the way up took it.
void WindowManager::onDropped(DragDropEvent& event) {
    // An icon let go inside its own source was not thrown away.
    if (!event.source || event.targetAs<DisplayObject>()->isInside(event.source.get())) return;
    event.source->dispatch(make<DragDropEvent>(
        DragDropEvent::DRAG_THREW,
        DragDropEvent::Drag{event.dragTarget, event.source, event.data, event.keys, event.onStage}));
}

}  // namespace coe
