#pragma once
#include <unordered_map>

#include "stage/base/Object.h"

namespace coe {

using namespace stage;

// Things known about objects that it does not keep alive; what belongs to one that is gone drops out.
template <class T>
class WeakMap {
public:
    T* find(const Object* key) {
        auto found = entries_.find(key->serial());
        return found == entries_.end() ? nullptr : &found->second.value;
    }
    T& set(Object* key, T value) {
        if (entries_.size() >= tidyAt_) tidy();
        return entries_.insert_or_assign(key->serial(), Entry{key, std::move(value)}).first->second.value;
    }
    void erase(const Object* key) { entries_.erase(key->serial()); }
    size_t size() const { return entries_.size(); }

private:
    struct Entry {
        Weak<Object> key;
        T value;
    };
    void tidy() {
        std::erase_if(entries_, [](const auto& entry) { return entry.second.key.expired(); });
        tidyAt_ = 2 * entries_.size() + 16;
    }

    std::unordered_map<uint64_t, Entry> entries_;  // by serial numbers, which are never used again
    size_t tidyAt_ = 16;
};

}  // namespace coe
