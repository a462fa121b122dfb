#pragma once
#include <string>

#include "stage/display/Container.h"

namespace game {

using namespace stage;

// The picture of an item on the ground; the game shows one.
class ItemIcon : public Container {
public:
    // The name of an icon; empty for none.
    virtual void setSrc(const std::string& /*icon*/) {}
};

}  // namespace game
