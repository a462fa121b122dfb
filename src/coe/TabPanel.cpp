/*
 * Stacks tab buttons in a column and keeps at most one of them selected. Each way of adding tabs
 * ends in the private add, which ties the content to the button, listens for taps and lays out the
 * column. The buttons show and hide their contents themselves; the panel only tells them, through
 * select, whether they are selected.
 */
#include "coe/TabPanel.h"

#include <algorithm>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "core/EventConfig.h"
#include "stage/display/Stage.h"

namespace coe {

void TabPanel::onMade() {
    setTakesPointer(false);
    iBackground = CoeAssets::createObject("分类栏背景mobile");
    iBackground->setTakesPointer(false);
    iBackground->setX(CoeConfig::TAB_TEXT_GAP + 3);
    // Named in full because this class's own add, for a tab and its content, hides the inherited
    // one.
    Sprite::add(iBackground);
}

void TabPanel::addTab(const std::string& text, const Ref<DisplayObject>& content) {
    auto tab = make<TabButton>();
    tab->setText(text);
    add(tab, content);
}

void TabPanel::addTabMobile(const Ref<DisplayObject>& title, const Ref<DisplayObject>& content) {
    auto tab = make<TabButton>();
    tab->setTitleObject(title);
    add(tab, content);
}

void TabPanel::create(const List& tabs) {
    for (const Value& tab : tabs) {
        const Value& title = tab.record() ? tab["title"] : tab;
        auto* content = tab["content"].as<DisplayObject>();
        // A title that is a display object becomes a picture tab; any other is shown as text.
        if (auto* picture = title.as<DisplayObject>())
            addTabMobile(picture, content);
        else
            addTab(title.str(), content);
    }
}

void TabPanel::add(const Ref<TabButton>& tab, const Ref<DisplayObject>& content) {
    // The button is not selected yet, so this hides the content; it appears once the tab is
    // selected.
    tab->setRelatedContent(content);
    tab->listen(core::EventConfig::CLICK, {this, &TabPanel::onTap});
    iTabs.push_back(tab);
    Sprite::add(tab);
    layout();
    if (iSelectedIndex == -1) setSelectedIndex(0);
}

DisplayObject* TabPanel::getContent(int index) const {
    return index >= 0 && index < count() ? iTabs[index]->relatedContent() : nullptr;
}

void TabPanel::setContent(int index, const Ref<DisplayObject>& content) { iTabs.at(index)->setRelatedContent(content); }

void TabPanel::setContentVisible(int index, bool visible) {
    if (DisplayObject* content = getContent(index)) content->setVisible(visible);
}

void TabPanel::setText(int index, const std::string& text) { iTabs.at(index)->setText(text); }

void TabPanel::setSelectedIndex(int index) {
    if (index == iSelectedIndex) return;
    select(iSelectedIndex, false);
    iSelectedIndex = index;
    select(iSelectedIndex, true);
}

void TabPanel::select(int index, bool selected) {
    // An index of -1, for no tab, is passed over, so setSelectedIndex can call this for the old
    // and the new index alike.
    if (index >= 0 && index < count()) iTabs[index]->setSelected(selected);
}

void TabPanel::setTabVisible(int index, bool visible) {
    iTabs.at(index)->setVisible(visible);
    layout();
    // Nothing was selected, as when all tabs had been hidden, so the tab that comes back is
    // selected.
    if (visible && iSelectedIndex == -1) return setSelectedIndex(index);
    if (visible || index != iSelectedIndex) return;
    auto next = std::ranges::find_if(iTabs, [](const Ref<TabButton>& tab) { return tab->visible(); });
    // Without a visible tab left the selection becomes -1, which also hides the last content.
    setSelectedIndex(next == iTabs.end() ? -1 : static_cast<int>(next - iTabs.begin()));
}

void TabPanel::layout() {
    constexpr double gap = 4;
    double y = 0;
    for (const Ref<TabButton>& tab : iTabs) {
        // A hidden tab takes no room: with tabs 30 high and the second of three hidden, the third
        // stands at 34 instead of 68.
        if (!tab->visible()) continue;
        tab->setPosition(0, y);
        y += tab->height() + gap;
    }
}

void TabPanel::onTap(PointerEvent& event) {
    auto tapped =
        std::ranges::find_if(iTabs, [&](const Ref<TabButton>& tab) { return tab.get() == event.currentTarget(); });
    if (tapped == iTabs.end()) return;
    setSelectedIndex(static_cast<int>(tapped - iTabs.begin()));
    // Sent after the selection has changed, so that listeners find the new tab and its content in
    // place.
    dispatch(make<ItemEvent>(ItemEvent::CLICK, ItemEvent::Item{iSelectedIndex, "", event.keys, event.onStage}));
    Stage::inst().redrawSoon();
}

}  // namespace coe
