/*
 * Shows a grid of item cells and turns taps, double taps and presses on them into item events and
 * drags. Both create functions reduce to a list of points, from which createOnPositions() builds
 * first the backgrounds and then the images. A cell's index is its place in cells_ and also the
 * name of its image, from which the pointer handlers read it back. With a scroll pane the cells
 * live in container_, and whole rows are taken out or put back as the number of rows in use
 * changes.
 */
#include "tooltip/CellSprite.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/ItemEvent.h"
#include "coe/Label.h"
#include "coe/ScrollPane.h"
#include "coe/UILoader.h"
#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "game/world/JtSprite.h"

namespace tooltip {

using coe::CoeConfig;
using coe::ItemEvent;

CellSprite::CellSprite(int options)
    : options_(options), gridSize_(CoeConfig::CELL_SPRITE_WIDTH), imageSize_(CoeConfig::CELL_SPRITE_IMAGE_WIDTH) {}

CellSprite::~CellSprite() = default;

void CellSprite::onMade() {
    Sprite::onMade();
    setTakesPointer(false);
    listen(Event::ADDED_TO_STAGE, {this, &CellSprite::onStageChanged});
    listen(Event::REMOVED_FROM_STAGE, {this, &CellSprite::onStageChanged});
}

// To be called before the cells are created: existing ones keep their size, while
// getCellUnderPoint() reckons with the new one at once.
void CellSprite::setGridScale(double factor) {
    gridSize_ = static_cast<int>(CoeConfig::CELL_SPRITE_WIDTH * factor);
    imageSize_ = static_cast<int>(CoeConfig::CELL_SPRITE_IMAGE_WIDTH * factor);
}

void CellSprite::create(int rows, int columns, double gapX, double gapY, const Filters& filters) {
    constexpr double gap = 1.5;
    std::vector<Point> points;
    // Row by row, as createOnPositions() expects. With cells of 40 and no further gap, column 2
    // starts at 2 * 41.5 = 83.
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            points.push_back({column * (gridSize_ + gap + gapX), row * (gridSize_ + gap + gapY)});
    createOnPositions(points, filters);
}

void CellSprite::createFromAssets(const Container& clip, const std::string& prefix, int first, int last,
                                  const Filters& filters) {
    // The clip lends just the positions of its children, from first to last inclusive; a last
    // below first creates nothing.
    std::vector<Point> points;
    for (int i = first; i <= last; ++i) {
        auto* holder = clip.need<DisplayObject>(prefix + std::to_string(i));
        points.push_back({holder->x(), holder->y()});
    }
    createOnPositions(points, filters);
}

void CellSprite::createOnPositions(const std::vector<Point>& points, const Filters& filters) {
    if (points.empty()) return;
    if (has(CSS_SCROLLABLE)) {
        container_ = make<Sprite>();
        container_->setTakesPointer(false);
        pane_ = make<coe::ScrollPane>(container_);
        add(pane_);
    }
    rowCount_ = 1;
    double rowY = points.front().y;
    for (Point point : points) {
        // A new row begins wherever y differs at all from the point before, so points must come
        // row by row with exactly equal y. colCount_ ends as the length of the last row, and the
        // row arithmetic further down relies on all rows being that long.
        if (point.y != rowY) {
            rowY = point.y;
            ++rowCount_;
            colCount_ = 0;
        }
        ++colCount_;
        addBackground(point, filters);
    }
    // A second pass, so that no background lies over the image of a neighbour.
    for (int i = 0; i < count(); ++i) addImage(i);
    displayRows_ = rowCount_;
    if (!pane_) return;
    pane_->setWidth(container_->bounds().right());
    pane_->setHeight(container_->bounds().bottom());
}

void CellSprite::addBackground(Point place, const Filters& filters) {
    Cell& cell = cells_.emplace_back();
    cell.place = place;
    cell.grid = core::SwfLib::createObject<Container>("格子", "ui_common");
    cell.grid->setName(std::to_string(cells_.size() - 1));
    cell.grid->setTakesPointer(false);
    cell.grid->setInsideTakesPointer(false);
    if (has(CSS_NO_BACKGROUND)) cell.grid->remove(cell.grid->find("bg"));
    cell.grid->setWidth(gridSize_);
    cell.grid->setHeight(gridSize_);
    cell.grid->setPosition(place.x, place.y);
    cell.grid->setFilters(filters);
    container()->add(cell.grid);
}

void CellSprite::addImage(int index) {
    Cell& cell = cells_[index];
    // Centres the image; dividing by 2.0 keeps the half pixel when the difference is odd, as in
    // (41 - 36) / 2.0 = 2.5.
    const double margin = (gridSize_ - imageSize_) / 2.0;
    cell.img = make<coe::UILoader>();
    cell.img->setName(std::to_string(index));
    cell.img->setScaleContent(true);
    cell.img->setWidth(imageSize_);
    cell.img->setHeight(imageSize_);
    cell.img->setPosition(cell.place.x + margin, cell.place.y + margin);
    cell.img->listen(core::EventConfig::CLICK, {this, &CellSprite::onTap});
    cell.img->listen(PointerEvent::DOUBLE_CLICK, {this, &CellSprite::onDoubleTap});
    cell.img->listen(PointerEvent::PRESS, {this, &CellSprite::onPress});
    updateCursor(cell);
    container()->add(cell.img);
}

// The parts of a cell lie on each other in this order, above all backgrounds.
void CellSprite::arrange(const Cell& cell) {
    // Parts of a hidden cell must stay out of the container; showRow() arranges them when the row
    // returns.
    if (!cell.shown) return;
    for (const Ref<DisplayObject>& part : std::initializer_list<Ref<DisplayObject>>{
             cell.emptyLabel, cell.img, cell.label, cell.effect2, cell.effect1, cell.lock})
        if (part) container()->add(part);
}

const CellSprite::Cell& CellSprite::cellAt(int index) const {
    // Stands in for every index out of range, so the getters below need no checks of their own.
    // Callers that want to change a cell use find(), which gives null instead.
    static const Cell& none = *new Cell;
    return index >= 0 && index < count() ? cells_[index] : none;
}

CellSprite::Cell* CellSprite::find(int index) { return index >= 0 && index < count() ? &cells_[index] : nullptr; }

bool CellSprite::isCellEmpty(int index) const { return cellAt(index).data.isNothing(); }
std::string CellSprite::getCellId(int index) const { return cellAt(index).id; }
std::string CellSprite::getCellDefId(int index) const { return cellAt(index).defId; }
Value CellSprite::getCellData(int index) const { return cellAt(index).data; }
bool CellSprite::isLock(int index) const { return cellAt(index).lock != nullptr; }
coe::UILoader* CellSprite::getImageSprite(int index) const { return cellAt(index).img.get(); }

std::string CellSprite::getDesc(int index) const {
    const Cell& cell = cellAt(index);
    return cell.label ? cell.label->text() : "";
}

Point CellSprite::getCellPosition(int index, bool global) const {
    // The place of the image, which lies inside the cell by its margin, not the corner of the
    // cell.
    const coe::UILoader* image = getImageSprite(index);
    if (!image) return {};
    return global ? image->toStage({}) : Point{image->x(), image->y()};
}

int CellSprite::findCellById(const std::string& id) const {
    // An id in a cell without data doesn't count.
    auto found = std::find_if(cells_.begin(), cells_.end(),
                              [&](const Cell& cell) { return !cell.data.isNothing() && cell.id == id; });
    return found == cells_.end() ? -1 : static_cast<int>(found - cells_.begin());
}

int CellSprite::getCellUnderPoint(Point onStage) const {
    // Cell places are relative to the container, so the point is taken there first, which accounts
    // for scrolling. The edge around the image counts as part of the cell; a point in the gap
    // between cells gives -1.
    const Point point = (container_ ? container_.get() : this)->fromStage(onStage);
    for (int i = 0; i < count(); ++i) {
        const double x = point.x - cells_[i].place.x, y = point.y - cells_[i].place.y;
        if (x >= 0 && x <= gridSize_ && y >= 0 && y <= gridSize_) return i;
    }
    return -1;
}

void CellSprite::setSelectedIndex(int index) { selectedIndex_ = isCellEmpty(index) ? -1 : index; }

void CellSprite::fireClickEvent(int index) {
    if (!find(index) || (isCellEmpty(index) && !has(CSS_EVENTS_EVEN_EMPTY))) return;
    // Selected before the event goes out, so that listeners find the new selection. An empty cell
    // can get here with CSS_EVENTS_EVEN_EMPTY, and then the selection becomes -1 although the
    // event carries its index.
    setSelectedIndex(index);
    dispatch(make<ItemEvent>(ItemEvent::CLICK, ItemEvent::Item{.index = index}));
}

// The index of the cell whose image was pressed; -1 when it does not react, because it is empty or disabled.
int CellSprite::indexOf(const Event& event) const {
    auto* image = static_cast<const DisplayObject*>(event.currentTarget());
    int index = -1;
    // A name that is no number leaves index at -1, which the handlers ignore.
    std::from_chars(image->name().data(), image->name().data() + image->name().size(), index);
    if (!image->filters().empty() || (isCellEmpty(index) && !has(CSS_EVENTS_EVEN_EMPTY))) return -1;
    return index;
}

void CellSprite::onTap(PointerEvent& event) {
    const int index = indexOf(event);
    if (index < 0) return;
    setSelectedIndex(index);
    dispatch(make<ItemEvent>(ItemEvent::CLICK,
                             ItemEvent::Item{.index = index, .keys = event.keys, .onStage = event.onStage}));
}

void CellSprite::onDoubleTap(PointerEvent& event) {
    const int index = indexOf(event);
    if (index < 0) return;
    dispatch(make<ItemEvent>(ItemEvent::DOUBLE_CLICK,
                             ItemEvent::Item{.index = index, .keys = event.keys, .onStage = event.onStage}));
}

void CellSprite::onPress(PointerEvent& event) {
    // Where they mean nothing, the second tap is one like the first.
    static_cast<Sprite*>(event.currentTarget())->setDoubleClicks(hasListener(ItemEvent::DOUBLE_CLICK));
    const int index = indexOf(event);
    // Empty cells can't be dragged, even where they send events.
    if (index < 0 || !dragSource_ || isCellEmpty(index)) return;
    draggingIndex_ = index;
    coe::WindowManager::inst().dragIcon(cells_[index].img.get(), dragSource_.get(), cells_[index].data);
}

void CellSprite::setDisplayRows(int rows) {
    displayRows_ = rows;
    if (!pane_ || rows < 1) return;
    // The first cell of the last row to show: with 5 columns and 3 rows, cell 10. The pane ends at
    // that cell's lower edge, or at that of the last cell when fewer rows exist. A pane is made
    // only along with cells, so back() has one.
    const size_t first = static_cast<size_t>(colCount_) * (rows - 1);
    pane_->setHeight((first < cells_.size() ? cells_[first] : cells_.back()).place.y + gridSize_);
    showRows(rows);
}

void CellSprite::refreshScrollPane() {
    // Rounds up to whole rows: 11 items in 5 columns give 15 / 5 = 3. The displayed rows stay in
    // even when fewer are filled.
    if (pane_) showRows(std::max(displayRows_, (itemCount_ + colCount_ - 1) / colCount_));
}

// Rows that are not in use are taken out, so that one can't scroll to them.
void CellSprite::showRows(int rows) {
    for (int i = 0; i < count(); ++i) showRow(cells_[i], i / colCount_ < rows);
    pane_->refresh();
}

void CellSprite::showRow(Cell& cell, bool shown) {
    if (cell.shown == shown) return;
    // Set before arrange(), which skips cells that are not shown.
    cell.shown = shown;
    if (shown) {
        // At the very bottom, so that the returning background covers no part of another cell.
        container()->addAt(cell.grid, 0);
        arrange(cell);
    } else {
        for (const Ref<DisplayObject>& part : std::initializer_list<Ref<DisplayObject>>{
                 cell.grid, cell.emptyLabel, cell.img, cell.label, cell.effect2, cell.effect1, cell.lock})
            if (part) part->removeFromParent();
    }
    playGlows(cell);
}

}  // namespace tooltip
