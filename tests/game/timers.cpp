/*
 * Tests the scheduler that counts delays in steps of frames, on a virtual clock that the tests
 * move by hand. A frame advances the clock and then beats once, and entries run from that beat
 * into a job that counts its calls. An entry is known by its object together with a method or a
 * name, and adding the same identity again replaces it. The last test drives a second scheduler by
 * a system timer instead of frames.
 */
#include "game/Timers.h"

#include <gtest/gtest.h>

#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"

using namespace game;

namespace {

struct Job : Object {
    int calls = 0;
    std::vector<int> left;
    void run() { ++calls; }
    void count(int seconds) { left.push_back(seconds); }
    // Arms itself anew from inside its only call. The flag tells whether the old entry was still
    // listed then, and it must not be.
    void again() {
        ++calls;
        existed = Timers::inst().exists({this, &Job::again});
        Timers::inst().add(2, 1, {this, &Job::again});
    }
    bool existed = true;
};

void frame(double milliseconds) {
    Clock::advance(milliseconds);
    Frames::beat();
}

struct TheScheduler : testing::Test {
    TheScheduler() {
        Clock::makeVirtual();
        Timers::inst();
        frame(42);
    }
    Ref<Job> job = make<Job>();
};

}  // namespace

TEST_F(TheScheduler, CountsFramesByTheClock) {
    // Frames of a length, and how many of them a delay of 24 ticks takes.
    for (auto [length, frames] : {std::pair(42, 24), {55, 24}, {84, 12}, {500, 8}, {21, 24}, {62, 24}, {63, 12}}) {
        auto counted = make<Job>();
        Timers::inst().add(24, 1, {counted.get(), &Job::run});
        int taken = 0;
        for (; counted->calls == 0 && taken < 100; ++taken) frame(length);
        EXPECT_EQ(taken, frames) << length;
    }
    frame(500);
    EXPECT_EQ(Timers::inst().interval(), 125);
}

TEST_F(TheScheduler, RunsEntriesWithoutADelayOnEveryFrame) {
    auto once = make<Job>();
    Timers::inst().add(0, -1, {job.get(), &Job::run});
    Timers::inst().add(0, 1, {once.get(), &Job::run});
    auto waiting = make<Job>();
    Timers::inst().add(1, 1, {waiting.get(), &Job::run});
    // Their 100 ms are not saved up either: the waiting entry stays where it was.
    for (int i = 0; i < 5; ++i) frame(20);  // worth no step
    EXPECT_EQ(job->calls, 5);
    EXPECT_EQ(once->calls, 1);
    EXPECT_EQ(waiting->calls, 0);
    frame(130);
    EXPECT_EQ(job->calls, 6);
    EXPECT_EQ(waiting->calls, 1);
}

TEST_F(TheScheduler, ReplacesAndRemovesByIdentity) {
    Timers::inst().add(5, 3, {job.get(), &Job::run});
    frame(42);
    Timers::inst().add(5, 1, {job.get(), &Job::run});
    // One frame had passed before the replacement. The old entry would be due on the fourth of
    // these, but the delay began anew.
    for (int i = 0; i < 4; ++i) frame(42);
    EXPECT_EQ(job->calls, 0);
    for (int i = 0; i < 20; ++i) frame(42);
    EXPECT_EQ(job->calls, 1);
    EXPECT_FALSE(Timers::inst().exists({job.get(), &Job::run}));

    Timers::inst().add(1, 0, {job.get(), "named", [&] { job->calls = 100; }});
    // The object is the same, but the method is another identity than the name, so the named entry
    // stays.
    Timers::inst().remove({job.get(), &Job::run});
    EXPECT_TRUE(Timers::inst().exists({job.get(), "named"}));
    Timers::inst().remove({job.get(), "named"});
    frame(42);
    EXPECT_EQ(job->calls, 1);
}

TEST_F(TheScheduler, LetsCallbacksChangeTheEntries) {
    Timers::inst().add(2, 1, {job.get(), &Job::again});
    auto victim = make<Job>();
    auto killer = make<Job>();
    // Both are due on the same frame: the first to run takes the other one away.
    Timers::inst().add(1, 1, {killer.get(), "kill", [&] {
                                  ++killer->calls;
                                  Timers::inst().remove({victim.get(), &Job::run});
                              }});
    Timers::inst().add(1, 0, {victim.get(), &Job::run});
    for (int i = 0; i < 10; ++i) frame(42);
    // Ten frames with a delay of 2 make 5 calls, each of which added the entry for the next.
    EXPECT_EQ(job->calls, 5);
    EXPECT_FALSE(job->existed);
    EXPECT_EQ(killer->calls, 1);
    EXPECT_EQ(victim->calls, 0);
}

TEST_F(TheScheduler, GoesOnAfterAnErrorAndReportsIt) {
    std::string reported;
    Loop::inst().onError.add({job.get(), "report", [&](const std::string& text) { reported = text; }});
    Timers::inst().add(1, 0, {job.get(), "fail", [] { throw Error("broken"); }});
    // This entry comes after the failing one and must still run on both frames.
    Timers::inst().add(1, 0, {job.get(), &Job::run});
    frame(42);
    frame(42);
    EXPECT_EQ(reported, "broken");
    EXPECT_EQ(job->calls, 2);
}

TEST_F(TheScheduler, KeepsObjectsOfItsEntriesAlive) {
    Weak<Job> watched(job);
    Timers::inst().add(3, 1, {job.get(), &Job::run});
    job = nullptr;
    frame(42);
    EXPECT_TRUE(watched);
    // Two steps after the one before complete the delay of 3. The entry ends with this call and
    // lets go of the last reference.
    frame(84);
    EXPECT_FALSE(watched);
}

TEST_F(TheScheduler, CountsDownByTheWallClock) {
    Timers::inst().addCountdown(3, {job.get(), &Job::count});
    // Two frames of 42 ms and one of 41 make 125 ms, so 24 frames are exactly a second and 120 are
    // five. The countdown ends at 0 and ignores the rest.
    for (int i = 0; i < 24 * 5; ++i) frame(i % 3 ? 42 : 41);
    EXPECT_EQ(job->left, (std::vector{2, 1, 0}));

    // Late frames skip a number.
    auto late = make<Job>();
    Timers::inst().addCountdown(3, {late.get(), &Job::count});
    for (int i = 0; i < 100; ++i) frame(200);  // three steps each, eight frames to a call
    // Eight frames are 1.6 seconds. At the first call 1.4 of the 3 seconds are left, which gives
    // 1, and at the second none.
    EXPECT_EQ(late->left, (std::vector{1, 0}));
}

TEST_F(TheScheduler, LetsACountdownArmItselfAgainInItsLastCall) {
    int calls = 0;
    std::function<void(int)> again = [&](int) {
        // The entry must be gone before its last call. If it were removed afterwards, the one
        // added here would go with it.
        if (++calls < 3) Timers::inst().addCountdown(0, {job.get(), "again", again});
    };
    Timers::inst().addCountdown(0, {job.get(), "again", again});
    for (int i = 0; i < 24 * 5; ++i) frame(42);
    EXPECT_EQ(calls, 3);
    EXPECT_FALSE(Timers::inst().exists({job.get(), "again"}));
}

TEST_F(TheScheduler, MovesOnASystemTimerWithoutCatchingUp) {
    Timers::walkSupport().add(3, 0, {job.get(), &Job::run});
    for (int i = 0; i < 9; ++i) {
        // Each firing counts as one step, however late it is: 9 firings with a delay of 3 make 3
        // calls. Below, 306 firings make 102 more.
        Clock::advance(i % 2 ? 17 : 85);
        SystemTimer::fireDue();
    }
    EXPECT_EQ(job->calls, 3);
    Timers::walkSupport().setupSystemTimer(10);
    for (int i = 0; i < 306; ++i) {
        Clock::advance(10);
        SystemTimer::fireDue();
    }
    EXPECT_EQ(job->calls, 3 + 102);
    EXPECT_NEAR(Timers::walkSupport().fps(), 100, 1);
    EXPECT_EQ(Timers::time(), Clock::wall());
}
