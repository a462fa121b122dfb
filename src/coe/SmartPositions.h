#pragma once
#include "stage/display/DisplayObject.h"

namespace coe {

using namespace stage;

// Keeps windows and parts of the main screen in their places, whatever the size of the stage. Places
// may be given for the reference screen of CoeConfig.
class SmartPositions {
public:
    // Leaves x, keeps the distance to the right edge, or keeps the middle's share of the width.
    enum Horizontal { HZ_FIX_LEFT, HZ_FIX_RIGHT, HZ_STRETCH };
    enum Vertical { VT_FIX_TOP, VT_FIX_BOTTOM, VT_STRETCH };

    // Takes the place that the object has now; a size of 0 is the object's own. With `reference` that
    // is a place on the reference screen, and the object is moved to the matching one at once.
    static void add(DisplayObject* object, Horizontal horizontal = HZ_STRETCH, Vertical vertical = VT_STRETCH,
                    double width = 0, double height = 0, bool reference = true);
    static void remove(const DisplayObject* object);
    // These do nothing for an object that was not added.
    static void update(DisplayObject* object, double width = 0, double height = 0, bool reference = false);
    static void apply(DisplayObject* object);
    // The place that the object has now is its place on any stage.
    static void fix(DisplayObject* object);
    // To be called when the object's size has changed: what was given for the reference screen is found anew.
    static void resize(DisplayObject* object);
};

}  // namespace coe
