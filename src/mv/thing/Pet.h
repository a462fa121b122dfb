#pragma once
#include "mv/thing/Critter.h"

namespace mv {

class PetLogic;

// A pet in the scene. Its owner links it.
class Pet : public Critter {
public:
    // Null for all but the player's own pet.
    PetLogic* iPetLogic = nullptr;

    Critter* owner() const { return owner_; }
    void setOwner(Critter* owner) { owner_ = owner; }
    bool isPlayerPet() const { return owner_ && owner_->isPlayer(); }

private:
    Critter* owner_ = nullptr;
};

}  // namespace mv
