#pragma once
#include <cstdint>

namespace game {

// One cell of a path grid. Its `value` says who may pass:
//     0 free    1 free, what stands there is drawn half transparent    2 no walking, but skills pass
//     3 to 6 neither (up to 13 in the oldest files)    7 outside of the map's picture
struct PathValue {
    static constexpr uint8_t OUTSIDE = 7, OUTSIDE_TAG = 31;
    // The search plans across such a cell whatever its value; walkers stop in front of it.
    static constexpr uint8_t PASSABLE_TAG = 20;

    uint8_t area = 0, realArea = 0;  // regions that skills and walks do not leave
    uint8_t tag = 0;
    uint8_t value = 0;
    uint8_t value2 = 0;  // its own value, while a floating scene lies over it
    // What the cell of a floating scene's grid makes of the ground beneath it.
    uint8_t projectionTag = 0, projectionValue = 0;
    int32_t env = 0;  // the index of the floating scene that lies over it, 0 for none
};

}  // namespace game
