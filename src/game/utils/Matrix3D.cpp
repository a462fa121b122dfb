/*
 * Fills the matrices row by row from one flat run of numbers; from too few, the members keep the
 * identity values of their initializers.
 */
#include "game/utils/Matrix3D.h"

namespace game {

Matrix3D::Matrix3D(std::span<const double> n) {
    if (n.size() < 12) return;
    n11 = n[0], n12 = n[1], n13 = n[2], n14 = n[3];
    n21 = n[4], n22 = n[5], n23 = n[6], n24 = n[7];
    n31 = n[8], n32 = n[9], n33 = n[10], n34 = n[11];
    // With 12 numbers the fourth row stays 0, 0, 0, 1.
    if (n.size() == 16) n41 = n[12], n42 = n[13], n43 = n[14], n44 = n[15];
}

Matrix2D::Matrix2D(std::span<const double> n) {
    if (n.size() < 9) return;
    n11 = n[0], n12 = n[1], n13 = n[2];
    n21 = n[3], n22 = n[4], n23 = n[5];
    n31 = n[6], n32 = n[7], n33 = n[8];
}

}  // namespace game
