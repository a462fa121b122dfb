/*
 * Turns elapsed time into rising progress values on a repeating timer. adjust() only replaces the
 * estimate, and the next onTimer() works with it; an estimate of 0 makes that tick stop the timer
 * and send the total.
 */
#include "game/zip/SmoothProgress.h"

#include <algorithm>

#include "game/Timers.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Clock.h"

namespace game {

using namespace stage;

void SmoothProgress::start(int seconds, int interval) {
    estimatedSeconds_ = std::max(1, seconds);
    startTime_ = Clock::wall();
    latest_ = 0;
    Timers::inst().add(interval, 0, {this, &SmoothProgress::onTimer});
}

void SmoothProgress::stop() { Timers::inst().remove({this, &SmoothProgress::onTimer}); }

void SmoothProgress::adjust(int percent) {
    if (percent == 0) return;
    // Time is in milliseconds: 50 percent after 20,000 ms gives 20000 / 500 = 40 seconds in all.
    estimatedSeconds_ = percent >= 100 ? 0 : std::max(1, whole((Timers::time() - startTime_) / (10.0 * percent)));
}

void SmoothProgress::onTimer() {
    if (estimatedSeconds_ == 0) {
        stop();
        return send(total);
    }
    int elapsed = whole((Timers::time() - startTime_) / 1000);
    int value = elapsed > estimatedSeconds_ ? 9000 : whole(static_cast<double>(elapsed) / estimatedSeconds_ * total);
    // After a raised estimate or past its end, the value creeps on by 5 a tick, up to 9999.
    if (value <= latest_) value = latest_ + 5;
    value = std::min(value, total - 1);
    if (value != latest_) send(value);
}

void SmoothProgress::send(int value) {
    latest_ = value;
    dispatch(make<ProgressEvent>(value, total));
}

}  // namespace game
