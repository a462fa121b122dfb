#pragma once
#include "coe/IListItem.h"
#include "coe/Label.h"
#include "coe/RowsView.h"

namespace coe {

// A list of rows in one column or, flowing, in several. To fill it: removeAllItems(), then addItem()
// for each row and set what it shows, then refresh().
class ListView : public RowsView {
public:
    enum Options {
        LVS_MULTI_COLUMN = 1,     // rows have widths of their own and flow like words
        LVS_NO_SELECTION = 2,     // the selected row looks like the others
        LVS_NO_HOVER_EFFECT = 4,  // for callers; the list has none in any case
    };
    explicit ListView(int options = 0);

    // The class of rows made from now on; ListItem at first.
    template <class T>
    void setItemClass() {
        makeItem_ = [] { return Ref<IListItem>(make<T>()); };
    }
    // Shown while there are no rows.
    void setEmptyPrompt(const std::string& text) { iEmptyTextField->show(text); }
    // The gaps between rows, from the next refresh() on.
    int columnMargin() const { return iColumnMargin; }
    int lineMargin() const { return iLineMargin; }
    void setColumnMargin(int pixels) { iColumnMargin = pixels; }
    void setLineMargin(int pixels) { iLineMargin = pixels; }

    int itemCount() const { return static_cast<int>(iItems.size()); }
    // Rows are asked for as the class that they have; another is an error.
    template <class T = IListItem>
    T* addItem() {
        return as<T>(addRow());
    }
    // Null where there is no row.
    template <class T = IListItem>
    T* getItem(int index) const {
        return index >= 0 && index < itemCount() ? as<T>(iItems[index].get()) : nullptr;
    }
    void removeAllItems();
    // Lays the rows out and brings the selected one into view.
    void refresh();

    void setWidth(double width) override;
    void setHeight(double height) override;
    // The size of what is seen of the rows; the list is larger by the pane's paddings.
    void setDisplayWidth(double width);
    void setDisplayHeight(double height);

protected:
    void onMade() override;
    int countRows() const override { return itemCount(); }
    void showSelected(int index, bool selected) override { iItems[index]->setSelected(selected); }

private:
    template <class T>
    static T* as(IListItem* row) {
        T* wanted = dynamic_cast<T*>(row);
        if (!wanted) throw Error("the list has rows of another class");
        return wanted;
    }
    bool oneColumn() const { return !(iOptions & LVS_MULTI_COLUMN); }
    IListItem* addRow();
    void placeInColumn();
    void placeInLines();
    void setItemWidths();

    const int iOptions;
    Ref<Label> iEmptyTextField;
    std::vector<Ref<IListItem>> iItems, iItemPool;
    Ref<IListItem> (*makeItem_)();
    int iLineMargin, iColumnMargin;
    double iCurItemWidth = -1;
};

}  // namespace coe
