#pragma once
#include "game/utils/Vector3D.h"
#include "stage/display/Geometry.h"

namespace game {

class Utils3d {
public:
    static constexpr int viewWidth = 1024, viewHeight = 1024;

    // How far from a figure's ground point an offset in its space lies on the screen, in whole pixels,
    // while the figure looks in that direction (1 to 8).
    static void calculateScreenOffset(const Vector3D& offset, int direction, stage::Point& screen);
};

}  // namespace game
