/*
 * Builds and fills one row of a table. onMade() adds a background sheet and then a sprite with a
 * cell for each column the owning GridView has at that time. cell() finds a cell by column and
 * kind, and the setters act on what it gives. Cells share their index with the owner's iColumns,
 * so the two lists must keep the same order. Rows are used again for other data, which is why
 * setEnabled() empties a row that goes off.
 */
#include "coe/GridItem.h"

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/GridView.h"

namespace coe {

void GridItem::onMade() {
    iBackground = CoeAssets::createObject("表格行");
    iBackground->setHeight(iOwner.itemHeight());
    iBackground->setTakesPointer(false);
    add(iBackground);
    cells_ = make<Sprite>();
    cells_->setTakesPointer(false);
    add(cells_);
    for (const GridColumn& column : iOwner.iColumns) addCell(column);
    placeCells();
}

void GridItem::addCell(const GridColumn& column) {
    const GridColumnOptions& options = column.options;
    Ref<DisplayObject> cell;
    if (column.complex) {
        auto view = make<UILoader>();
        view->setHorizontalAlign(column.align);
        view->setVerticalAlign(UILoader::VerticalAlign::middle);
        view->setWidth(column.width);
        view->setHeight(iOwner.itemHeight());
        view->setShrinkContent(true);
        view->setTakesPointer(false);
        view->setInsideTakesPointer(false);
        cell = view;
    } else {
        auto text = make<Label>(options.size ? options.size : CoeConfig::SMALL_FONT_SIZE,
                                options.color ? options.color : CoeConfig::GRID_TEXT_COLOR, column.align);
        text->setDefaultFormat({.underline = options.underline});
        text->setFilters(iOwner.getUserData<Filters>(CoeConfig::OPT_TEXT_FILTERS).value_or(Filters()));
        text->setWidth(column.width - 4);
        text->centerIn(iOwner.itemHeight());
        cell = text;
    }
    cell->setName(options.id);
    iColumnObjects.push_back(cell);
    cells_->add(cell);
}

void GridItem::placeCells() {
    // A hidden column takes no room: with widths 50, 30 and 40 and the second hidden, the first
    // cell is at 2 and the third at 53.
    int x = 2;
    for (size_t i = 0; i < iColumnObjects.size(); ++i) {
        const GridColumn& column = iOwner.iColumns[i];
        iColumnObjects[i]->setVisible(column.visible);
        iColumnObjects[i]->setX(x);
        if (column.visible) x += column.width + 1;
    }
    // The width of the last text depends on its x, so it is worked out again after the cells have
    // moved.
    stretchLast();
}

// The last text reaches to the end of the row.
void GridItem::stretchLast() {
    if (iColumnObjects.empty()) return;
    // In a row 200 wide a text at 53 gets 145, which leaves 2 free at the right.
    if (auto* text = dynamic_cast<Label*>(iColumnObjects.back().get()))
        text->setWidth(iBackground->width() - text->x() - 2);
}

void GridItem::setWidth(double width) {
    iBackground->setWidth(width);
    stretchLast();
}

template <class T>
T* GridItem::cell(const Column& column) const {
    int index = iOwner.indexOf(column);
    // The owner may have a column that was added after this row was made and has no cell here.
    // indexOf() also lets a negative index through, so both ends are tested.
    bool there = index >= 0 && index < static_cast<int>(iColumnObjects.size());
    return there ? dynamic_cast<T*>(iColumnObjects[index].get()) : nullptr;
}

void GridItem::setText(const Column& column, const std::string& text) {
    if (auto* label = cell<Label>(column)) label->show(text);
}

void GridItem::setHtmlText(const Column& column, const std::string& markup) {
    if (auto* label = cell<Label>(column)) label->showMarkup(markup);
}

std::string GridItem::getText(const Column& column) const {
    auto* label = cell<Label>(column);
    return label ? label->text() : "";
}

void GridItem::setColor(const Column& column, uint32_t color) {
    if (auto* label = cell<Label>(column)) label->setColor(color);
}

void GridItem::setRowColor(uint32_t color) {
    for (const auto& object : iColumnObjects)
        if (auto* label = dynamic_cast<Label*>(object.get())) label->setColor(color);
}

void GridItem::setIcon(const Column& column, const std::string& id, bool gray) {
    auto* view = cell<UILoader>(column);
    if (!view) return;
    view->setIconSrc(id);
    // The filters are set in both cases, since the cell may still be gray from an earlier icon.
    view->setFilters(gray ? Filters{CoeConfig::GRAY_FILTER} : Filters{});
}

void GridItem::setObject(const Column& column, const Ref<DisplayObject>& object) {
    if (auto* view = cell<UILoader>(column)) view->setSrc(object);
}

DisplayObject* GridItem::getObject(const Column& column) const {
    auto* view = cell<UILoader>(column);
    return view ? view->content() : nullptr;
}

void GridItem::clear() {
    for (const auto& object : iColumnObjects) {
        if (auto* label = dynamic_cast<Label*>(object.get())) label->show("");
        if (auto* view = dynamic_cast<UILoader*>(object.get())) {
            view->clear();
            view->setFilters({});
        }
    }
}

void GridItem::setEnabled(bool enabled) {
    // Whose row it becomes next may have nothing to say in some column.
    if (!enabled) clear();
    // Hiding the sprite around the cells leaves their own visible flags to placeCells(), so hidden
    // columns stay hidden when the row is enabled again.
    cells_->setVisible(enabled);
    setTakesPointer(enabled);
    setInsideTakesPointer(enabled);
}

}  // namespace coe
