#pragma once
#include <functional>

#include "stage/display/Look.h"
#include "stage/draw/KeptImage.h"

namespace stage {

class MemoryPainter;
class Painter;

// What was composed in memory once and is drawn again until it is forgotten or shown at another
// scale. It has as many pixels as it takes up on its target; of very large things it holds only the
// surroundings of what can be seen.
class Picture {
public:
    // Draws the part of the current coordinates in which `draw` and the filters leave something.
    void paint(Painter& painter, const Rect& box, const Filters& filters,
               const std::function<void(MemoryPainter&)>& draw);
    void forget() { fresh_ = false; }

private:
    Ref<Image> made(const Rect& area, const Filters& filters, const std::function<void(MemoryPainter&)>& draw);

    KeptImage image_;
    Rect area_;  // in pixels from the origin of the coordinates
    double scaleX_ = 0, scaleY_ = 0;
    bool fresh_ = false;
};

}  // namespace stage
