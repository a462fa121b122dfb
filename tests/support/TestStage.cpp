/*
 * Drives the stage by a virtual clock that moves only when a test asks for it. All passing of time
 * ends in step(), which fires timers and frames in order; until() adds real waiting for files and
 * sockets. Input goes through act(), which polls the loop afterwards. Errors reported by the loop
 * gather in errors, and the call that caused them throws the first one at its end, unless
 * keepErrors is set.
 */
#include "support/TestStage.h"

#include <png.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "stage/input/Keyboard.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"
#include "support/Folders.h"
#include "support/GlancedScreen.h"

namespace test {

using namespace stage;

namespace {
constexpr double frameTime = 1000.0 / Frames::rate;

// Called while the member stage is initialized, which comes before firstBeat_ in the class; so the
// clock is already virtual when firstBeat_ is read from it.
stage::Stage& freshStage() {
    Clock::makeVirtual();
    Chance::seed(1);
    return Stage::inst();
}

std::string nameOf(DisplayObject* object) {
    return object->name().empty() ? "an object" : "\"" + object->name() + "\"";
}
}  // namespace

TestStage::TestStage(int width, int height) : stage(freshStage()), firstBeat_(Clock::running()) {
    Loop::inst().onError.add({&stage, "test errors", [this](const std::string& text) { errors.push_back(text); }});
    if (glances)
        stage.open(make<GlancedScreen>(width, height));
    else
        stage.open(make<MemoryScreen>(width, height));
}

TestStage::~TestStage() {
    // The handler holds this, and the loop lives on after the test.
    Loop::inst().onError.remove({&stage, "test errors", [](const std::string&) {}});
}

void TestStage::advance(double milliseconds) {
    step(Clock::running() + milliseconds);
    failOnErrors();
}

void TestStage::frames(int count) {
    // Counts from the grid of beats, not from now. If beats were 20 ms apart and 50 ms had passed,
    // beats_ would be 2 and frames(1) would end at 60, after only 10 ms.
    step(firstBeat_ + (beats_ + count) * frameTime);
    failOnErrors();
}

// Goes from one due moment to the next, so that everything happens at its own time and in order.
void TestStage::step(double end) {
    Loop::inst().poll();
    while (true) {
        // Multiplied out from the count, so that rounding errors do not add up over many frames.
        double beat = firstBeat_ + (beats_ + 1) * frameTime;
        // With a beat each 20 ms, a timer due at 13 and an end of 50, the clock stops at 13, 20,
        // 40 and 50. A timer that is overdue gives a moment in the past, for which the clock stays
        // put.
        double next = std::min({end, beat, SystemTimer::nextDue()});
        if (next > Clock::running()) Clock::advance(next - Clock::running());
        SystemTimer::fireDue();
        if (beat <= Clock::running()) {
            ++beats_;
            Loop::inst().guard(&Frames::beat);
        }
        Loop::inst().poll();
        // Tested last, so even advance(0) fires what is due.
        if (Clock::running() >= end) return;
    }
}

// The limit is virtual time. Each round polls for up to 2 ms and then advances by five times what
// that took, but by 10 ms at most: a poll of 0.4 ms gives 2 ms, one of 30 ms gives 10.
bool TestStage::until(const std::function<bool()>& condition, double limit) {
    constexpr int wait = 2;
    constexpr double pace = 5;
    double end = Clock::running() + limit;
    while (!condition()) {
        if (Clock::running() >= end) return false;
        auto before = std::chrono::steady_clock::now();
        Loop::inst().poll(wait);
        std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - before;
        // Work that is slow under a sanitizer must not run into the time limits of what it serves.
        advance(pace * std::min<double>(passed.count(), wait));
    }
    return true;
}

void TestStage::act(const std::function<void(PointerInput&)>& action) {
    action(stage.pointerInput());
    Loop::inst().poll();
    failOnErrors();
}

void TestStage::failOnErrors() {
    if (keepErrors || errors.empty()) return;
    std::string text = errors.front();
    // The later errors are dropped with the first, so that they do not fail the next call.
    errors.clear();
    throw Error(text);
}

void TestStage::moveTo(double x, double y) {
    act([&](PointerInput& pointer) { byTouch ? pointer.touchMove(0, {x, y}) : pointer.mouseMove({x, y}); });
}

void TestStage::press(double x, double y) {
    act([&](PointerInput& pointer) { byTouch ? pointer.touchPress(0, {x, y}) : pointer.mousePress({x, y}); });
}

void TestStage::press(DisplayObject* object) {
    Point at = middle(object);
    press(at.x, at.y);
}

void TestStage::release() {
    act([&](PointerInput& pointer) {
        Point at = pointer.position();
        byTouch ? pointer.touchRelease(0, at) : pointer.mouseRelease(at);
    });
}

void TestStage::tap(double x, double y) {
    press(x, y);
    release();
}

void TestStage::tap(DisplayObject* object) {
    press(object);
    release();
}

void TestStage::drag(Point from, Point to, double milliseconds) {
    constexpr double interval = 10;
    press(from.x, from.y);
    // 300 ms make 30 moves and 25 ms make 2 of 12.5 ms each. Below 10 ms one move remains, so that
    // the pointer still reaches its goal before the release.
    int moves = std::max(1, static_cast<int>(milliseconds / interval));
    for (int i = 1; i <= moves; ++i) {
        advance(milliseconds / moves);
        moveTo(from.x + (to.x - from.x) * i / moves, from.y + (to.y - from.y) * i / moves);
    }
    release();
}

void TestStage::rightPress(double x, double y) {
    act([&](PointerInput& pointer) { pointer.rightPress({x, y}); });
}

void TestStage::wheel(double x, double y, double notches) {
    act([&](PointerInput& pointer) { pointer.wheel({x, y}, notches); });
}

void TestStage::key(int code, Modifiers keys) {
    bool letter = code >= 'A' && code <= 'Z', digit = code >= '0' && code <= '9';
    // Without shift, 'A' (65) becomes 'a' (97). Keys other than letters, digits and space carry 0,
    // for no character.
    char32_t character = letter && !keys.shift ? code + 32 : letter || digit || code == key::space ? code : 0;
    act([&](PointerInput&) {
        stage.keyboard().press(code, character, keys);
        stage.keyboard().release(code, character, keys);
    });
}

void TestStage::type(const std::string& text) {
    act([&](PointerInput&) { stage.keyboard().type(text); });
}

// Where a player would put the pointer on the object.
Point TestStage::middle(DisplayObject* object) {
    if (!object) throw Error("there is no object to press");
    if (!object->stage()) throw Error(nameOf(object) + " is not on the stage");
    // Clipped before the middle is taken, so an object that reaches from -100 to 60 is pressed at
    // 30, where it can be seen.
    Rect box = object->boundsIn(&stage).intersection({0, 0, double(stage.stageWidth()), double(stage.stageHeight())});
    if (box.empty()) throw Error(nameOf(object) + " is outside of the stage");
    Point at = {box.x + box.width / 2, box.y + box.height / 2};
    DisplayObject* hit = stage.objectAt(at);
    if (!hit) throw Error(nameOf(object) + " cannot be pressed");
    // A press on a text is one on what it stands on.
    const DisplayObject* pressed = object;
    while (!pressed->takesPointer() && pressed->parent() != &stage) pressed = pressed->parent();
    // What was hit may be a part of the object or a container around it; anything else lies on
    // top.
    if (!hit->isInside(pressed) && !object->isInside(hit))
        throw Error(nameOf(object) + " is covered by " + nameOf(hit));
    return at;
}

Ref<Image> TestStage::picture() {
    if (auto* screen = dynamic_cast<GlancedScreen*>(stage.screen())) {
        screen->look();
        // If the last frame went without pixels, drawing just the changes would leave gaps.
        if (screen->missedLast()) stage.redrawAll();
    }
    stage.draw();
    return stage.screen()->picture();
}

void TestStage::save(const std::string& name) {
    std::filesystem::path folder = std::filesystem::path(test::source()) / "build/screens";
    std::filesystem::create_directories(folder);
    const Ref<Image> shown = picture();
    png_image file{.version = PNG_IMAGE_VERSION,
                   .width = png_uint_32(shown->width()),
                   .height = png_uint_32(shown->height()),
                   .format = PNG_FORMAT_BGRA,
                   .flags = PNG_IMAGE_FLAG_FAST};
    const std::string path = (folder / (name + ".png")).string();
    // libpng counts the stride in components, four for each BGRA pixel.
    if (!png_image_write_to_file(&file, path.c_str(), 0, shown->pixels(), shown->stride() * 4, nullptr))
        throw Error("cannot write " + path + ": " + file.message);
}

}  // namespace test
