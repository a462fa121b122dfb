#pragma once
#include "game/world/thing/Thing.h"

namespace mv {

using namespace stage;

// A place where the player can do something that the server describes, such as fishing.
class SceneOp : public game::Thing {
public:
    static constexpr int DEFAULT_DEPTH = -8;

    // Sends the operation, after its question or form.
    void fire();
};

}  // namespace mv
