#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"
#include "stage/display/Sprite.h"
#include "stage/input/PointerEvent.h"

namespace coe {
class Label;
class ScrollPane;
class UILoader;
}  // namespace coe
namespace game {
class JtSprite;
}

namespace tooltip {

using namespace stage;

// A grid of cells with items or skills: backpacks, shops, equipment, prizes. Each cell shows an icon, a count, the
// glows of the item's quality and stars, and a lock. A tap selects the cell, sends ItemEvent::CLICK and shows the tip
// of what is in it.
//
//     cells_ = make<CellSprite>(CellSprite::CSS_HAND_CURSOR);
//     cells_->createFromAssets(*panel_, "g", 0, 29);  // over the places named g0 to g29
//     panel_->add(cells_);
//     cells_->setCell(0, item["rid"].str(), item["count"].str(), item, 1);
class CellSprite : public Sprite {
public:
    enum Options {
        CSS_SHOW_SELECTION = 1,  // changes nothing: no selection is drawn
        CSS_NO_BACKGROUND = 2,
        CSS_EVENTS_EVEN_EMPTY = 4,
        CSS_HAND_CURSOR = 8,
        CSS_SCROLLABLE = 16,
        CSS_DISABLE_EFFECT = 32,
    };
    explicit CellSprite(int options = 0);
    ~CellSprite() override;

    // How large the cells to come are, in cells of the screen class.
    void setGridScale(double factor);
    // One of these, once. Positions are the upper left corners; the filters are for the backgrounds.
    void create(int rows, int columns, double gapX = 0, double gapY = 0, const Filters& filters = {});
    // Over the clip's children of that prefix and the numbers from `first` to `last`.
    void createFromAssets(const Container& clip, const std::string& prefix, int first, int last,
                          const Filters& filters = {});
    void createOnPositions(const std::vector<Point>& points, const Filters& filters = {});

    int count() const { return static_cast<int>(cells_.size()); }
    int itemCount() const { return itemCount_; }  // one more than the last cell in use
    int rowCount() const { return rowCount_; }
    int colCount() const { return colCount_; }
    int gridSize() const { return gridSize_; }

    // What is asked of a cell that there is not is as for an empty one, and to change it does nothing.
    bool isCellEmpty(int index) const;
    std::string getCellId(int index) const;
    std::string getCellDefId(int index) const;
    Value getCellData(int index) const;
    std::string getDesc(int index) const;
    bool isLock(int index) const;
    coe::UILoader* getImageSprite(int index) const;
    Point getCellPosition(int index, bool global = false) const;
    // -1 for none.
    int findCellById(const std::string& id) const;
    int getCellUnderPoint(Point onStage) const;

    // An instance id of an item, or the id of a definition. Its record becomes its tip; `menuMode` chooses what the
    // tip offers: see ItemPanel for items, 1 the hotkeys for skills.
    void setCell(int index, const std::string& id, const std::string& desc = {}, const Value& data = {},
                 int menuMode = 0);
    void clearCell(int index);
    void clearAll();
    void setDesc(int index, const std::string& text);
    void setEmptyText(int index, const std::string& text);
    void setEmptyTips(int index, const std::string& text);
    // Disabled cells are grey and can't be tapped; locked ones can.
    void setEnabled(int index, bool enabled);
    void setLock(int index, bool locked);

    // -1 for none, as it is for an empty cell.
    int selectedIndex() const { return selectedIndex_; }
    void setSelectedIndex(int index);
    // As a tap would.
    void fireClickEvent(int index);

    // Filled cells can be dragged away when there is one: it hears DragDropEvent::DRAG_THREW.
    DisplayObject* dragSource() const { return dragSource_.get(); }
    void setDragSource(DisplayObject* source) { dragSource_ = source; }
    int draggingIndex() const { return draggingIndex_; }  // the cell that was dragged last

    // Of a scrollable grid: how many rows are seen at once. To be refreshed after it was filled.
    void setDisplayRows(int rows);
    void refreshScrollPane();

protected:
    void onMade() override;

private:
    // What a cell does not need is not made: most show an icon and nothing else.
    struct Cell {
        Point place;
        Ref<Container> grid;
        Ref<coe::UILoader> img;
        Ref<coe::Label> emptyLabel, label;
        Ref<DisplayObject> lock;               // only while the cell is locked
        Ref<game::JtSprite> effect1, effect2;  // of the quality and of the stars
        std::string id, defId, emptyTips;
        Value data;
        bool shown = true;
    };

    const Cell& cellAt(int index) const;
    Cell* find(int index);
    bool has(int option) const { return options_ & option; }

    void addBackground(Point place, const Filters& filters);
    void addImage(int index);
    Sprite* container() { return container_ ? container_.get() : this; }
    void arrange(const Cell& cell);
    void showRow(Cell& cell, bool shown);
    void showRows(int rows);

    void setText(Cell& cell, const std::string& text);
    void showGlows(Cell& cell);
    void setGlow(Cell& cell, Ref<game::JtSprite>& glow, char kind, int level);
    void playGlows(Cell& cell);
    void onStageChanged();
    void showTips(Cell& cell, int menuMode);
    void updateCursor(Cell& cell);

    int indexOf(const Event& event) const;
    void onTap(PointerEvent& event);
    void onDoubleTap(PointerEvent& event);
    void onPress(PointerEvent& event);

    const int options_;
    int gridSize_, imageSize_;
    std::vector<Cell> cells_;
    int rowCount_ = 0, colCount_ = 0, itemCount_ = 0, displayRows_ = 0, selectedIndex_ = -1, draggingIndex_ = -1;
    Weak<DisplayObject> dragSource_;
    Ref<Sprite> container_;  // of the cells in a scroll pane; else they are in the grid itself
    Ref<coe::ScrollPane> pane_;
};

}  // namespace tooltip
