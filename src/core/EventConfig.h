#pragma once
#include "stage/input/PointerEvent.h"

namespace core {

// The one tap event that every control listens to. A finger and a mouse tap alike here, so the name is
// the same on every system.
class EventConfig {
public:
    static inline const stage::Name& CLICK = stage::PointerEvent::CLICK;
};

}  // namespace core
