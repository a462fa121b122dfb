#pragma once
#include <algorithm>
#include <vector>

#include "stage/base/Object.h"

namespace stage {

// All objects of Single that there are.
class Singles {
public:
    // Lets go of those that `fits` accepts: who asks for one after that gets a new one. The old ones hear nothing any
    // more, neither events nor timers nor answers, even while something pending still keeps them.
    template <class F>
    static void renew(F&& fits) {
        const auto fitting = std::ranges::stable_partition(made_, [&](const One& one) { return !fits(*one.object); });
        const std::vector<One> old(fitting.begin(), fitting.end());
        made_.erase(fitting.begin(), fitting.end());
        // All, before the first is destroyed and may ask for another.
        for (const One& one : old) one.letGo();
    }

private:
    template <class T>
    friend class Single;
    struct One {
        Ref<Object> object;
        void (*letGo)();
    };
    static inline std::vector<One>& made_ = *new std::vector<One>();
};

// The one object of a class that the whole run shares:
//     class World : public Object, public Single<World> { friend class Single<World>; ... };
// It is set before onMade(), so that what onMade() calls may already ask for it, and is never
// destroyed, unless Singles renews it. Each loadable module has a copy of its own.
template <class T>
class Single {
public:
    static T& inst() {
        if (!inst_) {
            T* made = new T();
            inst_ = made;
            Singles::made_.push_back({made, &Single::letGo});
            static_cast<Object*>(made)->onMade();
        }
        return *inst_;
    }
    static bool exists() { return inst_ != nullptr; }

protected:
    ~Single() = default;

private:
    static void letGo() {
        const Object* old = std::exchange(inst_, nullptr);
        old->life()->object = nullptr;  // for who watches it, callbacks included, it is gone
    }

    static inline T* inst_ = nullptr;
};

}  // namespace stage
