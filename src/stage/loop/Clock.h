#pragma once
#include <cstdint>

namespace stage {

// The one clock and the one source of chance. Tests make both their own.
class Clock {
public:
    // Milliseconds since 1970, as the device's clock shows them; may jump when the clock is set.
    static double wall();
    // Milliseconds since the program started; never goes back.
    static double running();

    // From now on time stands still but for advance().
    static void makeVirtual(double wallStart = 1.7e12);
    static void advance(double milliseconds);
    static bool isVirtual();
};

class Chance {
public:
    // A uniformly random number from 0 up to, but not including, 1.
    static double next();
    // A uniformly random whole number from `from` to `to`, both included.
    static int32_t between(int32_t from, int32_t to);
    static void seed(uint64_t seed);
};

}  // namespace stage
