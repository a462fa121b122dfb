#pragma once
#include <functional>

#include "stage/motion/Motion.h"

namespace stage {

// The way of one value through time.
struct Course {
    std::function<double(double)> at;  // by seconds since the start, up to `seconds`
    double seconds;
    double end;
};

Course easedCourse(double from, double to, double seconds, Easing easing);
// `seconds` is how long the thrown thing would run if nothing were in its way.
Course thrownCourse(double from, const Motion::Throw& thrown, double seconds, const Motion::ThrowOptions& options);

}  // namespace stage
