#pragma once
#include <span>

namespace game {

// Named by row and column. A point is a row: (x, y, z, 1) times the matrix.
struct Matrix3D {
    Matrix3D() = default;
    // Three or four rows, one after the other; from fewer numbers comes the identity.
    explicit Matrix3D(std::span<const double> n);

    double n11 = 1, n12 = 0, n13 = 0, n14 = 0;
    double n21 = 0, n22 = 1, n23 = 0, n24 = 0;
    double n31 = 0, n32 = 0, n33 = 1, n34 = 0;
    double n41 = 0, n42 = 0, n43 = 0, n44 = 1;
};

// The same for two dimensions.
struct Matrix2D {
    Matrix2D() = default;
    explicit Matrix2D(std::span<const double> n);

    double n11 = 1, n12 = 0, n13 = 0;
    double n21 = 0, n22 = 1, n23 = 0;
    double n31 = 0, n32 = 0, n33 = 1;
};

}  // namespace game
