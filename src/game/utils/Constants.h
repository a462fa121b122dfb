#pragma once
#include "stage/display/Look.h"

namespace game {

// What texts and unavailable things look like everywhere. The toolkit sets the two sizes for the
// screen class at start, before anything is built.
struct Constants {
    static constexpr const char* DEFAULT_FONT =
        "黑体,Chinese-Hei,DroidSerif,DroidSansFallback,monospace,Arial,Helvetica,";
    static inline int SMALL_FONT_SIZE = 20;
    static inline int LARGE_FONT_SIZE = 22;
    // Makes what it is drawn through gray.
    static constexpr stage::ColorMatrix GRAY_FILTER{{0.3, 0.59, 0.11, 0, 0,  //
                                                     0.3, 0.59, 0.11, 0, 0,  //
                                                     0.3, 0.59, 0.11, 0, 0,  //
                                                     0,   0,    0,    1, 0}};
};

}  // namespace game
