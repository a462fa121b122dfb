#pragma once
#include "game/Port.h"

namespace ui {

// Mounts and pets.
struct PetPort : game::Port<PetPort> {
    virtual void toggle(int /*slot*/) {}
    virtual void showMounts() {}
    virtual void showPets() {}
    // The shown details ask the server again.
    virtual void refreshPet() {}
    virtual void refreshMount() {}
};

}  // namespace ui
