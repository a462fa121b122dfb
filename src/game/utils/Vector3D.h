#pragma once

namespace game {

// In a figure's own space x and z span the ground and y is the height.
struct Vector3D {
    double x = 0, y = 0, z = 0;
};

}  // namespace game
