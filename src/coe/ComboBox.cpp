/*
 * Joins a background, an arrow, a label and a popup menu into a drop-down box. The values live in
 * one vector, and the menu gets a row for each in the same order, so an index means the same in
 * both. A tap on the background opens the menu; a choice there passes through setSelectedIndex()
 * and is then sent on from the box.
 */
#include "coe/ComboBox.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "core/EventConfig.h"

namespace coe {

void ComboBox::onMade() {
    UISprite::onMade();
    iMyBackground = CoeAssets::createObject("下拉框背景");
    iMyBackground->listen(PointerEvent::PRESS, {this, &ComboBox::onPress});
    iMyBackground->listen(PointerEvent::RELEASE, {this, &ComboBox::onRelease});
    // A finger may leave the box before it lifts, so rolling out also ends the pressed look.
    iMyBackground->listen(PointerEvent::ROLL_OUT, {this, &ComboBox::onRelease});
    iMyBackground->listen(core::EventConfig::CLICK, {this, &ComboBox::onTap});
    add(iMyBackground);

    iArrow = CoeAssets::createObject<DisplayObject>("下拉框箭头mobile");
    iArrow->setY(4);
    iArrow->setTakesPointer(false);
    add(iArrow);

    iTextField = make<Label>(CoeConfig::SMALL_FONT_SIZE, CoeConfig::COMBOBOX_TEXT_COLOR);
    iTextField->setX(3);
    iTextField->centerIn(iMyBackground->height());
    add(iTextField);

    iListMenu = make<PopupMenu>();
    iListMenu->setVisibleItemCount(15);
    iListMenu->listen(ItemEvent::CLICK, {this, &ComboBox::onChoice});

    // Comes last, because setWidth() touches all four parts, the menu included.
    setWidth(iMyBackground->width());
    setHeight(iMyBackground->height());
}

void ComboBox::setWidth(double width) {
    UISprite::setWidth(width);
    iMyBackground->setWidth(width);
    iTextField->setWidth(width - iArrow->width() - 5);
    iArrow->setX(width - iArrow->width());
    iListMenu->setMinItemWidth(width);
}

void ComboBox::setHeight(double height) {
    UISprite::setHeight(height);
    // Reads the old background height, so it must precede the next line. Growing from 30 to 40
    // moves the arrow from 4 to 9.
    iArrow->setY(iArrow->y() + (height - iMyBackground->height()) / 2);
    iMyBackground->setHeight(height);
    iTextField->centerIn(height);
}

void ComboBox::setItems(std::vector<Value> items) {
    iListData = std::move(items);
    iListMenu->clearItems();
    for (const Value& value : iListData) iListMenu->addItem(textOf(value));
    // Needs the new vector in place, since the label's text is taken from it.
    setSelectedIndex(iListData.empty() ? -1 : 0);
}

void ComboBox::setSelectedIndex(int index) {
    iSelectedIndex = index;
    bool there = index >= 0 && index < static_cast<int>(iListData.size());
    iTextField->show(there ? textOf(iListData[index]) : "");
}

void ComboBox::onChoice(ItemEvent& event) {
    // Selects first, so that listeners already find the new index.
    setSelectedIndex(event.index);
    dispatch(event.copy());
}

void ComboBox::setEnabled(bool enabled) {
    setInsideTakesPointer(enabled);
    for (DisplayObject* part : {static_cast<DisplayObject*>(iMyBackground.get()), iArrow.get()})
        part->setFilters(enabled ? Filters{} : Filters{CoeConfig::GRAY_FILTER});
    iTextField->setColor(enabled ? CoeConfig::COMBOBOX_TEXT_COLOR : CoeConfig::COMBOBOX_GRAY_TEXT_COLOR);
}

}  // namespace coe
