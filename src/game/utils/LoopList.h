#pragma once
#include <vector>

namespace game {

// A list that is searched in rotation: each search goes on behind the item that the one before found.
template <class T>
class LoopList {
public:
    void push(T item) { items_.push_back(std::move(item)); }
    void reset() {
        items_.clear();
        latest_ = none;
    }
    size_t length() const { return items_.size(); }

    // The next item that passes the test; an empty T when none does.
    template <class Test>
    T next(Test&& test) {
        size_t start = latest_ == none ? items_.size() - 1 : latest_;
        for (size_t step = 1; step <= items_.size(); ++step) {
            size_t index = (start + step) % items_.size();
            if (!test(items_[index])) continue;
            latest_ = index;
            return items_[index];
        }
        return T();
    }

private:
    static constexpr size_t none = static_cast<size_t>(-1);
    std::vector<T> items_;
    size_t latest_ = none;
};

}  // namespace game
