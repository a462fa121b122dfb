#pragma once
#include "stage/base/Object.h"

namespace stage {

// The one object of a class that the whole run shares:
//     class World : public Object, public Single<World> { friend class Single<World>; ... };
// It is set before onMade(), so that what onMade() calls may already ask for it, and is never
// destroyed. Each loadable module has a copy of its own.
template <class T>
class Single {
public:
    static T& inst() {
        if (!inst_) {
            T* made = new T();
            inst_ = made;
            held_ = new Ref<T>(made);
            static_cast<Object*>(made)->onMade();
        }
        return *inst_;
    }
    static bool exists() { return inst_ != nullptr; }

protected:
    ~Single() = default;

private:
    static inline T* inst_ = nullptr;
    static inline Ref<T>* held_ = nullptr;
};

}  // namespace stage
