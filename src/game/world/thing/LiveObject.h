#pragma once
#include "game/Pool.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace game {

// A display object with many lives: taken from the pool, made live by create(), ended by dispose(), which
// gives it back to the pool. Disposal is not destruction: a pointer kept to it stays valid, but may come
// to mean somebody else. Who remembers such an object across ticks does it with a CritterRef or ThingRef.
class LiveObject : public Container, public Pooled {
public:
    // True before the first life, too.
    bool disposed() const { return disposed_; }
    // Of each life its own; 0 while disposed, and for the very first life of the run.
    int32_t version() const { return version_; }
    // For things the server's record itself, not a copy. Never null once created.
    const Ref<Record>& data() const { return data_; }

    virtual void create(const Ref<Record>& data);
    // Safe to call from anywhere, also while the object is calling others, and more than once.
    virtual void dispose();

    // A holder keeps a disposed object out of the pool, so that it does not turn into another one.
    virtual void addRef();
    virtual void releaseRef();

protected:
    LiveObject() = default;

    // Each life begins and ends here. onCreate() must set all that an earlier life may have left.
    virtual void onCreate() {}
    virtual void onDispose() {}

private:
    void letGo();

    bool disposed_ = true;
    int32_t version_ = 0;
    Ref<Record> data_;
    int holders_ = 0;
    Ref<LiveObject> held_;  // itself, while it has holders
};

}  // namespace game
