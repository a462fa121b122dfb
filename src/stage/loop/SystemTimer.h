#pragma once
#include "stage/base/Delegate.h"

namespace stage {

// Calls every so many milliseconds while it runs, and keeps itself and the callback's object alive
// for that time. Late calls are not made up for. On a virtual clock it follows that.
class SystemTimer : public Object {
public:
    SystemTimer(double period, Delegate<void()> callback) : period_(period), callback_(std::move(callback)) {}

    void start();
    void stop();
    bool running() const { return running_; }
    double period() const { return period_; }
    // Takes effect from the next call on.
    void setPeriod(double milliseconds);

    // The moment of the next call of any timer, by Clock::running(); infinite without one.
    static double nextDue();
    // Makes the calls that are due. The loop does so by itself, except on a virtual clock.
    static void fireDue();

private:
    double period_;
    Delegate<void()> callback_;
    Ref<Object> keeper_;
    double due_ = 0;
    bool running_ = false;
};

}  // namespace stage
