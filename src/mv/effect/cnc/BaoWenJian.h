#pragma once

namespace mv {

// The patterned sword flies into the player's backpack.
class BaoWenJian {
public:
    static void show();
};

}  // namespace mv
