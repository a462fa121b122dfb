#pragma once
#include "stage/base/Signal.h"

namespace stage {

// The beat of the display: 24 frames a second, whether or not anything has to be drawn. Everything
// that moves by itself listens on `each`; objects need not be on the stage for it.
class Frames {
public:
    static constexpr int rate = 24;

    // Called on every frame, before the display is drawn.
    static Signal<>& each();
    // Called after that: the display follows what has moved.
    static Signal<>& last();

    // Starts and stops the beat of the running program; the test stage beats by hand.
    static void start();
    static void stop();
    static void beat();
};

}  // namespace stage
