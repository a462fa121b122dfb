#pragma once
#include <optional>
#include <vector>

#include "stage/display/Sprite.h"
#include "stage/draw/Screen.h"
#include "stage/input/PointerEvent.h"

namespace stage {

class TextField;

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

    // For whoever begins to drag something with the press that is under way: all others who have it in hand are
    // told to let go, so that a press does one thing.
    // It ends as no tap, unless `mayTap`: for what is dragged when it was held long enough, and may not have moved.
    void takePress(bool mayTap = false);

    // For whoever takes away what was just pressed: the press is one on what lies beneath.
    void pressAgain(const PointerEvent& press);

    // For whoever does what the tap that is being told was for: the second one of a double tap goes nowhere, as it
    // would do that again, or undo it. Who goes on tapping means it. Does nothing while no tap is told.
    void settleTap();
    // What the last tap hit is on its way out: as when it has left the stage, quick taps there go nowhere.
    void loseTapped();

    void startDrag(Sprite* sprite, bool centered, std::optional<Rect> limits);
    void stopDrag(Sprite* sprite);
    Sprite* dragged() const { return dragged_.get(); }
    DisplayObject* dropTarget() const { return dropTarget_.get(); }

    // Hides the system's pointer, for who draws one of their own.
    void setCursorHidden(bool hidden);

    // Things under a resting pointer may have moved; called once a frame.
    void refresh();

private:
    void move(Point at, Modifiers keys, bool touch);
    void press(Modifiers keys, bool touch);
    void release(Modifiers keys, bool touch, bool taps);
    void tap(DisplayObject* object, Modifiers keys, bool touch);
    bool tappedJustNow(const DisplayObject* object) const;
    bool comesTooLate();
    void endTouch(int64_t finger, bool taps);
    void leave(bool touch);

    Ref<DisplayObject> under() const;
    void rollTo(DisplayObject* object, Modifiers keys, bool touch);
    bool send(DisplayObject* to, Name type, Modifiers keys, bool touch, double delta = 0);
    void giveFocus(DisplayObject* pressed, Modifiers keys);
    void selectText();
    void drag();
    void showCursor();

    Stage& stage_;
    Point position_;
    bool present_ = false;  // false while the mouse is outside and no finger is down
    bool down_ = false;
    std::vector<Weak<DisplayObject>> over_;  // from the object under the pointer up to below the stage
    Weak<DisplayObject> pressed_;
    struct Tap {
        Weak<DisplayObject> object;
        Point at;
        double pressTime, time;
        bool second;  // of a double tap
        bool settled = false;
    };
    std::optional<Tap> lastTap_;
    bool tapping_ = false;  // a tap is being told
    Point pressedAt_;       // the last press, also when it went nowhere
    double pressTime_ = 0;  // when it began
    double letGo_ = 0;      // when it ended
    bool insists_ = false;  // after one that went nowhere: who goes on tapping means it
    double wheeled_ = 0;    // less than a notch, still to be scrolled

    std::vector<int64_t> fingers_;
    std::optional<int64_t> finger_;  // the one that is the pointer

    Weak<TextField> selecting_;
    int selectionAnchor_ = 0;  // where the last press put the caret

    Weak<Sprite> dragged_;
    Weak<DisplayObject> dropTarget_;
    Point dragOffset_;
    std::optional<Rect> dragLimits_;

    bool cursorHidden_ = false;
    Cursor cursor_ = Cursor::arrow;
};

}  // namespace stage
