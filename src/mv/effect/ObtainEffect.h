#pragma once
#include <string>

#include "stage/display/DisplayObject.h"

namespace mv {

using namespace stage;

// The icon of something obtained flies to a button of the main screen.
class ObtainEffect {
public:
    // From a point of the screen; without a target nothing happens.
    static void play(const std::string& icon, Point from, DisplayObject* target);
};

}  // namespace mv
