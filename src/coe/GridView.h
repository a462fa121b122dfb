#pragma once
#include "coe/GridItem.h"
#include "coe/RowsView.h"

namespace coe {

// A column's looks, where they differ from the usual ones.
struct GridColumnOptions {
    int size = 0;        // of the font
    uint32_t color = 0;  // of the text; 0 is the usual one
    bool underline = false;
    std::string id = {};  // the name of its cell in every row
};

struct GridColumn {
    std::string name;
    int pos, width;
    Align align;
    bool complex;  // its cells are pictures
    GridColumnOptions options;
    Ref<Label> caption = {};  // none without a header
    bool visible = true;
};

// A table: captions, and below them rows of one height in a scroll pane. Add the columns first. To
// fill it: removeAllRows(), then addRow() for each row and set its cells, then refresh(). Where there
// are fewer rows than fit, empty ones fill the room.
class GridView : public RowsView {
public:
    enum Options {
        GVS_NO_HEADER = 1,
        GVS_NO_SELECTION = 2,     // the selected row looks like the others
        GVS_NO_HOVER_EFFECT = 4,  // for callers; the table has none in any case
    };
    explicit GridView(int options = 0);

    using Column = GridItem::Column;
    // A width of -1 is all that is left of the row, as wide as the table is by then.
    void addColumn(const std::string& name, const std::string& caption, double width, Align align = Align::center,
                   bool complex = false, GridColumnOptions options = {});
    void setColumnText(const Column& column, const std::string& caption);
    // Later columns close the gap.
    void setColumnVisible(const Column& column, bool visible);
    // -1 for an unknown name. Of several columns with one name it is the last.
    int getColumnIndexByName(const std::string& name) const;

    void setWidth(double width) override;
    void setHeight(double height) override;
    // How many rows can be seen at once; writing it sets the height.
    int visibleRowCount() const { return iVisibleRowCount; }
    void setVisibleRowCount(int rows);
    int itemHeight() const { return iItemHeight; }
    int lineMargin() const { return iLineMargin; }
    void setItemHeight(int pixels);
    void setLineMargin(int pixels);

    int rowCount() const { return iRowCount; }
    GridItem* addRow();
    // Null where there is no filled row.
    GridItem* getRow(int index) const;
    void removeAllRows();
    void refresh();

protected:
    void onMade() override;
    int countRows() const override { return iRowCount; }
    void showSelected(int index, bool selected) override { iRows[index]->setSelected(selected); }

private:
    friend class GridItem;
    int indexOf(const Column& column) const;
    double headerHeight() const;
    int rowStep() const { return iItemHeight + iLineMargin; }
    Ref<GridItem> takeRow();
    void appendFiller();
    void placeCaptions();
    void setItemWidths();

    const int iOptions;
    Ref<Clip> iHeader;
    std::vector<GridColumn> iColumns;
    std::vector<Ref<GridItem>> iRows, iRowPool;  // the filled rows come first
    int iRowCount = 0;
    int iVisibleRowCount = 10;
    int iItemHeight, iLineMargin;
    double iCurItemWidth = -1;
};

}  // namespace coe
