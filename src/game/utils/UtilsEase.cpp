/*
 * Computes eased values from the elapsed time alone, with no state between calls.
 */
#include "game/utils/UtilsEase.h"

#include <cmath>
#include <numbers>

namespace game {

double UtilsEase::easeOut(double t, double b, double c, double d, double a, double p) {
    constexpr double turn = 2 * std::numbers::pi;
    if (t == 0) return b;
    t /= d;
    if (t == 1) return b + c;
    if (p == 0) p = d * 0.3;
    double shift = p / 4;
    // asin(c / a) needs an amplitude at least as large as the change; a smaller one is replaced by
    // the change itself.
    if (a == 0 || a < std::fabs(c))
        a = c;
    else
        shift = p / turn * std::asin(c / a);
    return a * std::pow(2, -10 * t) * std::sin((t * d - shift) * turn / p) + c + b;
}

// The exponential only comes near 1, so the end is set exactly; this also avoids dividing by a
// zero duration.
double UtilsEase::expoOut(double t, double d) { return t >= d ? 1 : 1 - std::exp2(-10 * t / d); }

}  // namespace game
