#pragma once

namespace game {
class AniMap;
}

namespace mv {

// The door that a floating scene was slides open.
class DoorOpen_s16 {
public:
    static void show(game::AniMap& map);
};

}  // namespace mv
