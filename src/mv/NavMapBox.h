#pragma once

namespace mv {

// The navigation box, in pixels: the picture for it is made as much smaller as that takes.
struct NavMapBox {
    static constexpr double BOX_WIDTH = 150, BOX_HEIGHT = 150;
};

}  // namespace mv
