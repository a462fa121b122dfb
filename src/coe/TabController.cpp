/*
 * Keeps a list of clips as tabs, of which at most one is selected, and shows the content of that
 * one. Taps, code and the hiding of a tab all change the selection through setSelectedIndex, which
 * switches the old tab off and the new one on. Each tab remembers its first position, from which
 * closeRanks works out all places anew.
 */
#include "coe/TabController.h"

#include <algorithm>

#include "core/EventConfig.h"

namespace coe {

void TabController::add(Clip* tab, DisplayObject* content) {
    tab->setHandCursor(true);
    tab->gotoAndStop(1);
    tab->listen(core::EventConfig::CLICK, {this, &TabController::onTap});
    const bool shared = std::ranges::any_of(tabs_, [&](const Tab& other) { return other.content == content; });
    // A content that an earlier tab has too may be on view for the selected tab, so it is left as
    // it is.
    if (content && !shared) content->setVisible(false);
    // The home position is read before closeRanks can move the clip.
    tabs_.push_back({tab, content, {tab->x(), tab->y()}});
    closeRanks();
    if (selectedIndex_ == -1) setSelectedIndex(0);
}

void TabController::reset() {
    for (Tab& tab : tabs_) tab.clip->unlisten(core::EventConfig::CLICK, {this, &TabController::onTap});
    tabs_.clear();
    selectedIndex_ = -1;
}

DisplayObject* TabController::getContent(int index) const {
    return index >= 0 && index < count() ? tabs_[index].content.get() : nullptr;
}

void TabController::setContent(int index, DisplayObject* content) { tabs_.at(index).content = content; }

void TabController::setSelectedIndex(int index) {
    if (index == selectedIndex_) return;
    // The old tab goes first: if both share a content, it is hidden and then shown again. The
    // other way round it would end up hidden.
    show(selectedIndex_, false);
    selectedIndex_ = index;
    show(selectedIndex_, true);
}

void TabController::show(int index, bool selected) {
    if (index < 0 || index >= count()) return;
    tabs_[index].clip->gotoAndStop(selected ? 3 : 1);
    if (DisplayObject* content = getContent(index)) content->setVisible(selected);
}

void TabController::setTabVisible(int index, bool visible) {
    tabs_.at(index).clip->setVisible(visible);
    closeRanks();
    if (visible || index != selectedIndex_) return;
    auto next = std::ranges::find_if(tabs_, [](const Tab& tab) { return tab.clip->visible(); });
    setSelectedIndex(next == tabs_.end() ? -1 : static_cast<int>(next - tabs_.begin()));
}

void TabController::setAlignRight(bool right) {
    alignRight_ = right;
    closeRanks();
}

// Each hidden tab gives up its step to the next one, seen from the side to which the others move.
void TabController::closeRanks() {
    const int step = alignRight_ ? -1 : 1;
    Point offset;
    for (int i = alignRight_ ? count() - 1 : 0; i >= 0 && i < count(); i += step) {
        const Tab& tab = tabs_[i];
        const int next = i + step;
        if (tab.clip->visible()) {
            const Point place = tab.home - offset;
            tab.clip->setPosition(place.x, place.y);
        } else if (next >= 0 && next < count()) {
            // With homes at 0, 50 and 120 and the first tab hidden, the offset is 50 and the
            // others go to 0 and 70. Aligned right with the middle one hidden, the offset is -50,
            // so the first goes to 50 and the last stays.
            offset = offset + (tabs_[next].home - tab.home);
        }
    }
}

void TabController::onTap(PointerEvent& event) {
    auto tapped = std::ranges::find_if(tabs_, [&](const Tab& tab) { return tab.clip.get() == event.currentTarget(); });
    if (tapped == tabs_.end()) return;
    setSelectedIndex(static_cast<int>(tapped - tabs_.begin()));
    dispatch(make<ItemEvent>(ItemEvent::CLICK, ItemEvent::Item{selectedIndex_, "", event.keys, event.onStage}));
}

}  // namespace coe
