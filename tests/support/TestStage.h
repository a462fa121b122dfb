#pragma once
#include <functional>
#include <string>
#include <vector>

#include "stage/display/Stage.h"
#include "stage/draw/Image.h"
#include "stage/input/KeyEvent.h"
#include "stage/input/PointerInput.h"

namespace test {

// The real display tree, text and events, in memory and on a virtual clock: nothing sleeps, and the
// same script always gives the same picture. A test makes one, puts things on it and acts as a
// player would:
//
//     test::TestStage test;
//     test.stage.add(panel);
//     test.tap(panel->need("btnOk"));
//     test.frames(10);
//     EXPECT_FALSE(panel->stage());
//     test.save("panel");  // build/screens/panel.png
//
// An error that no one caught is thrown out of the call that ran into it.
class TestStage {
public:
    explicit TestStage(int width = 1280, int height = 720);
    // Whether frames may go without pixels when nobody looks at them. Tests want it, benchmarks don't.
    static inline bool glances = false;
    ~TestStage();

    stage::Stage& stage;

    // Time passes: timers, frames and what was put off run in their order.
    void advance(double milliseconds);
    void frames(int count = 1);
    // Lets files, sockets and decoders finish, which need real time; frames go on, five times as fast
    // as the clock on the wall. False when the condition is still unmet after so much virtual time.
    bool until(const std::function<bool()>& condition, double limit = 10000);

    // The pointer: a mouse, or a finger once byTouch is set. Places are those of the stage.
    bool byTouch = false;
    void moveTo(double x, double y);
    void press(double x, double y);
    void press(stage::DisplayObject* object);
    void release();
    void tap(double x, double y);
    // Taps the middle of the object. An error tells when a player could not do that, because the
    // object is hidden, outside of the stage or covered by something else.
    void tap(stage::DisplayObject* object);
    void drag(stage::Point from, stage::Point to, double milliseconds = 300);
    void rightPress(double x, double y);
    void wheel(double x, double y, double notches);

    // A key, pressed and released; see stage::key for those without a character.
    void key(int code, stage::Modifiers keys = {});
    // Text as a keyboard or an input method gives it to what has the focus.
    void type(const std::string& text);

    // What a player sees now; save() writes it to build/screens/NAME.png.
    stage::Ref<stage::Image> picture();
    void save(const std::string& name);

    // For tests that provoke errors: these are then kept here instead of being thrown.
    bool keepErrors = false;
    std::vector<std::string> errors;

private:
    void step(double until);
    void act(const std::function<void(stage::PointerInput&)>& action);
    void failOnErrors();
    stage::Point middle(stage::DisplayObject* object);

    double firstBeat_;
    int beats_ = 0;
};

}  // namespace test
