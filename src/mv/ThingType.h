#pragma once

namespace mv {

// The kinds of things, as the server numbers them. In attack messages the target kind SCENE is a cell.
enum ThingType : int { USER = 1, PET = 2, MOUNT = 3, NPC = 4, SCENE = 5, ITEM = 6, GOD = 7, EXIT = 10, OP = 11 };

}  // namespace mv
