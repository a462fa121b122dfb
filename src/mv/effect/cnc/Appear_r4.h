#pragma once

namespace mv {

// The earth god rises out of the ground.
class Appear_r4 {
public:
    static void show();
};

}  // namespace mv
