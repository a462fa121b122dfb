#pragma once
#include "stage/display/Sprite.h"

namespace game {

using namespace stage;

class WorldBase;

// Marks the cell to which the player walks.
class TerminalSign : public Sprite {
public:
    WorldBase* world = nullptr;

    // Whenever the world is given a player.
    virtual void update() {}

protected:
    void onMade() override;  // takes no pointer, then init()
    virtual void init();
};

}  // namespace game
