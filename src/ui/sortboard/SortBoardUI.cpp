/*
 * Shows the server's rankings in three steps, each answer leading to the next request. The list of
 * boards selects a board and asks for a page of it, the page fills the table and selects its first
 * row, and that row asks for the player shown in the pane. Requests are worked out from what is
 * selected in the list, the tabs and the table, so a selection has to be set before the request
 * that depends on it.
 */
#include "ui/sortboard/SortBoardUI.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "mv/Player.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/sortboard/SortBoardRightUI.h"
#include "ui/users.h"

namespace ui {

using coe::ItemEvent;
using core::CsKeys;

namespace {

constexpr int pageSize = 10, mostPages = 10;
constexpr int openFrom = 30;  // a level
constexpr int ofPlayers = 1;  // a type of boards

// The places in a row of the server's.
enum Field { ID, NAME, VALUE = 5, ONLINE = 6, THIRD = 6, VIP = 7, FOURTH = 8 };

}  // namespace

SortBoardUI::SortBoardUI() : PanelScreen("sortboard", "排行榜面板") {}
SortBoardUI::~SortBoardUI() = default;

void SortBoardUI::onMade() {
    PanelScreen::onMade();
    setVisible(mv::Player::inst().level() >= openFrom);
    // Pages don't say of which board they are: after one that comes late the right one still counts.
    hearAnswer(CsKeys::ACMD_SORTBOARD_LIST, CsKeys::QCMD_VIEW_SORTBOARD, {this, &SortBoardUI::onBoards}, true);
    hearAnswer(CsKeys::ACMD_SORTBOARD_INFO, CsKeys::QCMD_VIEW_SORTBOARD, {this, &SortBoardUI::onPage}, true);
    hearAnswer(CsKeys::ACMD_VIEW_USER, CsKeys::QCMD_VIEW_USER, {this, &SortBoardUI::onPlayer});
}

void SortBoardUI::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    // As far from the table as that is from the boards.
    const auto *boards = panel_->need<DisplayObject>("bdBg"), *table = panel_->need<DisplayObject>("mcBg");
    const double gap = table->x() - boards->x() - boards->width();
    pane_ = make<SortBoardRightUI>();
    pane_->setX(table->x() + table->width() + gap);
    contentPane()->add(pane_);

    boardList_ = placeList(*panel_, "bdBg");
    boardList_->listen(ItemEvent::CLICK, {this, &SortBoardUI::onBoardChosen});
    buildTable();
    pages_ = makeTabs(*panel_, numberedTabs("btnP", mostPages), {this, &SortBoardUI::askPage});

    menu_ = make<UserPopupMenu>();
    menu_->addFunctions({"profile", "team", "buy", "give_item", "give_money", "add_friend", "pm"});
    onTap(pane_->panel(), "btn_xiang_qing", {this, &SortBoardUI::openMenu});
}

void SortBoardUI::buildTable() {
    // The widths add up to 1 for either kind of board: 0.12 + 0.44 + 0.44 with "value", and 0.12 +
    // 0.44 + 0.2 + 0.24 with "third" and "fourth". onPage() shows one set and hides the other.
    table_ = placeTable(*panel_, "mcBg",
                        {{.name = "rank", .width = 0.12},
                         {.name = "name", .width = 0.44},
                         {.name = "value", .width = 0.44},
                         {.name = "third", .width = 0.2},
                         {.name = "fourth", .width = 0.24}},
                        coe::GridView::GVS_NO_HEADER);
    table_->listen(ItemEvent::CLICK, {this, "row", [this](Event&) { onRowChosen(true); }});
}

Value SortBoardUI::board() const { return boards_[boardList_->selectedIndex()]; }
Value SortBoardUI::row() const { return rows_[table_->selectedIndex()]; }

// Below level 30 the window is open but unseen, and the request serves to find out whether the
// server sends anything: onBoards() or onPage() then makes it visible, and a refusal closes it.
// From level 30 on the boards are fetched once, and later refreshes ask for the current page only.
void SortBoardUI::refresh() {
    setVisible(mv::Player::inst().level() >= openFrom);
    if (!visible())
        askFor("", 0, pageSize);
    else if (!boards_.list())
        askFor("", 0, 0);
    else
        askPage();
}

// A player's record counts only if he is the one in the selected row, so one that comes after
// another row was chosen is left out. Boards and pages count as long as the window is showing.
bool SortBoardUI::isMyAnswer(int message, const Value& data) {
    return message == CsKeys::ACMD_VIEW_USER ? data["id"] == row()[ID] : isShowing();
}

// Nobody would know that it is still open.
void SortBoardUI::onLineLost() {
    if (!visible()) hide();
}

void SortBoardUI::askFor(const std::string& board, int first, int count) {
    ask(CsKeys::QCMD_VIEW_SORTBOARD,
        {this, "refused",
         [this](const Value& result) {
             // This also closes a window that is still out of sight because of the player's level.
             if (result["code"].integer() != 0) hide();
         }},
        board, first, count);
}

// ---- boards and their pages

void SortBoardUI::onBoards(const Value& answer) {
    setVisible(true);
    boards_ = answer["es"];
    boardList_->removeAllItems();
    if (const List* all = boards_.list())
        for (const Value& one : *all) boardList_->addItem()->setText(one["na"].str());
    // askPage() sends nothing without a selected board, so the first one is taken when there is no
    // selection.
    if (boardList_->selectedIndex() < 0) boardList_->setSelectedIndex(0);
    boardList_->refresh();
    askPage();
}

void SortBoardUI::onBoardChosen() {
    // Must come before askPage(), which counts from the selected tab: coming from the fourth page,
    // the new board would otherwise be asked for from entry 30.
    pages_->setSelectedIndex(0);
    askPage();
}

void SortBoardUI::askPage() {
    if (board().record()) askFor(board()["id"].str(), page() * pageSize, pageSize);
}

// Fills the table by the type of the selected board. The same place in a row means different
// things: 6 is whether a player is online on a board of players, and the third column on others.
void SortBoardUI::onPage(const Value& answer) {
    setVisible(true);
    const bool players = board()["tp"].integer() == ofPlayers;
    table_->setColumnVisible("value", players);
    for (const char* column : {"third", "fourth"}) table_->setColumnVisible(column, !players);
    // Frames count from 1 and the list from 0, so the first board has frame 1.
    panel_->need<Clip>("mcTitleBar")->gotoAndStop(boardList_->selectedIndex() + 1);

    rows_ = answer["es"];
    // Ranks go on from page to page: the third page starts with 2 * 10 = 20, and its first row
    // becomes 21.
    int rank = page() * pageSize;
    fillRows(*table_, rows_, [&](coe::GridItem& cells, const Value& one) {
        cells.setText("rank", std::to_string(++rank));
        if (!players) return fill(cells, {{"name", one[NAME]}, {"third", one[THIRD]}, {"fourth", one[FOURTH]}});
        const char* color = one[ONLINE].truthy() ? "#ffffff" : "#999999";
        cells.setHtmlText("name", nameOf(one[NAME], one[VIP], color));
        cells.setHtmlText("value", nameOf(one[VALUE], one[VIP], color));
    });
    table_->setSelectedIndex(0);
    showPages(answer["tl"].integer());
    // The first row was selected by the code and not by a tap, so its player is fetched without
    // holding up the user.
    onRowChosen(false);
}

// No selected tab, which is -1, counts as the first page, so the offset in askPage() is never
// negative.
int SortBoardUI::page() const { return std::max(0, pages_->selectedIndex()); }

void SortBoardUI::showPages(int entries) {
    // A tab is shown if its first entry exists: with 23 entries those starting at 0, 10 and 20
    // are, and the one at 30 is not. Without entries no tab is left.
    for (int i = 0; i < mostPages; ++i) pages_->setTabVisible(i, i * pageSize < entries);
    if (pages_->selectedIndex() < 0 && entries > 0) pages_->setSelectedIndex(0);
}

// ---- who stands in a row

void SortBoardUI::onRowChosen(bool covered) {
    const std::string id = row()[ID].str();
    if (id.empty()) return;
    menu_->setItemsVisible({"team", "buy", "give_item", "give_money", "add_friend", "pm"}, row()[ONLINE].truthy());
    const core::Asking::Heard refused{this, "nobody", [this, id](const Value& result) {
                                          // The refusal is compared with the row selected now. If
                                          // another was chosen meanwhile, the pane belongs to that
                                          // one and must not be emptied.
                                          if (result["code"].integer() != 0 && row()[ID].view() == id)
                                              pane_->setData({});
                                      }};
    if (covered)
        ask(CsKeys::QCMD_VIEW_USER, refused, id);
    else
        askUncovered(CsKeys::QCMD_VIEW_USER, refused, id);
}

void SortBoardUI::onPlayer(const Value& player) { pane_->setData(player); }

void SortBoardUI::openMenu() {
    constexpr double toTheLeft = 16;
    const auto* button = pane_->panel().need<DisplayObject>("btn_xiang_qing");
    // The button's position is relative to its parent, so the parent converts it for the menu,
    // which opens from the button's lower edge and 16 to the left.
    const Point corner = button->parent()->toStage({button->x() - toTheLeft, button->y() + button->height()});
    if (row().list()) menu_->openFor(row()[ID].str(), row()[NAME].str(), corner);
}

}  // namespace ui
