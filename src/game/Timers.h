#pragma once
#include <set>
#include <unordered_map>
#include <variant>

#include "stage/base/Delegate.h"
#include "stage/loop/SystemTimer.h"

namespace game {

using namespace stage;

// The clock of the whole client: nearly every delayed, periodic or per-frame job is an entry of one
// of its two instances. An entry is found by its callback's identity, and keeps the callback's object
// alive for as long as it stands. Idle entries cost nothing on a tick.
class Timers : public Object {
public:
    // Ticks on every frame, 24 times a second. A slow frame counts for up to three ticks, so that
    // delays keep to the clock; an entry still runs at most once a frame.
    static Timers& inst();
    // Ticks every 17 ms, for motion; has the display redrawn at once when an entry ran.
    static Timers& walkSupport();
    // The wall clock at the latest tick of either, in milliseconds; 0 before the first.
    static double time() {
        inst();
        return time_;
    }

    // Calls after `delay` ticks and then every `delay` ticks, `repeat` times in all; 0 is without end.
    // An entry that the same callback already has is replaced.
    void add(double delay, int repeat, const Delegate<void()>& callback);
    // Calls about every second with the whole seconds left; the call with 0 is the last.
    void addCountdown(int seconds, const Delegate<void(int)>& callback);
    void remove(const DelegateId& callback);
    // False already during the last call of an entry.
    bool exists(const DelegateId& callback) const { return entries_.contains(callback); }

    // The ticks in the last full second.
    int fps() const { return fps_; }
    // Milliseconds between the latest tick and the one before, at most 125.
    int interval() const { return interval_; }

    // Ticks by a system timer of that period from now on.
    void setupSystemTimer(int period);

private:
    struct Entry {
        std::variant<Delegate<void()>, Delegate<void(int)>> callback;
        Ref<Object> keeper;
        int delay;
        int repeat;
        double start = 0;  // countdowns only, with the length in seconds
        int total = 0;
        uint64_t made = 0;  // tells an entry from a later one of the same callback
        int64_t due = 0;
        uint64_t order = 0;
    };
    // The entries by the tick at which they are due; those of one tick in the order of their entering.
    struct Due {
        int64_t tick;
        uint64_t order;
        const DelegateId* callback;
        friend bool operator<(const Due& a, const Due& b) {
            return a.tick != b.tick ? a.tick < b.tick : a.order < b.order;
        }
    };

    Timers();
    void onFrame();
    void onTimer();
    int measure();
    bool pass(int steps);
    void put(const DelegateId& callback, Entry entry);
    void schedule(const DelegateId& callback, Entry& entry);
    void fire(const DelegateId& callback, Entry& entry);
    void fireCountdown(DelegateId callback, Entry& entry);

    static inline double time_ = 0;

    std::unordered_map<DelegateId, Entry> entries_;
    std::set<Due> due_;
    int64_t tick_ = 0;
    uint64_t lastOrder_ = 0;

    Ref<SystemTimer> timer_;
    int64_t lastTime_;
    int interval_ = 1, fps_ = 0, ticksCounted_ = 0, timeCounted_ = 0;
};

}  // namespace game
