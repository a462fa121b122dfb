/*
 * Projects an offset in a figure's space to a distance in pixels on the screen, with one fixed
 * camera matrix for each of five directions. The other three directions use the camera of their
 * mirror image and turn the sign of x. Only the first two columns of a camera enter the result,
 * and the viewport matrix then scales them to pixels.
 */
#include "game/utils/Utils3d.h"

#include <array>
#include <cmath>

#include "game/utils/Matrix3D.h"
#include "stage/base/Error.h"

namespace game {

namespace {
// What the third and fourth columns would give is not needed.
Matrix3D camera(double n11, double n21, double n31, double n41, double n12, double n22, double n32, double n42) {
    // The parameters come column by column, while Matrix3D reads row by row, so they are
    // interleaved here. A new camera has to be entered in the parameters' order.
    return Matrix3D(std::array{n11, n12, 0.0, 0.0, n21, n22, 0.0, 0.0, n31, n32, 1.0, 0.0, n41, n42, 0.0, 1.0});
}

// The cameras that the figures are drawn through, for directions 1 to 5.
const std::array<Matrix3D, 5> cameras = {
    camera(-0.0004185154155599336, 0, -8.420606594005444e-7, 0.0002035307067534917, -4.485463551303689e-7,
           -0.0003541981047396411, 0.00022293354061798669, -0.0013057109607044353),
    camera(-0.00029538495546159454, 0, -0.00029648539629197556, 0.000043047438570531016, -0.00015791991593651464,
           -0.00035420791179008695, 0.00015733377737589646, -0.0012513645805242897),
    camera(7.029374496742315e-7, 0, -0.00041851567235457246, -0.00014263765913854627, -0.00022292434345506872,
           -0.000354203979410233, -3.7442294234049244e-7, -0.0012733128722169412),
    camera(0.00029640373374688556, 0, -0.0002954668995816001, -0.0002448073641925523, -0.00015739925922561115,
           -0.0003541884452191221, -0.00015789832360081524, -0.0013587211155811818),
    camera(0.0004185157127794832, 0, 6.784424360635402e-7, -0.00020358648169534655, 3.614616146205681e-7,
           -0.0003541705629490486, -0.00022297745135621484, -0.0014576077313317869),
};

// Scales by 512 both ways and has no shift, so the results are distances from the middle and not
// positions from a corner.
const Matrix2D viewport(std::array{Utils3d::viewWidth / 2.0, 0.0, 0.0, 0.0, Utils3d::viewHeight / 2.0, 0.0, 0.0, 0.0,
                                   1.0});

// Halves go up.
double rounded(double value) { return std::floor(value + 0.5); }
}  // namespace

void Utils3d::calculateScreenOffset(const Vector3D& offset, int direction, stage::Point& screen) {
    // Refused before the cameras are indexed: the table covers 1 to 5, and mirroring brings only 6
    // to 8 into that range.
    if (direction < 1 || direction > 8) throw stage::Error("there is no direction " + std::to_string(direction));
    bool mirrored = direction > 5;
    // Direction 6 uses camera 4, 7 uses 3 and 8 uses 2; 1 and 5 have no mirrored partner. The
    // final 1 is taken off because the array starts at 0.
    const Matrix3D& m = cameras[(mirrored ? 10 - direction : direction) - 1];
    double x = m.n11 * offset.x + m.n21 * offset.y + m.n31 * offset.z + m.n41;
    double y = m.n12 * offset.x + m.n22 * offset.y + m.n32 * offset.z + m.n42;
    // For the offset (0, 100, 0) in direction 1, y is about -0.0367; times 512 and halved that is
    // -9.4, so the point lies 9 pixels up.
    screen = {rounded(viewport.n11 * x / 2), rounded(viewport.n22 * y / 2)};
    // Turned after rounding, so that mirrored directions lie exactly opposite: 2.5 becomes 3 and
    // then -3, whereas rounding -2.5 would give -2.
    if (mirrored) screen.x = -screen.x;
}

}  // namespace game
