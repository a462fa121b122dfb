#pragma once
#include "game/world/thing/Thing.h"

namespace mv {

using namespace stage;

class Critter;

// A mount that is out. It is not seen itself: its rider shows it as a MountSprite.
class Mount : public game::Thing {
public:
    Critter* owner() const { return owner_; }
    // Called by the owner, who links it.
    void setOwner(Critter* owner);

    void processFlags() override;
    void setAttrValue(int code, int value) override;

protected:
    void onCreate() override { owner_ = nullptr; }
    void onDispose() override;

private:
    void setAir(bool air);

    Critter* owner_ = nullptr;
};

}  // namespace mv
