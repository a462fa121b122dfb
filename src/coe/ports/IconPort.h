#pragma once
#include <string>

#include "game/Port.h"

namespace coe {

// Where the pictures of items, skills, creatures and roles are: the game's world knows.
struct IconPort : game::Port<IconPort> {
    // The address of an icon's file, of its large picture when asked; empty when there is none.
    virtual std::string address(const std::string& /*id*/, bool /*big*/) { return {}; }
};

}  // namespace coe
