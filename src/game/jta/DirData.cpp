/*
 * Fills one direction from another; the list copies references, so both share the same frame
 * objects.
 */
#include "game/jta/DirData.h"

namespace game {

void DirData::copyFrom(const DirData& source) {
    boundsRect = source.boundsRect;
    firePoint = source.firePoint;
    ridingPoint = source.ridingPoint;
    frameList = source.frameList;
    flip = source.flip;
    copy = true;
}

void DirData::flipFrom(const DirData& source) {
    copyFrom(source);
    // The right edge becomes the left one: x 10 and width 30 give -40.
    boundsRect.x = -source.boundsRect.right();
    firePoint.x = -source.firePoint.x;
    ridingPoint.x = -source.ridingPoint.x;
    flip = true;
}

}  // namespace game
