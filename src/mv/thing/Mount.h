#pragma once
#include "game/world/thing/Thing.h"

namespace mv {

using namespace stage;

class Critter;

// A mount that is out. It is not seen itself: its rider shows it as a MountSprite.
class Mount : public game::Thing {
public:
    Critter* owner() const { return owner_; }
    void setOwner(Critter* owner) { owner_ = owner; }

private:
    Critter* owner_ = nullptr;
};

}  // namespace mv
