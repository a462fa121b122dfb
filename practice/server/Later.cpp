/*
 * Starts a system timer whose first tick stops and drops it, then runs the given function once
 * under a Serving guard.
 */
#include "practice/server/Later.h"

#include "practice/server/Serving.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

using namespace stage;

namespace {

struct Later : Object {
    std::function<void()> act;
    Ref<SystemTimer> timer;
    void run() {
        const Serving serving;
        // Dropping the timer below may release the last other hold on this object, in which act
        // lives.
        Ref<Later> alive(this);
        timer->stop();
        timer = nullptr;
        act();
    }
};

}  // namespace

void after(double milliseconds, std::function<void()> act) {
    auto later = make<Later>();
    later->act = std::move(act);
    later->timer = make<SystemTimer>(milliseconds, Delegate<void()>(later.get(), &Later::run));
    later->timer->start();
}

}  // namespace practice
