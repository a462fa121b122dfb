/*
 * Shrinks a font by the ratio of room to text width: 120 to 150 turns size 20 into 16.
 */
#include "coe/fitText.h"

#include <algorithm>
#include <cmath>

namespace coe {

void fitText(stage::TextField& field) {
    constexpr double smallest = .65;
    const double room = field.width() - 2 * stage::TextField::margin;
    if (field.textWidth() > room)
        field.setFormat(
            {.size = std::floor(*field.defaultFormat().size * std::max(smallest, room / field.textWidth()))});
}

}  // namespace coe
