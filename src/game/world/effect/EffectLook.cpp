/*
 * Translates two fields of an effect's record into display settings: a name into a blend mode, and
 * a list of numbers into one color matrix filter.
 */
#include "game/world/effect/EffectLook.h"

namespace game {

using namespace stage;

Blend blendOf(const Value& name) {
    if (name.view() == "add") return Blend::add;
    if (name.view() == "multiply") return Blend::multiply;
    if (name.view() == "screen") return Blend::screen;
    return Blend::normal;
}

Filters colorFilters(const Value& numbers) {
    if (!numbers.list()) return {};
    ColorMatrix matrix;
    matrix.brightness(numbers[0].num()).contrast(numbers[1].num()).saturation(numbers[2].num()).hue(numbers[3].num());
    return {matrix};
}

}  // namespace game
