/*
 * Keeps the rows of a list, lays them out in a column or in flowing lines, and uses them again
 * after clearing. removeAllItems() moves the rows to a pool, addRow() takes them from there or
 * makes new ones, and refresh() gives them their places. Added rows have no proper position until
 * refresh() runs. The prompt for an empty list leaves with the first row and returns with the
 * clearing.
 */
#include "coe/ListView.h"

#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/ListItem.h"

namespace coe {

ListView::ListView(int options)
    : RowsView("列表背景", !(options & LVS_NO_SELECTION)),
      iOptions(options),
      iLineMargin(CoeConfig::LIST_LINE_MARGIN),
      iColumnMargin(CoeConfig::LIST_COLUMN_MARGIN) {
    // addRow() calls through makeItem_, which would otherwise be unset.
    setItemClass<ListItem>();
}

void ListView::onMade() {
    RowsView::onMade();
    iScrollPane->setStep(20);
    iScrollPane->setPaddings({.left = 1, .right = 2, .top = 1, .bottom = 1});

    iEmptyTextField = make<Label>(CoeConfig::LIST_TEXT_SIZE, CoeConfig::LIST_EMPTY_TEXT_COLOR, Align::center);
    iEmptyTextField->setDefaultFormat({.leading = 5});
    iEmptyTextField->setMultiline(true);
    iEmptyTextField->setWraps(true);
    iEmptyTextField->setPosition(10, 20);
    iEmptyTextField->setWidth(50);
    iEmptyTextField->setHeight(CoeConfig::LIST_TEXT_SIZE + 4);
    add(iEmptyTextField);
}

IListItem* ListView::addRow() {
    Ref<IListItem> row;
    if (!iItemPool.empty()) {
        // The pool is used from its back. With rows 0 and 1 stored in reverse, row 0 comes out
        // first and gets index 0 again.
        row = std::move(iItemPool.back());
        iItemPool.pop_back();
    } else {
        row = makeItem_();
        row->create(*this);
        watch(row.get());
    }
    if (oneColumn()) row->setWidth(iScrollPane->displayWidth());
    int index = itemCount();
    row->setName(std::to_string(index));
    iItems.push_back(row);
    iContent->add(row);
    selectAgain(index);
    iEmptyTextField->removeFromParent();
    return row.get();
}

void ListView::removeAllItems() {
    // Has to come before the rows are gone; addRow() calls selectAgain() for each index as the
    // list fills.
    rememberSelection();
    iContent->removeAll();
    // In the same places when it is filled again, so that a finger that is down finds its row.
    iItemPool.insert(iItemPool.end(), iItems.rbegin(), iItems.rend());
    iItems.clear();
    add(iEmptyTextField);
}

void ListView::refresh() {
    if (oneColumn()) {
        // Rows get new widths only when the room has changed. The first time it differs from the
        // initial -1.
        if (iScrollPane->displayWidth() != iCurItemWidth) setItemWidths();
        placeInColumn();
    } else {
        placeInLines();
    }
    iScrollPane->refresh();
    showEmptiness();
    if (IListItem* selected = getItem(selectedIndex())) iScrollPane->scrollToView(selected);
}

void ListView::setItemWidths() {
    iCurItemWidth = iScrollPane->displayWidth();
    for (const auto& row : iItems) row->setWidth(iCurItemWidth);
}

void ListView::placeInColumn() {
    double y = 0;
    for (const auto& row : iItems) {
        // No gap above the first row: heights of 20 with a margin of 2 give 0, 22 and 44.
        if (y != 0) y += iLineMargin;
        row->setPosition(0, y);
        y += row->getHeight();
    }
}

void ListView::placeInLines() {
    double x = 0, y = 0;
    for (const auto& row : iItems) {
        if (x > 0) x += iColumnMargin;
        double width = row->getWidth();
        // With room for 100, a margin of 5 and widths of 40, rows land at 0 and 45; the third
        // would end at 130 and starts a new line. A row that would end exactly at the edge wraps
        // too. The step down uses the height of the row that wraps.
        if (x + width >= iScrollPane->displayWidth()) {
            x = 0;
            y += row->getHeight() + iLineMargin;
        }
        row->setPosition(x, y);
        x += width;
    }
}

void ListView::setWidth(double width) {
    UISprite::setWidth(width);
    iScrollPane->setWidth(width);
    iMyBackground->setWidth(width);
    if (oneColumn()) setItemWidths();
    iEmptyTextField->setWidth(iScrollPane->displayWidth() - 40);
}

void ListView::setHeight(double height) {
    UISprite::setHeight(height);
    iScrollPane->setHeight(height);
    iMyBackground->setHeight(height);
    iEmptyTextField->setHeight(height - 30);
}

void ListView::setDisplayWidth(double width) {
    iScrollPane->setDisplayWidth(width);
    // The pane works out its full width first; setWidth() then brings the list, the background and
    // the rows to it.
    setWidth(iScrollPane->width());
}

void ListView::setDisplayHeight(double height) {
    iScrollPane->setDisplayHeight(height);
    setHeight(iScrollPane->height());
}

}  // namespace coe
