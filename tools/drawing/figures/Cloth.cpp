/*
 * Returns a paint that colours a robe by height above the hem and by angle round it, both worked
 * out from the place on the cloth; an unknown pattern leaves the colour as it is.
 */
#include "Bones.h"

namespace drawing {

Model::Paint clothPattern(const HumanLook& look, float length) {
    const std::string kind = look.pattern;
    const Vec trim = look.trim, inner = look.inner, sash = look.sash;
    return [=](const Vec& own, const Vec& color) {
        float turn = std::atan2(own.x, own.y) / (2 * pi), high = length / 2 - own.z;
        if (kind == "waves") {
            // Twelve arcs round the hem, mirrored at turn 0; each crest is 7 high in its middle
            // and 4 at its ends.
            float arc = std::fmod(std::abs(turn) * 12, 1.f) - .5f, crest = 7 - arc * arc * 12;
            return std::abs(high - crest) < .55f ? mix(color, trim, .85f)
                   : high < crest                ? mix(color, inner, .28f)
                                                 : color;
        }
        if (kind == "dots") {
            float row = std::floor(high / 5), across = std::fmod(std::abs(turn) * 13 + row * .5f, 1.f) - .5f,
                  up = high / 5 - row - .5f;
            return across * across * 25 + up * up * 25 < 1.5f ? mix(color, inner, .75f) : color;
        }
        if (kind == "checks") {
            bool a = std::fmod(std::abs(turn) * 12, 1.f) < .32f, b = std::fmod(high / 6, 1.f) < .32f;
            return a || b ? mix(color, a && b ? sash : inner, a && b ? .6f : .3f) : color;
        }
        if (kind == "stripes") return std::fmod(std::abs(turn) * 14, 1.f) < .4f ? mix(color, inner, .45f) : color;
        if (kind == "patches") {
            // Each Vec is turn, height and kind, not a place. At turn .12 and height 10 the first
            // patch gives across 1.2 and up 1: inside its seam. Distances do not wrap at ±.5, so
            // keep patches clear of there.
            for (Vec at : {Vec{.1f, 9, 0}, {-.14f, 5, 1}, {.3f, 13, 1}, {-.34f, 11, 0}}) {
                float across = std::abs(turn - at.x) * 60, up = std::abs(high - at.y);
                if (across > 3 || up > 3) continue;
                return across > 2.3f || up > 2.3f ? mix(color, inner, .8f) : at.z > 0 ? sash : mix(color, inner, .35f);
            }
        }
        return color;
    };
}

}  // namespace drawing
