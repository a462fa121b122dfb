#pragma once
#include <functional>
#include <memory>
#include <string>

#include "stage/base/Signal.h"

struct uv_loop_s;

namespace stage {

// The outer loop. Frames, timers, network, files, decoders and input come out of it in turn, on one
// thread; results of work done elsewhere arrive as events of their own, never inside the call that
// asked. An error that nobody caught ends at the callback it came from and goes to onError.
class Loop {
public:
    static Loop& inst();

    // Runs until quit(), and then waits for the workers' jobs, whose `done` is not called any more; gives its code.
    int run();
    void quit(int code = 0);

    // Calls after the events in hand, in the order asked.
    void later(std::function<void()> call);

    // Does the job on a worker thread, then calls `done` here. The job must touch no shared object.
    // Dropping or resetting the ticket keeps `done` from being called.
    using Ticket = std::shared_ptr<bool>;
    [[nodiscard]] Ticket work(std::function<void()> job, std::function<void()> done);

    // Runs the call and hands an error that escapes it to onError. Every callback that a C library
    // makes goes through here.
    void guard(const std::function<void()>& call);
    Signal<const std::string&> onError;

    // Handles what is ready now without waiting; the test stage and modal system dialogs use it.
    // `wait` allows so many real milliseconds for something to become ready.
    void poll(int wait = 0);

    uv_loop_s* uv();

private:
    Loop();
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace stage
