/*
 * Finds parts of a panel by their names and fills, replaces, wires or switches them; some helpers
 * for sizes and positions stand beside these. The functions keep nothing between calls: a part is
 * looked up anew each time, so the names must match those in the art.
 */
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

void fill(const Container& panel, const Value& record,
          std::initializer_list<std::pair<std::string_view, std::string_view>> fields, std::string_view absent) {
    for (const auto& [name, field] : fields) panel.need<TextField>(name)->setText(record[field].str(absent));
}

void fillAttributes(const Container& panel, const Value& record, std::string_view beforeBonus) {
    for (const std::string key : {"ll", "ds", "wx", "tz", "fh", "bj"}) {
        // The bonus to "ll" stands in "ll2", and so on. A bonus of 0 leaves the bare number. As
        // the closing bracket is added here, beforeBonus has to bring the opening one.
        const int64_t bonus = record[key + "2"].integer64();
        const std::string more = bonus ? std::string(beforeBonus) + std::to_string(bonus) + ")" : "";
        fill(panel, {{"txt_" + key, std::to_string(record[key].integer64()) + more}});
    }
}

std::string outOf(const Value& value, const Value& most) { return value.str("0") + "/" + most.str("0"); }

std::string textIn(const Container& panel, std::string_view name) { return panel.need<TextField>(name)->text(); }

void place(Container& panel, std::string_view holder, const Ref<DisplayObject>& object) {
    auto* there = panel.need<DisplayObject>(holder);
    // The holder is still needed for its area, so it is replaced after the object has been fitted
    // to it.
    game::Utils::setObjectAreaWithHolder(object.get(), there, false);
    panel.replace(there, object);
}

Ref<coe::UILoader> placeIcon(Container& panel, std::string_view holder, double border) {
    auto icon = make<coe::UILoader>();
    icon->setScaleContent(true);
    // Without a border the icon takes the holder's place, and the holder leaves the panel.
    if (border == 0) {
        place(panel, holder, icon);
        return icon;
    }
    auto* frame = panel.need<DisplayObject>(holder);
    icon->setPosition(frame->x() + border, frame->y() + border);
    icon->setWidth(frame->width() - 2 * border);
    icon->setHeight(frame->height() - 2 * border);
    // The frame stays, and the icon goes right above it. A frame 50 wide with a border of 4 leaves
    // the icon 42.
    panel.addAt(icon, panel.indexOf(frame) + 1);
    return icon;
}

Ref<coe::TabController> makeTabs(const Container& panel, const std::vector<NamedTab>& tabs,
                                 const Delegate<void(Event&)>& changed) {
    auto controller = make<coe::TabController>();
    for (const NamedTab& tab : tabs) controller->add(panel.need<Clip>(tab.name), tab.content);
    controller->listen(coe::ItemEvent::CLICK, changed);
    return controller;
}

std::vector<NamedTab> numberedTabs(const char* name, int count) {
    std::vector<NamedTab> tabs;
    for (int i = 1; i <= count; ++i) tabs.emplace_back(numbered(name, i));
    return tabs;
}

void enable(const Container& panel, std::string_view button, bool on) {
    auto* clip = panel.need<Clip>(button);
    clip->setTakesPointer(on);
    clip->setInsideTakesPointer(on);
    // The first frame is the look of a button that is on, the last that of one that is off; a clip
    // with a single frame looks the same in both.
    clip->gotoAndStop(on ? 1 : clip->frameCount());
}

void onTap(const Container& panel, std::string_view name, const Delegate<void(Event&)>& callback) {
    auto* control = panel.need<DisplayObject>(name);
    control->setTakesPointer(true);  // texts of the art leave presses to what lies beneath them
    control->listen(core::EventConfig::CLICK, callback);
}

double fitPortrait(coe::UILoader& portrait, double room) {
    // Shrinks but doesn't enlarge: a width of 120 in a room of 60 gives 0.5 on both axes, which
    // keeps the proportions, while a narrower portrait gets 1.
    const double scale = portrait.width() > room ? room / portrait.width() : 1;
    portrait.setScaleX(scale);
    portrait.setScaleY(scale);
    return portrait.height() * scale;
}

void centre(DisplayObject& object, double width, double height) {
    // Cuts off half pixels: a width of 400 on a screen of 801 gives 200, not 200.5.
    object.setPosition(std::trunc((core::GamePort::inst().screenWidth() - width) / 2),
                       std::trunc((core::GamePort::inst().screenHeight() - height) / 2));
}

int barState(double value, double most, int frames) {
    // Written as negations so that NaN ends here too; it also keeps the division below from a
    // zero.
    if (!(most > 0) || !(value > 0)) return 1;
    // 5 of 20 with 9 frames gives 5 * 8 / 20 = 2, so frame 3. The minimum holds values above the
    // most at the last frame, and the cast rounds down, so the last frame isn't reached before the
    // bar is full.
    return 1 + static_cast<int>(std::min(value * (frames - 1) / most, frames - 1.0));
}

}  // namespace ui
