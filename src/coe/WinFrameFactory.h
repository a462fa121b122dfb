#pragma once
#include <optional>
#include <string>

#include "stage/display/DisplayObject.h"

namespace coe {

using namespace stage;

// Makes the frames of windows. Frames of the same size share their pixels, and their corners stay as
// they are in any size.
class WinFrameFactory {
public:
    // From then on the asset libraries have their panels framed, too.
    static void init();
    // "full", "right", or anything else for the left one; in the layout of the screen class unless
    // another ending is given.
    static Ref<DisplayObject> create(const std::string& style, const std::optional<std::string>& suffix = {});
};

}  // namespace coe
