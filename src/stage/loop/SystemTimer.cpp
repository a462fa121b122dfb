/*
 * Serves all running timers from one list and a single one-shot libuv alarm, set for the earliest
 * due time. start(), stop() and the end of fireDue() each set it anew. On a virtual clock no alarm
 * is set, and fireDue() has to be called from elsewhere.
 */
#include "stage/loop/SystemTimer.h"

#include <uv.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

namespace stage {

namespace {
// There are few system timers; everything finer runs on schedulers above them.
std::vector<SystemTimer*>& timers() {
    static auto& all = *new std::vector<SystemTimer*>();
    return all;
}

void wakeInTime() {
    if (Clock::isVirtual()) return;
    static uv_timer_t* alarm = [] {
        auto* made = new uv_timer_t;
        uv_timer_init(Loop::inst().uv(), made);
        return made;
    }();
    double due = SystemTimer::nextDue();
    if (std::isinf(due)) {
        uv_timer_stop(alarm);
        return;
    }
    // libuv counts the wait from its cached loop time, which a long callback leaves behind.
    // Rounding up keeps the alarm from coming early: 2.3 ms become 3.
    uv_update_time(Loop::inst().uv());
    auto wait = static_cast<uint64_t>(std::ceil(std::max(0.0, due - Clock::running())));
    uv_timer_start(
        alarm, [](uv_timer_t*) { SystemTimer::fireDue(); }, wait, 0);
}
}  // namespace

void SystemTimer::start() {
    if (running_) return;
    running_ = true;
    keeper_ = callback_.keeper();
    due_ = Clock::running() + period_;
    retain();
    timers().push_back(this);
    wakeInTime();
}

void SystemTimer::stop() {
    if (!running_) return;
    running_ = false;
    std::erase(timers(), this);
    wakeInTime();
    keeper_ = nullptr;
    // Comes last, since it may free the timer.
    release();
}

void SystemTimer::setPeriod(double milliseconds) { period_ = milliseconds; }

double SystemTimer::nextDue() {
    double due = std::numeric_limits<double>::infinity();
    for (const SystemTimer* timer : timers()) due = std::min(due, timer->due_);
    return due;
}

void SystemTimer::fireDue() {
    double now = Clock::running();
    // Counted references in a list of their own, since a call may start, stop or let go of timers.
    std::vector<Ref<SystemTimer>> due;
    for (SystemTimer* timer : timers())
        if (timer->due_ <= now) due.push_back(timer);
    std::stable_sort(due.begin(), due.end(), [](const auto& a, const auto& b) { return a->due_ < b->due_; });
    for (const auto& timer : due) {
        if (!timer->running_) continue;
        // Missed calls are dropped, but the beat is kept.
        double period = std::max(timer->period_, 1.0);
        // Due at 100 with a period of 10 and now 125: 10 * (1 + 2) makes it 130. Set before the
        // call, so that a stop() and start() inside it have the last word.
        timer->due_ += period * (1 + std::floor((now - timer->due_) / period));
        Loop::inst().guard([&] { timer->callback_(); });
    }
    wakeInTime();
}

}  // namespace stage
