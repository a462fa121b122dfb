#pragma once

namespace mv {

// The black powder blows up, over the whole screen.
class HeiSeHuoYao {
public:
    static void show();
};

}  // namespace mv
