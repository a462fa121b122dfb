#pragma once

namespace coe {

class Window;

// Puts a window to a place that suits the reference screen alone, see CoeConfig: on all others it stands in the middle.
void placeOnReference(Window& window, double x, double y);

}  // namespace coe
