/*
 * Drives the one shared loop with queued callbacks, and system timers with a virtual clock.
 * Callbacks run inside run(), which returns the number given to quit(). Timers fire in fireDue()
 * once the clock has been advanced.
 */
#include <gtest/gtest.h>

#include "stage/event/EventDispatcher.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"

using namespace stage;

TEST(TheLoop, BringsResultsAfterTheCallThatAsked) {
    std::string order;
    Loop::Ticket kept, dropped;
    Loop::inst().later([&] {
        Loop::inst().later([&] { order += "2"; });
        kept = Loop::inst().work([] {},
                                 [&] {
                                     order += "w";
                                     Loop::inst().quit(7);
                                 });
        dropped = Loop::inst().work([] {}, [&] { order += "never"; });
        // Dropping the ticket here keeps its result from being delivered. `kept` lives outside the
        // callback, so the other result still arrives.
        dropped.reset();
        order += "1";
    });
    EXPECT_EQ(order, "");
    EXPECT_EQ(Loop::inst().run(), 7);
    EXPECT_TRUE(order == "12w" || order == "1w2") << order;
}

TEST(TheLoop, ReportsErrorsOfItsCallbacksAndGoesOn) {
    auto watcher = make<EventDispatcher>();
    std::string reported;
    Loop::inst().onError.add({watcher.get(), "report", [&](const std::string& text) { reported = text; }});
    Loop::inst().later([] { throw Error("broken"); });
    Loop::inst().later([] { Loop::inst().quit(); });
    Loop::inst().run();
    EXPECT_EQ(reported, "broken");
}

TEST(SystemTimers, KeepTheirBeatAndTheirObjects) {
    Clock::makeVirtual();
    int calls = 0;
    auto owner = make<EventDispatcher>();
    Weak<EventDispatcher> watched(owner);
    auto timer = make<SystemTimer>(17, Delegate<void()>(owner.get(), "tick", [&] { ++calls; }));
    timer->start();
    owner = nullptr;
    EXPECT_TRUE(watched);
    Clock::advance(16);
    SystemTimer::fireDue();
    EXPECT_EQ(calls, 0);
    Clock::advance(50);  // 66: three beats late, one call
    SystemTimer::fireDue();
    EXPECT_EQ(calls, 1);
    // Beats stay on multiples of 17: those at 17, 34 and 51 are past, so 68 is next, not 66 + 17 =
    // 83.
    EXPECT_EQ(SystemTimer::nextDue(), 68);
    timer->stop();
    // While it ran, the timer held its delegate's object; stop() lets go of it though the timer
    // itself still exists.
    EXPECT_FALSE(watched);
}
