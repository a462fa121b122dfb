/*
 * Makes the single Stage and does its work for each frame: pointer and keyboard are refreshed
 * first, then a redraw is asked for, so that it takes in what the input changed.
 */
#include "stage/display/Stage.h"

#include "stage/draw/Screen.h"
#include "stage/input/Keyboard.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Frames.h"

namespace stage {

Stage& Stage::inst() {
    static Stage* stage = nullptr;
    if (!stage) {
        stage = new Stage();
        // This reference is not given back, so the stage lives as long as the program. The pointer
        // is set before onMade(), which may thus use inst(); code run by the constructor may not,
        // as the pointer is still null then.
        static auto& held = *new Ref<Stage>(stage);
        held->onMade();
    }
    return *stage;
}

Stage::Stage() : pointerInput_(std::make_unique<PointerInput>(*this)), keyboard_(std::make_unique<Keyboard>(*this)) {
    stage_ = this;
    toldOnStage_ = true;
}

Stage::~Stage() = default;

void Stage::onMade() { Frames::last().add({this, &Stage::frame}); }

void Stage::frame() {
    pointerInput_->refresh();
    keyboard_->refresh();
    redrawSoon();
}

void Stage::open(Ref<Screen> screen) {
    screen_ = std::move(screen);
    changed(false);
    if (screen_) resize(screen_->width(), screen_->height());
}

void Stage::resize(int width, int height) {
    if (width == stageWidth_ && height == stageHeight_) return;
    stageWidth_ = width;
    stageHeight_ = height;
    changed(false);
    dispatch(Event::RESIZE);
}

void Stage::setColor(uint32_t color) {
    if (color == color_) return;
    color_ = color;
    changed(false);
}

DisplayObject* Stage::focus() const { return focus_.get(); }

void Stage::setFocus(DisplayObject* object) {
    if (object && (object == this || object->stage() != this)) object = nullptr;
    // Held by Ref so that both objects outlive the listeners called below.
    Ref<DisplayObject> before = focus_.get(), after = object;
    if (before == object) return;
    focus_ = object;
    if (before) before->dispatch(make<Event>(Event::FOCUS_OUT, true));
    // A FOCUS_OUT listener may have moved the focus elsewhere; this object then gets no FOCUS_IN.
    if (after && focus_.get() == object) after->dispatch(make<Event>(Event::FOCUS_IN, true));
}

void Stage::dropLostFocus() {
    if (focus_ && !focus_->stage()) setFocus(nullptr);
}

DisplayObject* Stage::objectAt(Point point, const DisplayObject* except) {
    DisplayObject* object = findHit(point, except).taker;
    return object == this ? nullptr : object;
}

}  // namespace stage
