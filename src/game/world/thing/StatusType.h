#pragma once

namespace game {

// What creatures and the sprites that they carry tell their listeners.
enum class StatusType {
    DISPOSED = 0,  // while it is disposed, just before its listeners are dropped
    PATH_POS_CHANGED = 1,
    REAL_POS_CHANGED = 2,
    OUTLINE_CHANGED = 3,  // outline and body height were measured anew
    DIRECTION_CHANGED = 4,
    ENTER_VIEW = 5,
    LEAVE_VIEW = 6,
    ENV_CHANGED = 7,
    ACTION_FIRE = 10,  // an attack reached its fire frame, or there is no more waiting for it
    DRAW = 11,         // before each frame that it draws
    DYING = 12,
};

}  // namespace game
