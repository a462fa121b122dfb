/*
 * Builds rows from art and fills lists and tables with the server's records. An ArtRow creates its
 * art once and then takes a record through setData. Both forms of fillRows replace all rows, but
 * only the one for lists carries the selection and the scroll position over.
 */
#include "ui/rows.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "core/SwfLib.h"
#include "ui/panels.h"

namespace ui {

namespace {

// Under the names that the messages have for it.
std::string idOf(const Value& record) {
    // The first key with a value wins: a record with "rid" 7 and "id" 3 is known as 7.
    for (const char* key : {"rid", "id", "i", "cid"})
        if (std::string id = record[key].str(); !id.empty()) return id;
    return {};
}

std::string selectedId(const coe::ListView& list) {
    const auto* row = list.getItem<ArtRow>(list.selectedIndex());
    return row ? idOf(row->data()) : "";
}

}  // namespace

void ArtRow::create(coe::ListView& owner) {
    panel_ = core::SwfLib::createObject<Container>(symbol(), library());
    background_ = panel_->find<Clip>("mcBg");
    // Art without "mcBg" is its own background if it has a second frame for the selected look.
    if (auto* clip = dynamic_cast<Clip*>(panel_.get()); !background_ && clip && clip->frameCount() > 1)
        background_ = clip;
    if (background_) {
        background_->gotoAndStop(1);
        background_->setHandCursor(true);
    }
    add(panel_);
    // Comes last, so that a subclass finds panel_ and background_ ready.
    build(owner);
}

void ArtRow::setData(const Value& record) {
    // Kept before show runs, so that a subclass can already use data() there.
    data_ = record;
    show(record);
}

void ArtRow::setSelected(bool selected) {
    if (background_) background_->gotoAndStop(selected ? 2 : 1);
}

Ref<coe::ListView> placeList(Container& panel, std::string_view holder, int options) {
    auto list = make<coe::ListView>(options);
    list->setBackground(false);
    place(panel, holder, list);
    return list;
}

void fillRows(coe::ListView& list, const Value& records) {
    // Both are read first, because removing the rows loses the record behind the selection.
    const std::string selected = selectedId(list);
    const double scrolled = list.scrollPane()->yPos();
    list.removeAllItems();
    if (const List* all = records.list())
        for (const Value& record : *all) list.addItem<ArtRow>()->setData(record);
    if (list.selectedIndex() < 0) list.setSelectedIndex(0);
    list.refresh();
    // If record 7 was selected in row 3 and is still there, the old offset returns. If a new
    // record has pushed it to row 4, row 3 holds another id and the offset is not restored.
    // Records without an id never restore it.
    if (!selected.empty() && selectedId(list) == selected) list.scrollPane()->setYPos(scrolled);
}

void addColumns(coe::GridView& table, std::initializer_list<TableColumn> columns) {
    for (const TableColumn& one : columns) {
        // In a table 400 wide, 0.25 becomes 100, while 60 stays 60 and -1 is passed on as it is.
        const double width = one.width > 0 && one.width <= 1 ? one.width * table.width() : one.width;
        table.addColumn(one.name, one.caption, width, one.align, one.picture, one.options);
    }
}

Ref<coe::GridView> placeTable(Container& panel, std::string_view holder, std::initializer_list<TableColumn> columns,
                              int options) {
    auto table = make<coe::GridView>(options);
    place(panel, holder, table);
    addColumns(*table, columns);
    return table;
}

void makeRowsPressable(coe::GridView& table) {
    constexpr double lines = 2.4;
    // The table's height is read before the rows grow and set again afterwards, so that it keeps
    // its room.
    const double room = table.height();
    table.setItemHeight(std::max(coe::CoeConfig::GRID_ITEM_HEIGHT, int(lines * coe::CoeConfig::SMALL_FONT_SIZE)));
    table.setHeight(room);
}

// Unlike the list, the table keeps neither selection nor scroll position here.
void fillRows(coe::GridView& table, const Value& records,
              const std::function<void(coe::GridItem& row, const Value& record)>& show) {
    table.removeAllRows();
    if (const List* all = records.list())
        for (const Value& record : *all) show(*table.addRow(), record);
    table.refresh();
}

void fill(coe::GridItem& row, std::initializer_list<std::pair<const char*, Value>> texts) {
    for (const auto& [column, text] : texts) row.setText(column, text.str());
}

}  // namespace ui
