#pragma once
#include <string>

#include "game/Port.h"
#include "stage/display/DisplayObject.h"

namespace core {

// The toolkit's window frames.
struct WinFrameFactoryPort : game::Port<WinFrameFactoryPort> {
    // "full", "right" or "left", for a class of screens such as "_960x640".
    virtual stage::Ref<stage::DisplayObject> create(const std::string& /*style*/, const std::string& /*suffix*/) {
        return {};
    }
};

}  // namespace core
