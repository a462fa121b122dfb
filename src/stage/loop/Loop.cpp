#include "stage/loop/Loop.h"

#include <uv.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <vector>

#include "stage/loop/Clock.h"

namespace stage {

struct Loop::Inside {
    uv_loop_t loop;
    uv_async_t wake;  // keeps the loop alive, too
    std::vector<std::function<void()>> calls;
    std::atomic<int> jobs = 0;  // that wait for a worker, or have one
    bool quit = false;
    int code = 0;

    Inside() {
        std::signal(SIGPIPE, SIG_IGN);  // writing to a peer that is gone is an error, not the end
        uv_loop_init(&loop);
        uv_async_init(&loop, &wake, [](uv_async_t* handle) { static_cast<Inside*>(handle->data)->makeCalls(); });
        wake.data = this;
    }

    // What is asked for during these calls waits for the next round.
    void makeCalls() {
        std::vector<std::function<void()>> now;
        std::swap(now, calls);
        for (const auto& call : now) Loop::inst().guard(call);
    }
};

Loop::Loop() : inside_(std::make_unique<Inside>()) {}

Loop& Loop::inst() {
    static Loop& loop = *new Loop();
    return loop;
}

int Loop::run() {
    inside_->quit = false;
    while (!inside_->quit) uv_run(&inside_->loop, UV_RUN_ONCE);
    // The libraries that they use clean up when the process ends.
    while (const int left = inside_->jobs) inside_->jobs.wait(left);
    return inside_->code;
}

void Loop::quit(int code) {
    inside_->quit = true;
    inside_->code = code;
    uv_async_send(&inside_->wake);
}

void Loop::later(std::function<void()> call) {
    inside_->calls.push_back(std::move(call));
    uv_async_send(&inside_->wake);
}

Loop::Ticket Loop::work(std::function<void()> job, std::function<void()> done) {
    struct Work {
        uv_work_t request;
        std::function<void()> job, done;
        std::weak_ptr<bool> ticket;
    };
    auto ticket = std::make_shared<bool>(true);
    auto* work = new Work{{}, std::move(job), std::move(done), ticket};
    work->request.data = work;
    ++inside_->jobs;
    uv_queue_work(
        &inside_->loop, &work->request,
        [](uv_work_t* request) {
            static_cast<Work*>(request->data)->job();
            std::atomic<int>& jobs = Loop::inst().inside_->jobs;
            --jobs;
            jobs.notify_one();
        },
        [](uv_work_t* request, int) {
            std::unique_ptr<Work> ended(static_cast<Work*>(request->data));
            if (ended->ticket.lock()) Loop::inst().guard(ended->done);
        });
    return ticket;
}

void Loop::guard(const std::function<void()>& call) {
    std::string text;
    try {
        return call();
    } catch (const std::exception& error) {
        text = error.what();
    } catch (...) {
        text = "an error without a text";
    }
    if (onError.empty()) std::fprintf(stderr, "%s\n", text.c_str());
    try {
        onError(text);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s (while reporting: %s)\n", error.what(), text.c_str());
    }
}

void Loop::poll(int wait) {
    uv_loop_t* loop = &inside_->loop;
    uv_timer_t limit;  // the loop lets go of it in the last run
    if (wait > 0) {
        uv_timer_init(loop, &limit);
        uv_update_time(loop);  // else the limit may have passed before the wait begins
        // Repeating: it may come due before the waiting begins, which would then never end.
        auto time = static_cast<uint64_t>(wait);
        uv_timer_start(
            &limit, [](uv_timer_t*) {}, time, time);
        uv_run(loop, UV_RUN_ONCE);
        uv_close(reinterpret_cast<uv_handle_t*>(&limit), nullptr);
    }
    uv_run(loop, UV_RUN_NOWAIT);
}

uv_loop_s* Loop::uv() { return &inside_->loop; }

}  // namespace stage
