#pragma once
#include "game/world/thing/LiveObject.h"

namespace game {

// Remembers one life of an object: reads as null once that has ended, even if the object lives again.
class LiveRef {
protected:
    LiveObject* read() const;
    // Remembering the same life again changes nothing, not even the time.
    void store(LiveObject* object);
    void storeIfNullOrExpired(LiveObject* object);

private:
    mutable Weak<LiveObject> object_;  // let go when a reading finds that the life has ended
    mutable int32_t version_ = 0;
    double time_ = 0;  // when it was stored, by the running clock
};

}  // namespace game
