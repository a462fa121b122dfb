#pragma once
#include <map>
#include <string>

#include "Glow.h"
#include "stage/base/Value.h"

namespace drawing {

// What moves by itself in a scene: water and smoke, light and leaves. All of it is small, has few frames and
// begins again where it ends.
const std::map<std::string, Painter>& ambientPainters();

// Animals that wander about, and plants that sway; false when the kind is none of them.
bool drawLife(const stage::Record& source, const std::string& path);

}  // namespace drawing
