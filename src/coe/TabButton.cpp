/*
 * Builds a tab from a background clip and a label, and ties the visibility of a content object to
 * whether the tab is selected. The background and label are made in onMade, which has to run
 * before a text is set or the tab is selected.
 */
#include "coe/TabButton.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"

namespace coe {

void TabButton::onMade() {
    setHandCursor(true);
    iBackground = CoeAssets::createObject("分页按钮mobile");
    add(iBackground);
    iLabel = make<Label>(CoeConfig::SMALL_FONT_SIZE, CoeConfig::TAB_TEXT_COLOR);
    iLabel->setFitsText(true);
    iLabel->setPosition(CoeConfig::TAB_TEXT_GAP / 2 + 3, 4);
    iLabel->setFilters(CoeConfig::TAB_TEXT_FILTERS);
    add(iLabel);
}

void TabButton::setText(const std::string& text) {
    iLabel->show(text);
    // The label must show the new text first, as the background is sized from its width.
    iBackground->setWidth(iLabel->width() + CoeConfig::TAB_TEXT_GAP + 3);
}

void TabButton::setTitleObject(const Ref<DisplayObject>& title) {
    // Placed before it is added, so that the title does not count in the tab's own width and
    // height.
    title->setPosition((width() - title->width()) / 2, (height() - title->height()) / 2);
    title->setTakesPointer(false);
    add(title);
}

void TabButton::setRelatedContent(const Ref<DisplayObject>& content) {
    if (iContent) iContent->setVisible(false);
    iContent = content;
    // The new content takes over the tab's present state, so it may be set before or after the tab
    // is selected.
    if (iContent) iContent->setVisible(iSelected);
}

void TabButton::setSelected(bool selected) {
    iSelected = selected;
    if (iContent) iContent->setVisible(selected);
    iBackground->gotoAndStop(selected ? 2 : 1);
    setFilters(selected ? CoeConfig::TAB_BUTTON_FILTERS : Filters{});
}

}  // namespace coe
