#pragma once
#include "game/world/thing/Thing.h"

namespace mv {

using namespace stage;

class Critter;
class TianShenLogic;

// A god that accompanies a player. It is not seen itself: its owner shows it as a TianShenSprite.
class TianShen : public game::Thing {
public:
    // Null for all but the player's own god.
    TianShenLogic* iTianShenLogic = nullptr;

    Critter* owner() const { return owner_; }
    // Called by the owner, who links it.
    void setOwner(Critter* owner) { owner_ = owner; }

    void processFlags() override;

protected:
    void onCreate() override;
    void onDispose() override;

private:
    Critter* owner_ = nullptr;
};

}  // namespace mv
