#include "ui/panels.h"

#include <algorithm>

#include "core/EventConfig.h"
#include "stage/text/TextField.h"

namespace ui {

void fill(const Container& panel, std::initializer_list<std::pair<std::string_view, Value>> texts) {
    for (const auto& [name, text] : texts) panel.need<TextField>(name)->setText(text.str());
}

void onTap(const Container& panel, std::string_view name, const Delegate<void(Event&)>& callback) {
    panel.need<DisplayObject>(name)->listen(core::EventConfig::CLICK, callback);
}

int barState(double value, double most, int frames) {
    if (!(most > 0) || !(value > 0)) return 1;
    return 1 + static_cast<int>(std::min(value / most, 1.0) * (frames - 1));
}

}  // namespace ui
