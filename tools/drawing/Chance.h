#pragma once
#include <cstdint>

namespace drawing {

// The same numbers in every build, so that the same sources give the same files.
class Chance {
public:
    explicit Chance(uint32_t seed) : state_(seed * 2654435761u + 12345) {}

    float upTo(float limit) { return between(0, limit); }
    float between(float low, float high) { return low + (high - low) * float(next() >> 8) / float(1 << 24); }
    uint32_t next() {
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return state_;
    }

private:
    uint32_t state_;
};

}  // namespace drawing
