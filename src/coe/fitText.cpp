#include "coe/fitText.h"

#include <algorithm>

namespace coe {

void fitText(stage::TextField& field) {
    constexpr double smallest = .65;
    const double room = field.width() - 2 * stage::TextField::margin;
    if (field.textWidth() > room)
        field.setFormat({.size = *field.defaultFormat().size * std::max(smallest, room / field.textWidth())});
}

}  // namespace coe
