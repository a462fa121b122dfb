#pragma once
#include "stage/display/Container.h"
#include "stage/loop/SystemTimer.h"

namespace stage {

class Keyboard;
class PointerInput;
class Screen;

// The root of all that is shown: one a program. It has the size of the window, draws it when
// something visible has changed, and hands on the input.
class Stage : public Container {
public:
    static Stage& inst();

    // The screen to draw on. Sends RESIZE once it has a size, and whenever that changes.
    void open(Ref<Screen> screen);
    Screen* screen() const { return screen_.get(); }
    int stageWidth() const { return stageWidth_; }
    int stageHeight() const { return stageHeight_; }
    void resize(int width, int height);

    uint32_t color() const { return color_; }
    void setColor(uint32_t color);

    PointerInput& pointerInput() { return *pointerInput_; }
    Keyboard& keyboard() { return *keyboard_; }

    // The object to which keys go; null gives them to the stage. Sends FOCUS_OUT and FOCUS_IN. An
    // object that leaves the stage loses the focus.
    DisplayObject* focus() const;
    void setFocus(DisplayObject* object);

    // The topmost object at a stage point that takes the pointer; null for none.
    DisplayObject* objectAt(Point point, const DisplayObject* except = nullptr);

    // Draws what has changed after the events in hand, at most 60 times a second. Every frame asks for it; what
    // moves between frames does so itself.
    void redrawSoon();
    // Draws now if something visible has changed since the last time; says whether it did.
    bool draw();
    // To be called when the screen has lost what it showed.
    void redrawAll() { changed(false); }

private:
    bool outdated() const;
    void redraw();
    friend class Container;
    Stage();
    ~Stage() override;
    void onMade() override;
    void frame();
    // For when something has left the stage.
    void dropLostFocus();

    Ref<Screen> screen_;
    std::unique_ptr<PointerInput> pointerInput_;
    std::unique_ptr<Keyboard> keyboard_;
    Weak<DisplayObject> focus_;
    int stageWidth_ = 0, stageHeight_ = 0;
    uint32_t color_ = 0;
    uint64_t drawnAt_ = 0;
    double lastDraw_ = 0;
    Ref<SystemTimer> redraw_;
};

}  // namespace stage
