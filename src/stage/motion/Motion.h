#pragma once
#include <optional>
#include <vector>

#include "stage/base/Delegate.h"
#include "stage/display/DisplayObject.h"

namespace stage {

enum class Property { x, y, alpha, scaleX, scaleY, rotation, width, height };

// From 0 to 1 as time goes from 0 to 1.
using Easing = double (*)(double);
namespace ease {
double linear(double t);
double quadOut(double t);  // the default
double quadInOut(double t);
double expoOut(double t);
double backOut(double t);
}  // namespace ease

// Moves properties of display objects over time. A newer move of a property takes it over from the
// older one; a move that has lost all its properties ends without its completion. Running moves keep
// their object alive, on the stage or off it.
class Motion {
public:
    struct To {
        Property property;
        double value;
    };
    struct Options {
        Easing easing = ease::quadOut;
        Delegate<void()> step = {};  // after each frame's values
        Delegate<void()> done = {};
    };
    // With 0 seconds the values are set, and `done` is called, at the next frame.
    static void start(DisplayObject* object, double seconds, const std::vector<To>& to, const Options& options);
    static void start(DisplayObject* object, double seconds, const std::vector<To>& to) {
        start(object, seconds, to, {});
    }

    // Lets properties run on from a velocity and come to rest within their bounds: they slow down by
    // the resistance, may swing past a bound for as long as the overshoot allows, and return to it.
    struct Throw {
        Property property;
        double velocity;  // a second
        double min, max;
    };
    struct ThrowOptions {
        double resistance = 300;                            // a second each second; more where `longest` asks for it
        double longest = 1, shortest = 0.3, overshoot = 1;  // seconds
        Delegate<void()> step = {};
        Delegate<void()> done = {};
    };
    static void startThrow(DisplayObject* object, const std::vector<Throw>& throws, const ThrowOptions& options);

    static bool running(const DisplayObject* object, std::optional<Property> property = {});
    // Leaves everything where it stands, without completion.
    static void stop(const DisplayObject* object, std::optional<Property> property = {});
    // Jumps to the end of every move, with completion.
    static void finish(const DisplayObject* object);

    // Shows all moves as they are by now. Each frame does; who wants a move to be smoother calls it in between.
    static void advance();
};

}  // namespace stage
