/*
 * Moves sprites by timed motions and by throws, and compares their positions with values worked
 * out by hand. Time is virtual: beat() advances the clock and then runs one frame, in which
 * motions set their properties and call back. Calls counts those callbacks, and thrown() records a
 * whole throw at one millisecond per frame. The fixture gives each test a virtual clock, a new
 * sprite and new counters. Motion times are in seconds, clock times in milliseconds.
 */
#include "stage/motion/Motion.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "stage/display/Sprite.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"

using namespace stage;

namespace {

constexpr double frame = 1000.0 / Frames::rate;

// The clock has to move first, because the frame places things by the time it finds.
void beat(double milliseconds = frame) {
    Clock::advance(milliseconds);
    Frames::beat();
}

struct Calls : Object {
    int steps = 0, ends = 0;
    Motion::Options options(Easing easing = ease::linear) {
        return {easing, {this, &Calls::onStep}, {this, &Calls::onDone}};
    }
    void onStep() { ++steps; }
    void onDone() { ++ends; }
};

struct Motions : testing::Test {
    void SetUp() override { Clock::makeVirtual(); }
    Ref<Sprite> thing = make<Sprite>();
    Ref<Calls> calls = make<Calls>();
};

// The path of a thrown thing, frame by frame, its start included.
std::vector<double> thrown(double from, Motion::Throw how, Motion::ThrowOptions options = {}) {
    auto thing = make<Sprite>();
    thing->setY(from);
    // Callers give only the numbers of a throw; the path is read from y, so the property is set
    // here.
    how.property = Property::y;
    Motion::startThrow(thing.get(), {how}, options);
    std::vector<double> path{from};
    // The limit ends the loop for a throw that never comes to rest, so that the test fails and
    // doesn't hang.
    while (Motion::running(thing.get()) && path.size() < 2000) {
        // With one millisecond per beat, an index into the path is also the time since the start.
        beat(1);
        path.push_back(thing->y());
    }
    return path;
}

}  // namespace

TEST_F(Motions, ReachTheirValuesExactlyAndStopCosting) {
    Motion::start(thing.get(), 0.1, {{Property::x, 1.0 / 3}, {Property::alpha, 0}}, calls->options());
    EXPECT_EQ(thing->x(), 0);
    // Half of 0.1 seconds: x is halfway to 1/3, and alpha halfway from 1 to 0.
    beat(50);
    EXPECT_NEAR(thing->x(), 1.0 / 6, 1e-9);
    EXPECT_NEAR(thing->alpha(), 0.5, 1e-9);
    EXPECT_EQ(calls->ends, 0);
    // 110 ms lie beyond the end, yet the values must equal the targets exactly and not run past
    // them.
    beat(60);
    EXPECT_EQ(thing->x(), 1.0 / 3);
    EXPECT_EQ(thing->alpha(), 0);
    EXPECT_EQ(calls->steps, 2);
    EXPECT_EQ(calls->ends, 1);
    EXPECT_FALSE(Motion::running(thing.get()));
    EXPECT_TRUE(Frames::each().empty());
}

TEST_F(Motions, WithoutTimeEndAtTheNextFrame) {
    Motion::start(thing.get(), 0, {{Property::y, 7}}, calls->options());
    EXPECT_EQ(thing->y(), 0);
    // The clock stands still here; the frame alone completes a motion of zero length.
    Frames::beat();
    EXPECT_EQ(thing->y(), 7);
    EXPECT_EQ(calls->ends, 1);
}

TEST_F(Motions, ANewerOneTakesAPropertyOver) {
    auto newer = make<Calls>();
    Motion::start(thing.get(), 1, {{Property::x, 100}}, calls->options());
    beat(500);
    Motion::start(thing.get(), 1, {{Property::x, 0}}, newer->options());
    beat(500);
    // The newer motion starts where the older one had brought x, at 50, and is halfway to 0. The
    // older one has lost its only property, so it must never report an end.
    EXPECT_EQ(thing->x(), 25);
    beat(500);
    EXPECT_EQ(calls->ends, 0);
    EXPECT_EQ(newer->ends, 1);

    // One that keeps another property goes on and completes.
    Motion::start(thing.get(), 1, {{Property::x, 100}, {Property::y, 100}}, calls->options());
    Motion::start(thing.get(), 2, {{Property::x, -100}}, newer->options());
    beat(1000);
    // x starts from 0 again and has made half of its two-second way to -100, while y needed only
    // one second.
    EXPECT_EQ(thing->x(), -50);
    EXPECT_EQ(thing->y(), 100);
    EXPECT_EQ(calls->ends, 1);
    EXPECT_FALSE(Motion::running(thing.get(), Property::y));
    EXPECT_TRUE(Motion::running(thing.get(), Property::x));
}

TEST_F(Motions, StopLeavesAndFinishCompletes) {
    auto other = make<Sprite>();
    Motion::start(other.get(), 1, {{Property::x, 100}}, calls->options());
    Motion::start(thing.get(), 1, {{Property::x, 100}}, calls->options());
    Motion::start(thing.get(), 2, {{Property::y, 100}}, calls->options());
    beat(250);
    Motion::stop(thing.get(), Property::x);
    beat(250);
    EXPECT_EQ(thing->x(), 25);
    EXPECT_EQ(calls->ends, 0);
    // x was stopped at 25 and has no motion left to finish. y jumps from 25 to 100 and its end is
    // reported, whereas stop() reports none. The other sprite isn't touched by either call.
    Motion::finish(thing.get());
    EXPECT_EQ(thing->x(), 25);
    EXPECT_EQ(thing->y(), 100);
    EXPECT_EQ(calls->ends, 1);
    EXPECT_EQ(other->x(), 50);
    Motion::stop(other.get());
    beat(1000);
    EXPECT_EQ(other->x(), 50);
    EXPECT_EQ(calls->ends, 1);
}

TEST_F(Motions, MayChangeDuringTheirOwnCalls) {
    struct Restless : Object {
        Ref<Sprite> thing;
        int turns = 0;
        void turn() {
            ++turns;
            // Started from within the end of the motion before it, on the same property. Odd turns
            // lead to 10, even ones to 0.
            Motion::start(thing.get(), 0.1, {{Property::x, turns % 2 ? 10.0 : 0.0}},
                          {ease::linear, {}, {this, &Restless::turn}});
        }
        void halt() { Motion::stop(thing.get()); }
    };
    auto restless = make<Restless>();
    restless->thing = thing;
    restless->turn();
    for (int i = 0; i < 5; ++i) beat(100);
    // One turn by hand and one at the end of each of the five motions.
    EXPECT_EQ(restless->turns, 6);

    // Here the motion is stopped from inside its own step, halfway through, and must not be
    // carried on afterwards.
    Motion::start(thing.get(), 0.1, {{Property::x, 50}}, {ease::linear, {restless.get(), &Restless::halt}, {}});
    beat(50);
    EXPECT_FALSE(Motion::running(thing.get()));
    EXPECT_TRUE(Frames::each().empty());
}

TEST_F(Motions, AnErrorInOneCallHoldsUpNobodyElse) {
    struct Broken : Object {
        void fail() { throw Error("broken"); }
    };
    auto broken = make<Broken>();
    auto other = make<Sprite>();
    Motion::start(thing.get(), 0.1, {{Property::x, 1}}, {ease::linear, {}, {broken.get(), &Broken::fail}});
    Motion::start(other.get(), 0.1, {{Property::x, 1}}, calls->options());
    // Both motions end in this one beat; the error thrown at the end of one must neither keep the
    // other from reporting nor leave its own motion running.
    beat(100);
    EXPECT_EQ(calls->ends, 1);
    EXPECT_FALSE(Motion::running(thing.get()));
}

TEST_F(Motions, KeepTheirObjectWhileTheyRun) {
    size_t before = Object::living();
    // The only reference is a temporary that is gone after this statement, so the motion itself
    // has to keep the sprite until its end.
    Motion::start(make<Sprite>().get(), 0.1, {{Property::x, 1}});
    EXPECT_GT(Object::living(), before);
    beat(100);
    EXPECT_EQ(Object::living(), before);
}

TEST_F(Motions, EasingsStartAndEndInPlace) {
    for (Easing easing : {ease::linear, ease::quadOut, ease::quadInOut, ease::expoOut, ease::backOut}) {
        EXPECT_NEAR(easing(0), 0, 1e-9);
        EXPECT_NEAR(easing(1), 1, 1e-9);
    }
    // This easing runs past its target and comes back, so values above 1 are right on the way.
    EXPECT_GT(ease::backOut(0.7), 1.05);
}

TEST_F(Motions, AThrowLeavesWithItsVelocityAndSlowsDown) {
    constexpr double far = 1e6;
    // Velocity and the time it takes to rest: by the resistance of 300, from 0.3 to 1 second.
    for (auto [velocity, time] : {std::pair(30.0, 300), {-150.0, 500}, {240.0, 800}, {3000.0, 1000}, {-9000.0, 1000}}) {
        // -150 / 300 gives 0.5 seconds. 30 / 300 would be 0.1 and is raised to 0.3; 3000 / 300
        // would be 10 and is cut to 1. The bounds lie too far away to matter.
        auto path = thrown(-500, {.velocity = velocity, .min = -far, .max = far});
        EXPECT_NEAR(static_cast<double>(path.size()) - 1, time, 1);
        EXPECT_NEAR(path[1] - path[0], velocity / 1000, std::abs(velocity) / 1000 * 0.01);
        // No step may be longer than the one before it: a throw only slows down.
        for (size_t i = 2; i < path.size(); ++i)
            ASSERT_LE(std::abs(path[i] - path[i - 1]), std::abs(path[i - 1] - path[i - 2]) + 1e-9) << i;
        EXPECT_LT(std::abs(path.end()[-1] - path.end()[-2]), 0.1);
        // The way has the sign of the velocity and is longer than a tenth of it, so 3000 must
        // carry further than 300.
        EXPECT_GT((path.back() - path.front()) / velocity, 0.1);
    }
}

TEST_F(Motions, AThrowSwingsBackToItsBounds) {
    // `rest` is the exact final place. `beyond` tells whether the path, its start included, leaves
    // the range from -400 to 0.
    struct Case {
        const char* what;
        double from, velocity, rest;
        bool beyond;
    };
    constexpr double infinite = std::numeric_limits<double>::infinity();
    for (auto [what, from, velocity, rest, beyond] : {
             Case{"past the start", -200, 3000, 0, true},
             Case{"past the end", -200, -3000, -400, true},
             Case{"barely past the start", -80, 251, 0, true},
             Case{"an impossible velocity", -200, 1e7, 0, true},
             Case{"no velocity at all", -200, infinite, -200, false},
             Case{"let go beyond the start", 90, 0, 0, true},
             Case{"let go beyond the end, moving out", -450, -500, -400, true},
             Case{"on the bound, moving out", 0, 700, 0, true},
             Case{"slowly back inside", 90, -50, 0, true},
         }) {
        SCOPED_TRACE(what);
        auto path = thrown(from, {.velocity = velocity, .min = -400, .max = 0});
        EXPECT_EQ(path.back(), rest);
        // The start and at most 1001 beats: even a throw that swings back rests after about a
        // second.
        EXPECT_LE(path.size(), 1002u);
        auto [low, high] = std::minmax_element(path.begin(), path.end());
        EXPECT_EQ(*low < -400 || *high > 0, beyond);
        // However great the velocity, the swing stays within 200 of either bound.
        EXPECT_GT(*low, -600);
        EXPECT_LT(*high, 200);
        // The two absurd velocities are held only to the limits above, not to a smooth path.
        if (std::abs(velocity) > 1e5) continue;
        // No sudden turns: the velocity changes by little within a millisecond.
        for (size_t i = 2; i < path.size(); ++i)
            ASSERT_LT(std::abs(path[i] - 2 * path[i - 1] + path[i - 2]), 0.15) << i;
    }
    // Thrown back in with force it runs on inside.
    EXPECT_LT(thrown(90, {.velocity = -600, .min = -400, .max = 0}).back(), -100);
}

TEST_F(Motions, WithoutOvershootAThrowEndsOnTheBound) {
    // At 3 units per millisecond the bound is 200 away, so the throw could reach it after some 67
    // ms. It must stop there without passing it.
    auto path = thrown(-200, {.velocity = 3000, .min = -400, .max = 0}, {.shortest = 0, .overshoot = 0});
    EXPECT_EQ(path.back(), 0);
    EXPECT_LE(*std::max_element(path.begin(), path.end()), 0);
    EXPECT_NEAR(path[1] - path[0], 3, 0.1);
    EXPECT_LT(path.size(), 300u);
}

TEST_F(Motions, AThrowAcrossBothAxesRunsStraight) {
    // Resting by its own velocity, x would take 100 / 300 of a second and y a whole one. Both need
    // one common time, or y would stop being four times x. Step and done are called once for the
    // throw, not once per axis.
    Motion::startThrow(thing.get(), {{Property::x, 100, -1e6, 1e6}, {Property::y, 400, -1e6, 1e6}},
                       {.step = {calls.get(), &Calls::onStep}, .done = {calls.get(), &Calls::onDone}});
    for (int i = 0; i < 24; ++i) {
        beat();
        EXPECT_NEAR(thing->y(), 4 * thing->x(), 1e-9);
    }
    EXPECT_EQ(calls->steps, 24);
    EXPECT_EQ(calls->ends, 1);
}
