#include "stage/motion/Course.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace stage {

namespace ease {
double linear(double t) { return t; }
double quadOut(double t) { return t * (2 - t); }
double quadInOut(double t) { return t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t); }
double expoOut(double t) { return t < 1 ? 1 - std::exp2(-10 * t) : 1; }
double backOut(double t) {
    constexpr double beyond = 1.70158;  // a tenth of the way
    double left = t - 1;
    return 1 + left * left * ((beyond + 1) * left + beyond);
}
}  // namespace ease

Course easedCourse(double from, double to, double seconds, Easing easing) {
    return {[=](double t) { return from + (to - from) * easing(t / seconds); }, seconds, to};
}

namespace {

// A free run slows down so that its velocity falls with the power 1.5 of the time that is left: it
// leaves the finger with the finger's velocity and fades out without a visible stop.
constexpr double power = 2.5;

struct Run {
    double from, velocity, seconds;

    double end() const { return from + velocity * seconds / power; }
    double at(double t) const { return end() - (end() - from) * std::pow(1 - t / seconds, power); }
    double velocityAt(double t) const { return velocity * std::pow(1 - t / seconds, power - 1); }
    double timeOf(double value) const { return seconds * (1 - std::pow((end() - value) / (end() - from), 1 / power)); }
};

// A spring pulls back to the bound, as softly as the time allows but without bouncing. It gives way
// by no more than `farthest`, however hard the throw.
constexpr double softest = 0.5, farthest = 100;

Course spring(double bound, double distance, double velocity, double seconds) {
    seconds = std::min(seconds, softest);
    if (seconds <= 0) return {{}, 0, bound};
    double pull = std::max(10 / seconds, std::abs(velocity) / (std::numbers::e * farthest));
    return {[=](double t) { return bound + (distance + (velocity + pull * distance) * t) * std::exp(-pull * t); },
            seconds, bound};
}

}  // namespace

Course thrownCourse(double from, const Motion::Throw& thrown, double seconds, const Motion::ThrowOptions& options) {
    double velocity = std::isfinite(thrown.velocity) ? thrown.velocity : 0;
    auto within = [&](double value) { return std::max(thrown.min, std::min(value, thrown.max)); };
    Run run{from, velocity, seconds};
    double bound = within(run.end());
    if (bound == run.end()) return {[=](double t) { return run.at(t); }, seconds, bound};

    // Started outside, and not fast enough on the way in, if at all: straight back.
    bool reaches = (bound - from) * (run.end() - bound) >= 0;
    if (!reaches) return spring(bound, from - bound, velocity, std::min(options.overshoot, options.longest));

    if (options.overshoot <= 0) {
        run.seconds = power * (bound - from) / velocity;  // comes to rest right on the bound
        return {[=](double t) { return run.at(t); }, run.seconds, bound};
    }
    double reached = run.timeOf(bound);
    Course back = spring(bound, 0, run.velocityAt(reached), std::min(options.overshoot, options.longest - reached));
    return {[=](double t) { return t < reached ? run.at(t) : back.at(t - reached); }, reached + back.seconds, bound};
}

}  // namespace stage
