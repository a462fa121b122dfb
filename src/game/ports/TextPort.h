#pragma once
#include <string>

#include "game/Port.h"

namespace game {

// The table of the client's texts.
struct TextPort : Port<TextPort> {
    virtual std::string text(const std::string& /*key*/) { return {}; }
};

}  // namespace game
