#pragma once
#include "stage/base/Value.h"
#include "stage/display/Look.h"

namespace game {

// How the records of effects say what they look like.

// "add", "multiply" or "screen"; anything else is normal.
stage::Blend blendOf(const stage::Value& name);
// Of four numbers: brightness, contrast, saturation and hue. Without them there is no filter.
stage::Filters colorFilters(const stage::Value& numbers);

}  // namespace game
