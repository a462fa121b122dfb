#pragma once
#include <string>

#include "game/Port.h"

namespace coe {

// Where pictures are: the game's world knows.
struct IconPort : game::Port<IconPort> {
    // The address of an icon's file, of its large picture when asked; empty when there is none.
    virtual std::string address(const std::string& /*id*/, bool /*big*/) { return {}; }
    // Whether texts may show the picture at an address: people write any, and all who read it would fetch it.
    virtual bool isOurs(const std::string& /*address*/) { return true; }
};

}  // namespace coe
