#pragma once
#include "stage/display/Sprite.h"

namespace app {

using namespace stage;

// The letterbox: black bars over the scene, and around the game on screens of another shape.
class WideScreen : public Sprite {};

}  // namespace app
