#pragma once
#include <vector>

#include "stage/display/Sprite.h"
#include "stage/draw/Screen.h"
#include "stage/input/PointerEvent.h"

namespace stage {

// Turns what the system reports of mouse and fingers into events of display objects. The window's
// events and the test stage's script come in through the same operations, in stage coordinates.
class PointerInput {
public:
    explicit PointerInput(Stage& stage) : stage_(stage) {}

    void mouseMove(Point at, Modifiers keys = {});
    void mousePress(Point at, Modifiers keys = {});
    void mouseRelease(Point at, Modifiers keys = {});
    void rightPress(Point at, Modifiers keys = {});
    void wheel(Point at, double notches, Modifiers keys = {});
    void mouseLeave();

    // The first finger is the pointer; others are ignored until all are lifted.
    void touchPress(int64_t finger, Point at);
    void touchMove(int64_t finger, Point at);
    void touchRelease(int64_t finger, Point at);
    // The system took the touch away: releases without a tap.
    void touchCancel(int64_t finger);

    Point position() const { return position_; }
    bool down() const { return down_; }

    void startDrag(Sprite* sprite, bool centered, std::optional<Rect> limits);
    void stopDrag(Sprite* sprite);
    Sprite* dragged() const { return dragged_.get(); }
    DisplayObject* dropTarget() const { return dropTarget_.get(); }

    // Things under a resting pointer may have moved; called once a frame.
    void refresh();

private:
    void move(Point at, Modifiers keys, bool touch);
    void press(Point at, Modifiers keys, bool touch);
    void release(Point at, Modifiers keys, bool touch, bool taps);
    void rollTo(DisplayObject* object, Modifiers keys, bool touch);
    void send(DisplayObject* to, Name type, Modifiers keys, bool touch, double delta = 0);
    void drag();
    void showCursor(DisplayObject* over);

    Stage& stage_;
    Point position_;
    bool down_ = false;
    std::vector<Weak<DisplayObject>> over_;  // from the object up to below the stage
    Weak<DisplayObject> pressed_, lastTapped_;
    double lastTap_ = -1e9;
    std::optional<int64_t> finger_;
    Weak<Sprite> dragged_;
    Weak<DisplayObject> dropTarget_;
    Point dragOffset_;
    std::optional<Rect> dragLimits_;
};

}  // namespace stage
