#pragma once
#include <algorithm>
#include <vector>

#include "stage/base/Delegate.h"

namespace stage {

// A list of callbacks, called in the order in which they were added. Adding one again changes
// nothing. The list may change while it is being called: what was removed is not called any more,
// what was added waits for the next time.
template <class... A>
class Signal {
public:
    void add(const Delegate<void(A...)>& callback) {
        if (!has(callback)) callbacks_.push_back({callback, true});
    }
    void remove(const Delegate<void(A...)>& callback) {
        for (Entry& entry : callbacks_)
            if (entry.listed && entry.callback == callback) entry.listed = false;
        tidy();
    }
    bool has(const Delegate<void(A...)>& callback) const {
        for (const Entry& entry : callbacks_)
            if (entry.listed && entry.callback == callback) return true;
        return false;
    }
    bool empty() const {
        return std::none_of(callbacks_.begin(), callbacks_.end(), [](const Entry& entry) { return entry.listed; });
    }

    void operator()(A... arguments) {
        struct Depth {
            Signal& signal;
            explicit Depth(Signal& owner) : signal(owner) { ++signal.calls_; }
            ~Depth() {
                --signal.calls_;
                signal.tidy();
            }
        } depth(*this);
        for (size_t i = 0, count = callbacks_.size(); i < count; ++i) {
            if (!callbacks_[i].listed) continue;
            Delegate<void(A...)> callback = callbacks_[i].callback;
            if (callback)
                callback(arguments...);
            else
                callbacks_[i].listed = false;
        }
    }

private:
    struct Entry {
        Delegate<void(A...)> callback;
        bool listed;
    };
    void tidy() {
        if (calls_ == 0) std::erase_if(callbacks_, [](const Entry& entry) { return !entry.listed; });
    }
    std::vector<Entry> callbacks_;
    int calls_ = 0;
};

}  // namespace stage
