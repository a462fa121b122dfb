#pragma once
#include <string>
#include <string_view>

#include "stage/base/Value.h"

namespace game {

// The way in and out of JSON for everybody.
class JSONrev {
public:
    static std::string encode(const stage::Value& value);
    // Raises a JSONParseError. Keys for which the map holds a text are replaced by it, at every depth.
    // What follows the first value is not read.
    static stage::Value decode(std::string_view text, const stage::Record* keyMap = nullptr);
};

}  // namespace game
