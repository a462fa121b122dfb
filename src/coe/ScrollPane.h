#pragma once
#include "coe/UISprite.h"
#include "stage/input/PointerEvent.h"
#include "stage/motion/Motion.h"

namespace coe {

// Shows its content through a rectangular window, in which a finger drags and throws it. The content
// may be pulled a little past its ends and springs back. Places are kept as percentages of the way
// that the content can go, so that what stands at the end stays there as the content grows.
//
// A press that became a drag never ends as a tap on the content: until the content rests, a cover
// takes the presses. Of panes in panes the innermost whose content is larger than its window along the
// finger's way takes the drag; where none is, the innermost gives a little.
class ScrollPane : public UISprite {
public:
    // Which way the content can go; AUTO: wherever it is larger than the window.
    enum Orientation { VERTICAL, HORIZONTAL, AUTO };
    // There are no scroll bars, so no policy changes anything.
    enum ScrollPolicy { SCROLLBAR_ALWAYS, SCROLLBAR_AS_NEEDED, SCROLLBAR_NEVER, SCROLLBAR_HOLD_SPACE };
    // Between the edges of the pane and its window. What is not given stays.
    struct Paddings {
        std::optional<double> left = {}, right = {}, top = {}, bottom = {};
    };

    explicit ScrollPane(Ref<DisplayObject> content);

    DisplayObject* maskContent() const { return content_.get(); }
    // To be called when the content's size has changed.
    virtual void refresh();

    void setWidth(double width) override;
    void setHeight(double height) override;
    // The size of the window.
    double displayWidth() const { return x_.display; }
    double displayHeight() const { return y_.display; }
    void setDisplayWidth(double width);
    void setDisplayHeight(double height);
    void setPaddings(const Paddings& paddings);
    // How far beyond the window the content is still seen.
    void setExtendMaskSpace(double pixels);

    // 0 to 100. A new place is gone to softly, beginning with the next frame; a pane that is not on
    // the stage goes there when it is.
    double xPerc() const { return x_.perc; }
    double yPerc() const { return y_.perc; }
    void setXPerc(double percentage) { setPerc(x_, percentage); }
    void setYPerc(double percentage) { setPerc(y_, percentage); }
    void scrollTop() { setYPerc(0); }
    void scrollBottom() { setYPerc(100); }
    bool isBottom() const { return y_.perc == 100 || y_.way() <= 0; }
    // The percentage times the content's size: read before the content grows and written back after
    // refresh(), it holds the view.
    double xPos() const { return x_.perc * x_.content; }
    double yPos() const { return y_.perc * y_.content; }
    void setXPos(double position) { setPerc(x_, position / x_.content); }
    void setYPos(double position) { setPerc(y_, position / y_.content); }
    // Brings a child of the content into the window.
    void scrollToView(const DisplayObject* item);

    // Pixels a second, as last measured.
    double hSpeed() const { return x_.speed; }
    double vSpeed() const { return y_.speed; }

    Orientation orientation() const { return orientation_; }
    void setOrientation(Orientation orientation);
    int step() const { return step_; }  // of the mouse wheel
    void setStep(int step) { step_ = step; }
    // Off: the content moves by code alone.
    bool isTouchScroll() const { return isTouchScroll_; }
    void setIsTouchScroll(bool on) { isTouchScroll_ = on; }
    // Whether a finger finds more there than is in view.
    bool canScroll() const { return isTouchScroll_ && (x_.scrolls || y_.scrolls); }
    // On: the content stops at its ends and cannot be pulled past them.
    bool isStickTouch() const { return isStickTouch_; }
    void setIsStickTouch(bool on) { isStickTouch_ = on; }
    // How far a press travels before it is a drag.
    double holdArea() const { return holdArea_; }
    void setHoldArea(double pixels) { holdArea_ = pixels; }
    // The finger that is down moves the content no more. Whoever drags something else with it calls
    // PointerInput::takePress(), which does this to every pane.
    void releasePress();
    void setScrollPolicy(ScrollPolicy) {}

protected:
    void onMade() override;
    // How far the top of the content is above that of the window at this moment.
    double scrolled() const { return top_ - window_->y() - holder_->y(); }
    // The pane came onto the stage and left it.
    virtual void start();
    virtual void finish();
    // Each frame of a throw, and its end.
    virtual void onTweenUpdate();
    virtual void onTweenComplete();

private:
    struct Sample {
        double position, time;
    };
    // What the pane knows of each direction. Positions are those of the holder, 0 at the start of the
    // content and negative beyond it.
    struct Axis {
        const Property property;
        double Point::*const part;
        double display = 1, content = 1;  // sizes
        double perc = 0;
        bool scrolls = false;
        bool pending = false;  // the content is to go where the percentage says
        double speed = 0;

        // Of the press: the pointer's distance from the holder, how far the content can go, and two places of
        // the holder, the older one some 50 to 100 ms ago.
        double offset = 0, overlap = 0;
        Sample older{}, newer{};

        double way() const { return content - display; }
    };

    double at(const Axis& axis) const { return axis.property == Property::x ? holder_->x() : holder_->y(); }
    void place(const Axis& axis, double to) { axis.property == Property::x ? holder_->setX(to) : holder_->setY(to); }
    bool drags(const Axis& axis) const;
    const Axis& alike(const Axis& axis) const { return axis.property == Property::x ? x_ : y_; }
    bool mayDrag(const Axis& axis) const;
    void findPaneInside(const DisplayObject* pressed);
    void setPerc(Axis& axis, double percentage);
    void resize(Axis& axis, double display);
    void chooseAxes();
    void updateWindow();
    void contentMover();
    void resume();
    void pause();
    void smooth();
    void flow();

    void onWheel(PointerEvent& event);
    void onPress(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void onPressTaken();
    void onTap(Event& event);
    void pressAxis(Axis& axis, Point pointer, double time);
    void dragAxis(Axis& axis, Point pointer, double time);
    void measure(Axis& axis, double time);
    void glideFrom(Point place);
    void letGo();
    void rest();
    void keepInRange();

    const Ref<DisplayObject> content_;
    Ref<Sprite> window_, holder_, cover_;  // the holder moves in the window, the content rests in the holder
    Axis x_{Property::x, &Point::x}, y_{Property::y, &Point::y};
    double left_ = 0, right_ = 0, top_ = 0, bottom_ = 0, extension_ = 0;

    Orientation orientation_ = VERTICAL;
    int step_ = 50;
    bool isTouchScroll_ = true, isStickTouch_ = false;
    double holdArea_;

    bool pressed_ = false;
    Point pressedAt_;
    Weak<ScrollPane> inner_, outer_;  // the next panes that have the same press
    bool dragged_ = false;            // from the first move that counts to the end of the throw
};

}  // namespace coe
