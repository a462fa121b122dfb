#pragma once

namespace game {

// Ways from a start value `b` by the change `c` in the duration `d`; `t` is the time so far.
class UtilsEase {
public:
    // Overshoots and swings out, with amplitude `a` and period `p`.
    static double easeOut(double t, double b, double c, double d, double a = 0, double p = 0);
    // Fast at first, then slower and slower: the part of the way that is done.
    static double expoOut(double t, double d);
    static double easeNone(double t, double b, double c, double d, double = 0, double = 0) { return c * t / d + b; }
};

}  // namespace game
