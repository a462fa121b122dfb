#include "ui/panels.h"

#include <algorithm>
#include <cmath>

#include "coe/UILoader.h"
#include "core/EventConfig.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "stage/text/TextField.h"

namespace ui {

void fill(const Container& panel, std::initializer_list<std::pair<std::string_view, Value>> texts) {
    for (const auto& [name, text] : texts) panel.need<TextField>(name)->setText(text.str());
}

std::string textIn(const Container& panel, std::string_view name) { return panel.need<TextField>(name)->text(); }

void place(Container& panel, std::string_view holder, const Ref<DisplayObject>& object) {
    auto* there = panel.need<DisplayObject>(holder);
    game::Utils::setObjectAreaWithHolder(object.get(), there, false);
    panel.replace(there, object);
}

void onTap(const Container& panel, std::string_view name, const Delegate<void(Event&)>& callback) {
    panel.need<DisplayObject>(name)->listen(core::EventConfig::CLICK, callback);
}

double fitPortrait(coe::UILoader& portrait, double room) {
    const double scale = portrait.width() > room ? room / portrait.width() : 1;
    portrait.setScaleX(scale);
    portrait.setScaleY(scale);
    return portrait.height() * scale;
}

void centre(DisplayObject& object, double width, double height) {
    object.setPosition(std::trunc((core::GamePort::inst().screenWidth() - width) / 2),
                       std::trunc((core::GamePort::inst().screenHeight() - height) / 2));
}

int barState(double value, double most, int frames) {
    if (!(most > 0) || !(value > 0)) return 1;
    return 1 + static_cast<int>(std::min(value / most, 1.0) * (frames - 1));
}

}  // namespace ui
