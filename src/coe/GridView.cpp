/*
 * Keeps a table's columns, captions and rows in step with its size. The first iRowCount entries of
 * iRows carry data; those behind them are fillers that are switched off, and surplus rows wait in
 * iRowPool. Columns come first, since a row makes its cells when it is made. To refill the table,
 * call removeAllRows(), then addRow() for each record, then refresh(), which adds missing fillers
 * and gives the rows their places.
 */
#include "coe/GridView.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "stage/base/Numbers.h"

namespace coe {

GridView::GridView(int options)
    : RowsView("表格背景", !(options & GVS_NO_SELECTION)),
      iOptions(options),
      iItemHeight(CoeConfig::GRID_ITEM_HEIGHT),
      iLineMargin(CoeConfig::GRID_LINE_MARGIN) {}

void GridView::onMade() {
    RowsView::onMade();
    if (!(iOptions & GVS_NO_HEADER)) {
        iHeader = CoeAssets::createObject("表格头");
        iHeader->setHeight(CoeConfig::GRID_HEADER_HEIGHT);
        add(iHeader);
    }
    iScrollPane->setY(headerHeight());
    iScrollPane->setStep(rowStep());
    iScrollPane->setPaddings({.left = 1, .right = 1, .top = 1, .bottom = 1});
    setVisibleRowCount(iVisibleRowCount);
}

double GridView::headerHeight() const { return iHeader ? CoeConfig::GRID_HEADER_HEIGHT : 0; }

void GridView::addColumn(const std::string& name, const std::string& caption, double width, Align align, bool complex,
                         GridColumnOptions options) {
    // pos takes no account of hidden columns: after one of 50 at 0 the next is at 51. A width of
    // -1 takes the rest, in that case 249 of 300, so the table needs its own width before.
    int pos = iColumns.empty() ? 0 : iColumns.back().pos + iColumns.back().width + 1;
    if (width == -1) width = iScrollPane->displayWidth() - pos;
    GridColumn column{name, pos, whole(width), align, complex, std::move(options)};
    if (iHeader) {
        column.caption = make<Label>(CoeConfig::GRID_HEADER_TEXT_SIZE, CoeConfig::GRID_HEADER_TEXT_COLOR, align);
        column.caption->setWidth(column.width);
        column.caption->centerIn(CoeConfig::GRID_HEADER_HEIGHT);
        column.caption->setFilters(CoeConfig::GRID_HEADER_TEXT_FILTERS);
        column.caption->show(caption);
        add(column.caption);
    }
    iColumns.push_back(std::move(column));
    placeCaptions();
}

int GridView::getColumnIndexByName(const std::string& name) const {
    // An empty name skips the loop. It runs from the back, so of columns with the same name the
    // last is found, and i is tested before it is lowered, so 0 is the last index looked at.
    for (size_t i = name.empty() ? 0 : iColumns.size(); i-- > 0;)
        if (iColumns[i].name == name) return static_cast<int>(i);
    return -1;
}

int GridView::indexOf(const Column& column) const {
    // A name goes before an index. A negative index is passed on as it is, so callers test for
    // less than 0 and not for -1.
    int index = column.name.empty() ? column.index : getColumnIndexByName(column.name);
    return index < static_cast<int>(iColumns.size()) ? index : -1;
}

void GridView::setColumnText(const Column& column, const std::string& caption) {
    int index = indexOf(column);
    if (index >= 0 && iHeader) iColumns[index].caption->show(caption);
}

void GridView::setColumnVisible(const Column& column, bool visible) {
    int index = indexOf(column);
    if (index < 0 || iColumns[index].visible == visible) return;
    iColumns[index].visible = visible;
    placeCaptions();
    for (const auto& row : iRows) row->placeCells();
    // Rows in the pool are moved too, as takeRow() renews their width but not the places of their
    // cells.
    for (const auto& row : iRowPool) row->placeCells();
}

void GridView::placeCaptions() {
    if (!iHeader) return;
    int hidden = 0;
    for (const GridColumn& column : iColumns) {
        column.caption->setVisible(column.visible);
        // Widths 50, 30 and 40 have pos 0, 51 and 82; with the second hidden, 31 is taken off and
        // the third caption goes to 51.
        column.caption->setX(column.pos - hidden);
        if (!column.visible) hidden += column.width + 1;
    }
}

void GridView::setWidth(double width) {
    UISprite::setWidth(width);
    iMyBackground->setWidth(width);
    if (iHeader) iHeader->setWidth(width);
    iScrollPane->setWidth(width);
    setItemWidths();
}

void GridView::setItemWidths() {
    iCurItemWidth = iScrollPane->displayWidth();
    for (const auto& row : iRows) row->setWidth(iCurItemWidth);
}

void GridView::setHeight(double height) {
    UISprite::setHeight(height);
    iMyBackground->setHeight(height);
    iScrollPane->setHeight(height - headerHeight());
    iVisibleRowCount = whole(iScrollPane->displayHeight() / rowStep());
}

void GridView::setVisibleRowCount(int rows) {
    iVisibleRowCount = std::max(0, rows);
    // setHeight() goes the other way, from height to count. Five rows at a step of 20 make 100.5,
    // which divided by 20 is a little above 5 and not below.
    iScrollPane->setDisplayHeight(rowStep() * iVisibleRowCount + 0.5);
    // The base method is called because the table's own would compute the row count anew.
    UISprite::setHeight(iScrollPane->height() + headerHeight());
    iMyBackground->setHeight(height());
}

void GridView::setItemHeight(int pixels) {
    if (pixels == iItemHeight) return;
    iItemHeight = pixels;
    iScrollPane->setStep(rowStep());
    setVisibleRowCount(iVisibleRowCount);
}

void GridView::setLineMargin(int pixels) {
    if (pixels == iLineMargin) return;
    iLineMargin = pixels;
    iScrollPane->setStep(rowStep());
    setVisibleRowCount(iVisibleRowCount);
}

GridItem* GridView::getRow(int index) const { return index >= 0 && index < iRowCount ? iRows[index].get() : nullptr; }

Ref<GridItem> GridView::takeRow() {
    Ref<GridItem> row;
    if (iRowPool.empty()) {
        row = make<GridItem>(*this);
        watch(row.get());
    } else {
        row = std::move(iRowPool.back());
        iRowPool.pop_back();
    }
    // The table may have got another width while the row was away.
    row->setWidth(iScrollPane->displayWidth());
    return row;
}

// One more row at the end, still empty.
void GridView::appendFiller() {
    Ref<GridItem> row = takeRow();
    row->setName(std::to_string(iRows.size()));
    row->setEnabled(false);
    iRows.push_back(row);
    iContent->add(row);
}

GridItem* GridView::addRow() {
    if (iRowCount == static_cast<int>(iRows.size())) appendFiller();
    GridItem* row = iRows[iRowCount].get();
    row->setEnabled(true);
    // The count is raised before selectAgain() runs, so getRow() already finds the row by then.
    selectAgain(iRowCount++);
    return row;
}

void GridView::removeAllRows() {
    rememberSelection();
    for (const auto& row : iRows) row->setEnabled(false);
    // With 20 rows and room for 8, the last 12 go to the pool and 8 stay as fillers, which
    // addRow() then uses first.
    while (static_cast<int>(iRows.size()) > iVisibleRowCount) {
        iContent->remove(iRows.back().get());
        iRowPool.push_back(std::move(iRows.back()));
        iRows.pop_back();
    }
    iRowCount = 0;
}

void GridView::refresh() {
    while (static_cast<int>(iRows.size()) < iVisibleRowCount) appendFiller();
    // addRow() gives a row no place, so this has to follow it. Places and widths are set before
    // the pane is refreshed, and the scroll to the selected row comes last because it needs them.
    for (size_t i = 0; i < iRows.size(); ++i) iRows[i]->setPosition(0, double(i) * rowStep());
    if (iCurItemWidth != iScrollPane->displayWidth()) setItemWidths();
    iScrollPane->refresh();
    showEmptiness();
    if (GridItem* selected = getRow(selectedIndex())) iScrollPane->scrollToView(selected);
}

}  // namespace coe
