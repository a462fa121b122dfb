#pragma once
#include "stage/display/Container.h"
#include "stage/display/Graphics.h"

namespace stage {

// A container that can also draw shapes beneath its children, and that can be dragged.
class Sprite : public Container {
public:
    Sprite();

    Graphics& graphics() { return graphics_; }

    // The pointer becomes a hand over it.
    bool handCursor() const { return handCursor_; }
    void setHandCursor(bool hand) { handCursor_ = hand; }
    // Two quick taps then end in a DOUBLE_CLICK in place of the second CLICK.
    bool doubleClicks() const { return doubleClicks_; }
    void setDoubleClicks(bool on) { doubleClicks_ = on; }

    // The sprite follows the pointer, keeping its distance to it or, centred, with its origin at the
    // pointer; its x and y stay within the limits, given in the parent's coordinates. One sprite at
    // a time is dragged.
    void startDrag(bool centered = false, std::optional<Rect> limits = {});
    void stopDrag();
    bool dragged() const;
    // What lay under the pointer, the sprite itself aside, when the drag last moved or stopped.
    DisplayObject* dropTarget() const;

protected:
    Rect ownBounds() const override { return graphics_.bounds(); }
    void paintOwn(Painter& painter) override { graphics_.paint(painter); }
    bool ownHit(Point point) const override { return graphics_.hits(point); }

private:
    Graphics graphics_;
    bool handCursor_ = false, doubleClicks_ = false;
};

// Shapes without children. A press on them is one on the parent.
class Shape : public DisplayObject {
public:
    Shape();
    Graphics& graphics() { return graphics_; }

protected:
    Rect ownBounds() const override { return graphics_.bounds(); }
    void paintOwn(Painter& painter) override { graphics_.paint(painter); }
    bool ownHit(Point point) const override { return graphics_.hits(point); }
    bool partOfParent() const override { return true; }

private:
    Graphics graphics_;
};

}  // namespace stage
