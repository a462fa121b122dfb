#pragma once
#include "game/world/thing/LiveRef.h"

namespace game {

class Thing;

class ThingRef : private LiveRef {
public:
    ThingRef() = default;
    explicit ThingRef(Thing* thing) { setThing(thing); }

    Thing* thing() const;
    void setThing(Thing* thing);
    // Takes another thing only when nothing is remembered, or for more than three seconds.
    void setIfNullOrExpired(Thing* thing);
};

}  // namespace game
