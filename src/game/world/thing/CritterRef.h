#pragma once
#include "game/world/thing/LiveRef.h"

namespace game {

class CritterBase;

class CritterRef : private LiveRef {
public:
    CritterRef() = default;
    explicit CritterRef(CritterBase* critter) { setCritter(critter); }

    CritterBase* critter() const;
    void setCritter(CritterBase* critter);
    // Takes another creature only when none is remembered, or for more than three seconds.
    void setIfNullOrExpired(CritterBase* critter);
};

}  // namespace game
