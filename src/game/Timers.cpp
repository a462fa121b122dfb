/*
 * Turns elapsed time into whole ticks and runs the jobs that have come due. A frame or a system
 * timer calls onFrame or onTimer, measure updates the clocks, and pass advances tick_ and hands
 * the due entries to fire in order. entries_ owns the jobs while due_ only points at its keys, so
 * put, schedule and remove must keep the two in step. The instances share nothing but the static
 * time_.
 */
#include "game/Timers.h"

#include <algorithm>
#include <cmath>

#include "stage/base/Numbers.h"
#include "stage/display/Stage.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"

namespace game {

namespace {
constexpr int longestInterval = 125;
constexpr int mostSteps = 3;
constexpr int frameTime = 42;

int64_t now() { return static_cast<int64_t>(Clock::running()); }
}  // namespace

Timers::Timers() : lastTime_(now()) {}

Timers& Timers::inst() {
    static Timers& timers = []() -> Timers& {
        // The Ref on the heap is never deleted, so the instance outlives the statics that are
        // destroyed at exit.
        auto* made = new Ref<Timers>(new Timers());
        Frames::each().add({made->get(), &Timers::onFrame});
        return **made;
    }();
    return timers;
}

Timers& Timers::walkSupport() {
    static Timers& timers = []() -> Timers& {
        auto* made = new Ref<Timers>(new Timers());
        (*made)->setupSystemTimer(17);
        return **made;
    }();
    return timers;
}

void Timers::setupSystemTimer(int period) {
    // Leaves the frame list first, or the instance would tick from both sources.
    Frames::each().remove({this, &Timers::onFrame});
    if (timer_) timer_->stop();
    timer_ = make<SystemTimer>(period, Delegate<void()>(this, &Timers::onTimer));
    timer_->start();
}

void Timers::add(double delay, int repeat, const Delegate<void()>& callback) {
    put(callback,
        {.callback = callback, .keeper = callback.keeper(), .delay = std::max(0, whole(delay)), .repeat = repeat});
}

void Timers::addCountdown(int seconds, const Delegate<void(int)>& callback) {
    put(callback, {.callback = callback,
                   .keeper = callback.keeper(),
                   .delay = Frames::rate,
                   .repeat = 0,
                   .start = time_ > 0 ? time_ : Clock::wall(),
                   .total = seconds});
}

void Timers::put(const DelegateId& callback, Entry entry) {
    remove(callback);
    // due_ points at the key inside the map's node, which a rehash does not move. The order
    // changes with each scheduling, so made keeps the first one as the entry's identity.
    auto placed = entries_.emplace(callback, std::move(entry)).first;
    schedule(placed->first, placed->second);
    placed->second.made = placed->second.order;
}

void Timers::schedule(const DelegateId& callback, Entry& entry) {
    entry.due = tick_ + entry.delay;
    entry.order = ++lastOrder_;
    due_.insert({entry.due, entry.order, &callback});
}

void Timers::remove(const DelegateId& callback) {
    auto found = entries_.find(callback);
    if (found == entries_.end()) return;
    due_.erase({found->second.due, found->second.order, nullptr});
    // The entry may hold the last reference to an object whose destructor comes back here.
    auto gone = entries_.extract(found);
}

// Measured on a clock that nobody can set back; gives the time since the latest tick.
int Timers::measure() {
    time_ = Clock::wall();
    int64_t current = now();
    // The upper bound keeps the addition to timeCounted_ from overflowing.
    auto interval = static_cast<int>(std::clamp<int64_t>(current - lastTime_, 0, INT32_MAX / 2));
    lastTime_ = current;
    timeCounted_ += interval;
    ++ticksCounted_;
    if (timeCounted_ > 1000) {
        timeCounted_ %= 1000;
        fps_ = std::exchange(ticksCounted_, 0);
    }
    interval_ = std::min(interval, longestInterval);
    return interval;
}

void Timers::onFrame() {
    double frames = static_cast<double>(measure()) / frameTime;
    pass(std::min(whole(frames + 0.5), mostSteps));
}

void Timers::onTimer() {
    measure();
    if (pass(1)) Stage::inst().redrawSoon();
}

bool Timers::pass(int steps) {
    tick_ += steps;
    bool fired = false;
    // What is entered from here on, also by an entry that runs, waits for the next tick.
    for (uint64_t newest = lastOrder_; !due_.empty(); fired = true) {
        Due next = *due_.begin();
        // tick_ has already moved on, so an entry made during the pass sorts behind every older
        // one that is due, and the first order above newest ends the pass. When tick_ goes from 10
        // to 13, an entry with delay 1 runs once and is next due at 14.
        if (next.tick > tick_ || next.order > newest) break;
        due_.erase(due_.begin());
        fire(*next.callback, entries_.find(*next.callback)->second);
    }
    return fired;
}

void Timers::fire(const DelegateId& callback, Entry& entry) {
    const bool gone = std::visit([](const auto& job) { return !job; }, entry.callback);
    if (gone) return remove(callback);  // a single object that was renewed
    // Scheduled before the call, so that the job may remove or replace its own entry. Job and
    // keeper are copied because that destroys the entry.
    schedule(callback, entry);
    if (std::holds_alternative<Delegate<void(int)>>(entry.callback)) return fireCountdown(callback, entry);
    auto job = std::get<Delegate<void()>>(entry.callback);
    Ref<Object> alive = entry.keeper;
    // Gone before its last call, so that the callback may add itself again.
    if (entry.repeat > 0 && --entry.repeat == 0) remove(callback);
    Loop::inst().guard([&] { job(); });
}

// Takes the identity by value, since the job may remove the entry that holds the key.
void Timers::fireCountdown(DelegateId callback, Entry& entry) {
    auto job = std::get<Delegate<void(int)>>(entry.callback);
    uint64_t made = entry.made;
    // With a total of 10, 3000 ms after the start give 7; a late call gives 0, not less.
    int left = std::max(0, whole(entry.total - (time_ - entry.start) / 1000));
    Loop::inst().guard([&] { job(left); });
    auto found = entries_.find(callback);
    // The job may have added the same callback again; that entry has another made and stays.
    if (left == 0 && found != entries_.end() && found->second.made == made) remove(callback);
}

}  // namespace game
