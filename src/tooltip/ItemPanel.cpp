#include "tooltip/ItemPanel.h"

#include <algorithm>

namespace tooltip {

int ItemPanel::qualityTier(const Value& quality) { return std::clamp(quality.integer() / 2, 0, 4); }
void ItemPanel::render(const Value&, const Value&, const Value&, int) {}

}  // namespace tooltip
