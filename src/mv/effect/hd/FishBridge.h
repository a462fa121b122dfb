#pragma once

namespace mv {

// Glowing fish build a bridge; without animation it is there at once.
class FishBridge {
public:
    static void show(bool animated);
};

}  // namespace mv
