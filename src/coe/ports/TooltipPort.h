#pragma once
#include <string>

#include "game/Port.h"
#include "stage/display/DisplayObject.h"

namespace coe {

// The tips of controls: a tap on the object shows the text. An empty text changes nothing.
struct TooltipPort : game::Port<TooltipPort> {
    virtual void mountText(stage::DisplayObject* /*object*/, const std::string& /*text*/) {}
    virtual void unmount(stage::DisplayObject* /*object*/) {}
};

}  // namespace coe
