#pragma once
#include "mv/thing/Critter.h"

namespace mv {

class PetLogic;

// A pet in the scene.
class Pet : public Critter {
public:
    // Null for all but the player's own pet.
    PetLogic* iPetLogic = nullptr;

    Critter* owner() const { return owner_; }
    // Called by the owner, who links it.
    void setOwner(Critter* owner);
    bool isPlayerPet() const override { return owner_ && owner_->isPlayer(); }

    void processFlags() override;
    void updateDisplayName() override;

protected:
    void onCreate() override;
    void onDispose() override;
    void onSendPathRequest(const std::vector<game::Cell>& cells) override;

private:
    Critter* owner_ = nullptr;
};

}  // namespace mv
