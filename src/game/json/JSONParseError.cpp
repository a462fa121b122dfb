/*
 * Formats a parse error with an excerpt that starts up to 20 units before it: location 30 shows 10
 * to 60.
 */
#include "game/json/JSONParseError.h"

#include <algorithm>

#include "stage/base/Utf.h"

namespace game {

std::string JSONParseError::toString() const {
    size_t from = static_cast<size_t>(std::max(0, location_ - 20));
    return std::string("description: ") + what() + "\nlocation: " + std::to_string(location_) +
           "\nsource: " + stage::utf::slice(text_, from, from + 50);
}

}  // namespace game
