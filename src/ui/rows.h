#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "coe/GridView.h"
#include "coe/ListView.h"
#include "stage/base/Value.h"

// Lists and tables that show what the server sends.
namespace ui {

using namespace stage;

// The base of rows made of art. The row is selected in frame 2 of its "mcBg", or of the art itself.
//
//     class FriendRow : public ArtRow {
//         const char* symbol() const override { return "mobile好友item"; }
//         const char* library() const override { return "snsui"; }
//         void show(const Value& user) override { fill(*panel_, user, {{"content_txt", "d"}}); }
//     };
class ArtRow : public coe::IListItem {
public:
    void setData(const Value& record);
    const Value& data() const { return data_; }

    void create(coe::ListView& owner) override;
    void setWidth(double) override {}
    void setText(const std::string&) override {}
    void setSelected(bool selected) override;
    double getHeight() const override { return panel_->height(); }
    double getWidth() const override { return panel_->width(); }

protected:
    virtual const char* symbol() const = 0;
    virtual const char* library() const = 0;
    // Icons and buttons, once. Functions that the screen gave the list are its user data.
    virtual void build(coe::ListView& /*owner*/) {}
    virtual void show(const Value& record) = 0;

    Ref<Container> panel_;
    Ref<Clip> background_;  // none in art that looks the same when selected

private:
    Value data_;
};

// A list of such rows where the art has kept a place for it.
Ref<coe::ListView> placeList(Container& panel, std::string_view holder, int options = 0);
template <class Row>
Ref<coe::ListView> placeList(Container& panel, std::string_view holder, int options = 0) {
    Ref<coe::ListView> list = placeList(panel, holder, options);
    list->setItemClass<Row>();
    return list;
}

// A row for each record of a server's list. The row that was selected stays so by its place, else it is the first.
// While that is still the same thing, the player also finds the list where it was scrolled to.
void fillRows(coe::ListView& list, const Value& records);

struct TableColumn {
    std::string name, caption = {};
    double width = -1;  // in pixels; up to 1 it is a share of the table, -1 is all that is left
    Align align = Align::center;
    bool picture = false;
    coe::GridColumnOptions options = {};
};
// A table where the art has kept a place for it.
Ref<coe::GridView> placeTable(Container& panel, std::string_view holder, std::initializer_list<TableColumn> columns,
                              int options = 0);
void addColumns(coe::GridView& table, std::initializer_list<TableColumn> columns);
// Rows as high as a finger needs, in the room that the table has.
void makeRowsPressable(coe::GridView& table);

// A row for each record; `show` fills its cells.
void fillRows(coe::GridView& table, const Value& records,
              const std::function<void(coe::GridItem& row, const Value& record)>& show);
// Texts and numbers, by column.
void fill(coe::GridItem& row, std::initializer_list<std::pair<const char*, Value>> texts);

}  // namespace ui
