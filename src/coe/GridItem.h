#pragma once
#include "coe/Label.h"
#include "coe/UILoader.h"
#include "stage/display/Clip.h"

namespace coe {

class GridView;
struct GridColumn;

// A row of a table, made by its GridView. Each column has a cell, which is a text or a picture; what
// does not suit the cell's kind changes nothing. A column is given by its index or its name.
class GridItem : public Sprite {
public:
    explicit GridItem(GridView& owner) : iOwner(owner) {}

    class Column {
    public:
        Column(int index) : index(index) {}
        Column(const char* name) : name(name) {}
        Column(std::string name) : name(std::move(name)) {}
        const int index = -1;
        const std::string name = {};
    };

    void setText(const Column& column, const std::string& text);
    // Text with the tags of text fields, also links.
    void setHtmlText(const Column& column, const std::string& markup);
    std::string getText(const Column& column) const;
    void setColor(const Column& column, uint32_t color);
    void setRowColor(uint32_t color);
    void setIcon(const Column& column, const std::string& id, bool gray = false);
    void setObject(const Column& column, const Ref<DisplayObject>& object);
    DisplayObject* getObject(const Column& column) const;
    void clear();

    // The highlight of the selected row.
    void setSelected(bool selected) { iBackground->gotoAndStop(selected ? 3 : 1); }
    // A row that is off shows its sheet only and takes no taps.
    void setEnabled(bool enabled);
    void setWidth(double width) override;

protected:
    void onMade() override;

private:
    friend class GridView;
    void addCell(const GridColumn& column);
    // Puts the cells where the columns that can be seen have them.
    void placeCells();
    void stretchLast();
    template <class T>
    T* cell(const Column& column) const;

    GridView& iOwner;
    Ref<Clip> iBackground;
    Ref<Sprite> cells_;
    std::vector<Ref<DisplayObject>> iColumnObjects;
};

}  // namespace coe
