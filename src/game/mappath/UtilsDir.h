#pragma once
#include "game/utils/Cell.h"
#include "stage/display/Geometry.h"

namespace game {

// The eight directions in which things face and walk: 1 is up on the screen, then clockwise to 8; 0 is
// none. Angles are whole degrees, 0 up, 90 right, -90 left, 180 down. The grid's axes run diagonally
// over the screen: up is the step (-1, -1) from cell to cell.
class UtilsDir {
public:
    static int getDirOfDeg(int angle);
    // The angle at which art is drawn for a direction; from 0 to 360.
    static int getDegOfDir(int direction);
    static int getAngle(stage::Point from, stage::Point to);

    static int getDirectionOfTwoPoints(stage::Point from, stage::Point to);
    static int getDirectionOfTwoCells(Cell from, Cell to);
    // By the signs of the differences alone; 2 for the same cell.
    static int getDirectionOfNearbyCells(Cell from, Cell to);

    // The cell so many steps away. Coordinates do not fall below 0.
    static Cell getNearbyCell(Cell cell, int direction, int steps = 1);
    static int getNextDirection(int direction) { return direction % 8 + 1; }
    static int getPrevDirection(int direction) { return direction <= 1 ? 8 : direction - 1; }
    static bool isUpwardDirection(int direction) {
        return direction == 1 || direction == 2 || direction == 7 || direction == 8;
    }
};

}  // namespace game
