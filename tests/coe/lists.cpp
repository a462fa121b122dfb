/*
 * Drives lists, tables, pop-up menus and drop-downs with taps and drags on a 1280 by 720 stage and
 * compares what they report, select and show. The fixture puts a list, table or drop-down at (50,
 * 50) and joins its item clicks to one recorder, so the fixed coordinates below start from that
 * corner. Rows are replaced as a whole and then refreshed, and it is after this that selection and
 * layout are read. Reading the record also empties it, so a check covers what was told since the
 * reading before.
 */
#include <gtest/gtest.h>

#include "coe/CheckBoxListItem.h"
#include "coe/ComboBox.h"
#include "coe/GridView.h"
#include "coe/ListItem.h"
#include "coe/RichTextField.h"
#include "support/Browser.h"
#include "support/Seen.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

// What a control tells of taps on its items: "index:text" each, "-" for no text.
struct Told : Object {
    std::string all;
    // Each report ends with a space, which the expected strings must have too. A text that is
    // present but empty gives "3: ", while a missing one gives "3:- ".
    void onItem(ItemEvent& event) { all += std::to_string(event.index) + ":" + event.text.value_or("-") + " "; }
    std::string take() { return std::exchange(all, ""); }
};

struct Lists : testing::Test {
    test::Toolkit test{1280, 720};
    Ref<Told> told = make<Told>();

    void SetUp() override { test.byTouch = true; }
    // The listener is attached before the control goes on display at the bottom of the game's
    // children. Tests that tap fixed points rely on the position set here.
    template <class T>
    Ref<T> show(Ref<T> control) {
        control->listen(ItemEvent::CLICK, {told.get(), &Told::onItem});
        test.game->addAt(control, 0);
        control->setPosition(50, 50);
        return control;
    }
    Ref<ListView> list(int options = 0) {
        auto made = show(make<ListView>(options));
        made->setWidth(303);
        made->setHeight(300);
        return made;
    }
    // The texts depend on the row number alone, so filling twice with the same count gives equal
    // rows. The two overloads let checkSelection call fill for either kind of view.
    static void fill(ListView& list, int rows) {
        list.removeAllItems();
        for (int i = 0; i < rows; ++i) list.addItem<ListItem>()->setText("第" + std::to_string(i));
        list.refresh();
    }
    static void fill(GridView& grid, int rows) {
        grid.removeAllRows();
        for (int i = 0; i < rows; ++i) grid.addRow()->setText("name", "第" + std::to_string(i));
        grid.refresh();
    }
    // The width of -1 gives the last column what the others leave. It has no name, so tests write
    // to it by its index, 2.
    Ref<GridView> grid(int options = 0) {
        auto made = show(make<GridView>(options));
        made->setWidth(402);
        made->addColumn("rank", "名次", 99);
        made->addColumn("name", "名字", 149, Align::left);
        made->addColumn("", "操作", -1);
        made->setHeight(300);
        return made;
    }
};

// Rows of a size of their own, for lists with several columns.
struct Card : IListItem {
    void create(ListView&) override { graphics().fill(0).rect(0, 0, 100, 40); }
    // Cards keep their own width: a list that tries to stretch them in the multi-column layout
    // fails the test here.
    void setWidth(double) override { FAIL(); }
    void setText(const std::string&) override {}
    void setSelected(bool) override {}
    double getHeight() const override { return 40; }
    double getWidth() const override { return 100; }
};

}  // namespace

// The same for lists and tables: what is selected after each step of a screen's life.
template <class T>
void checkSelection(Lists& lists, Ref<T> view) {
    auto refill = [&](int rows) {
        lists.fill(*view, rows);
        return view->selectedIndex();
    };
    // An empty view has nothing selected, and the first fill selects row 0. Index 3 then outlives
    // refills of three and two rows, which have no such row and read as -1, and is selected again
    // once five rows are back.
    EXPECT_EQ(view->selectedIndex(), -1);
    EXPECT_EQ(refill(5), 0);
    view->setSelectedIndex(3);
    EXPECT_EQ(refill(3), -1);
    EXPECT_EQ(refill(2), -1);
    EXPECT_EQ(refill(5), 3);
    // Five rows end at index 4, so 5 selects nothing at once, and the refill does not go back to
    // row 0 as the first fill did.
    view->setSelectedIndex(5);
    EXPECT_EQ(view->selectedIndex(), -1);
    EXPECT_EQ(refill(5), -1);
    view->setSelectedIndex(2);
    // Any negative index is meant to clear the selection, and -7 reads back as -1 rather than as
    // written.
    view->setSelectedIndex(-7);
    EXPECT_EQ(view->selectedIndex(), -1);
}

TEST_F(Lists, SelectAgainAfterARefill) { checkSelection(*this, list()); }
TEST_F(Lists, TablesSelectAgainAfterARefill) { checkSelection(*this, grid()); }

TEST_F(Lists, AreUnselectedWhenThatIsWrittenFirst) {
    auto view = list();
    // Written before there are rows, -1 counts as a choice and keeps the first fill from selecting
    // row 0.
    view->setSelectedIndex(-1);
    fill(*view, 3);
    EXPECT_EQ(view->selectedIndex(), -1);
}

TEST_F(Lists, TellOfTapsAndLinksOnce) {
    auto view = list();
    fill(*view, 30);
    // Three kinds of link: an event link and a web link in the rows' own text, and an event link
    // in a field added to row 4.
    view->getItem<ListItem>(1)->setHtmlText("<a href='event:go 1'>去白鹤门</a>");
    view->getItem<ListItem>(2)->setHtmlText("<a href='http://x.example'>去外面</a>");
    auto rich = make<RichTextField>();
    rich->setHtmlText("<a href='event:go 4'>去花果山</a>");
    view->getItem<ListItem>(4)->add(rich);
    auto browser = make<test::Browser>();
    Device::use(browser);
    // A plain row reports an empty text, an event link what follows "event:", here "go 1". The web
    // link goes to the browser and its row still reports a tap, with an empty text. Comparing the
    // whole record also shows that nothing is told twice.
    test.tap(view->getItem(3));
    EXPECT_EQ(told->take(), "3: ");
    EXPECT_EQ(view->selectedIndex(), 3);
    test.tap(view->getItem(1));
    EXPECT_EQ(told->take(), "1:go 1 ");
    test.tap(view->getItem(2));
    EXPECT_EQ(told->take(), "2: ");
    EXPECT_EQ(browser->opened, std::vector<std::string>{"http://x.example"});
    // The rectangle is asked for in stage coordinates because the tap below takes a point on the
    // stage.
    const Rect link = *rich->getLinkRectByOrder(0, &test.stage);
    test.tap(link.x + 5, link.y + 5);
    EXPECT_EQ(told->take(), "4:go 4 ");
    // A drag over the rows is no tap, whichever rows it begins and ends on.
    test.drag({150, 250}, {150, 190});
    // Time passes so that movement left over from the first drag does not mix with the second.
    test.advance(2000);
    test.drag({150, 90}, {150, 250}, 100);
    test.advance(2000);
    EXPECT_EQ(told->take(), "");
    EXPECT_EQ(view->selectedIndex(), 4);
}

// The rows of an answer that comes meanwhile are the same ones.
TEST_F(Lists, AreTappedThoughRefilledUnderTheFinger) {
    auto view = list();
    fill(*view, 5);
    test.press(view->getItem(3));
    // The refill removes the pressed row before the finger lifts. The tap must still be told,
    // once, with the index of the row now in its place.
    fill(*view, 5);
    test.release();
    EXPECT_EQ(told->take(), "3: ");
}

TEST_F(Lists, KeepOptionsAsTheyAreReadBack) {
    auto view = list();
    view->setUserData("size", 12);
    view->setUserData("title", "名单");
    view->setUserData("open", [](int row) { return row * 2; });
    // Values may be read as another type than they were written: the int 12 as a double, the
    // literal as a std::string and the lambda as a std::function.
    EXPECT_EQ(view->getUserData<double>("size"), 12);
    EXPECT_EQ(view->getUserData<std::string>("title"), "名单");
    auto open = view->getUserData<std::function<int(int)>>("open");
    ASSERT_TRUE(open);
    EXPECT_EQ((*open)(4), 8);
}

TEST_F(Lists, ShowTheSelectedRow) {
    auto view = list();
    fill(*view, 30);
    view->setSelectedIndex(20);
    view->refresh();
    // Row 20 starts below the visible part. Scrolling takes time and goes just far enough to bring
    // the row's lower edge to that of the list, 50 + 299 with one pixel of tolerance. The hit test
    // then proves that the row can be touched there.
    test.advance(1000);
    auto* row = view->getItem(20);
    Rect box = row->boundsIn(&test.stage);
    EXPECT_NEAR(box.bottom(), 50 + 299, 1);
    EXPECT_EQ(test.stage.objectAt({box.x + 20, box.y + 20}), row);
}

TEST_F(Lists, PromptWhileEmpty) {
    auto view = list();
    view->setEmptyPrompt("没有任务");
    // The prompt counts as shown when the topmost child is a label with its text. The cast gives
    // null for another kind of child, which reads as not shown.
    auto prompt = [&] {
        auto* top = dynamic_cast<Label*>(view->at(view->count() - 1));
        return top && top->text() == "没有任务";
    };
    EXPECT_TRUE(prompt());
    fill(*view, 1);
    EXPECT_FALSE(prompt());
    fill(*view, 0);
    EXPECT_TRUE(prompt());
}

TEST_F(Lists, FlowOverSeveralColumns) {
    auto view = list(ListView::LVS_MULTI_COLUMN);
    view->setItemClass<Card>();
    for (int margin : {6, 0}) {
        // Without gaps the third would end right at the edge, and wraps all the same.
        view->setColumnMargin(margin);
        view->removeAllItems();
        for (int i = 0; i < 3; ++i) view->addItem();
        view->refresh();
        // The margin moves cards sideways only. With 6, the third would end at 2 * 106 + 100 =
        // 312, beyond the width of 303, so it wraps. The second line starts at 43 for both
        // margins, the card's 40 and a gap of 3.
        EXPECT_EQ(view->getItem(1)->x(), 100 + margin);
        EXPECT_EQ(view->getItem(1)->y(), 0);
        EXPECT_EQ(view->getItem(2)->x(), 0);
        EXPECT_EQ(view->getItem(2)->y(), 43);
    }
    // Asking for a row as the wrong type throws, while an index past the end gives null.
    EXPECT_THROW(view->getItem<ListItem>(0), Error);
    EXPECT_EQ(view->getItem(3), nullptr);
}

TEST_F(Lists, CheckRowsToggleByTapsAlone) {
    auto view = list(ListView::LVS_MULTI_COLUMN);
    view->setItemClass<CheckBoxListItem>();
    for (int i = 0; i < 40; ++i) view->addItem<CheckBoxListItem>()->setText("目标" + std::to_string(i));
    view->refresh();
    auto* row = view->getItem<CheckBoxListItem>(4);
    Rect box = row->boundsIn(&test.stage);
    // Both the left end of the row and a point further in must toggle it.
    for (double x : {box.x + 8, box.x + 60}) {
        test.tap(x, box.y + 10);
        EXPECT_TRUE(row->checked());
        EXPECT_EQ(told->take(), "4: ");
        // Unchecking from code tells no listener, since the record is still empty at the end of
        // the pass.
        row->setChecked(false);
        test.drag({x, box.y + 10}, {x, box.y - 40});
        test.advance(2000);
        // The box was measured once before the loop, so the list must be back at the top for the
        // second pass to hit the same row.
        view->scrollPane()->scrollTop();
        test.advance(2000);
        EXPECT_FALSE(row->checked());
        EXPECT_EQ(told->take(), "");
    }
}

TEST_F(Lists, TablesFillTheirRoomWithEmptyRows) {
    auto view = grid();
    // 300 less the header of 54 and the insets of 2 is room for four rows of 54.
    EXPECT_EQ(view->visibleRowCount(), 4);
    // Two rows leave two of the four places to filler. These are not counted, cannot be fetched
    // and report no tap, while the tap at 178 lies in row 1, which spans about 158 to 212.
    fill(*view, 2);
    EXPECT_EQ(view->rowCount(), 2);
    EXPECT_EQ(view->getRow(2), nullptr);
    test.tap(200, 50 + 54 + 3 * 54);
    EXPECT_EQ(told->take(), "");
    test.tap(200, 50 + 54 + 54 + 20);
    EXPECT_EQ(told->take(), "1: ");
    // Going from twelve rows to three must shrink the content to the four visible places, one of
    // them filler, and not leave the old scrolling height.
    fill(*view, 12);
    fill(*view, 3);
    test.advance(1000);
    EXPECT_EQ(view->scrollPane()->maskContent()->height(), 4 * 54);
}

TEST_F(Lists, TableRowsFollowTheWidth) {
    auto view = grid();
    fill(*view, 12);
    // Shrinking to three rows before the change of width checks that rows filled in later get the
    // new width too, 602 less the insets of 2.
    fill(*view, 3);
    view->setWidth(602);
    fill(*view, 12);
    for (int i = 0; i < 12; ++i) EXPECT_EQ(view->getRow(i)->width(), 600) << i;
}

TEST_F(Lists, TablesWriteLongTextsSmaller) {
    auto view = grid();
    fill(*view, 1);
    GridItem* row = view->getRow(0);
    row->setText("name", "一个很长的名字");
    const auto* cell = dynamic_cast<TextField*>(test::sayingIn(*row, row->getText("name")));
    EXPECT_LE(cell->textWidth(), cell->width());
}

TEST_F(Lists, TableCellsAreReachedByColumn) {
    auto view = grid(GridView::GVS_NO_SELECTION);
    fill(*view, 1);
    GridItem* row = view->getRow(0);
    row->setText("name", "小云");
    row->setHtmlText(2, "<a href='event:view 7'>查看</a>");
    EXPECT_EQ(row->getText(1), "小云");
    // Writing to a column that does not exist, by index or by name, is ignored without an error.
    row->setText(9, "x");
    row->setText("none", "x");
    row->setIcon("name", "i001");
    EXPECT_EQ(row->getText("name"), "小云");
    EXPECT_EQ(row->getObject("name"), nullptr);

    // The last column is what the first two leave of 400 pixels: its middle is at 250 + 75.
    test.tap(50 + 1 + 325, 50 + 54 + 27);
    EXPECT_EQ(told->take(), "0:view 7 ");
    // With the name column hidden, the last one reaches from about 100 to 400, so its middle moves
    // from 325 to 250. Showing the column again moves it back.
    view->setColumnVisible("name", false);
    test.tap(50 + 1 + 250, 50 + 54 + 27);
    EXPECT_EQ(told->take(), "0:view 7 ");
    view->setColumnVisible("name", true);
    test.tap(50 + 1 + 325, 50 + 54 + 27);
    EXPECT_EQ(told->take(), "0:view 7 ");
    row->clear();
    EXPECT_EQ(row->getText("name"), "");
}

TEST_F(Lists, MenusNameTheirEntries) {
    auto menu = make<PopupMenu>();
    menu->listen(ItemEvent::CLICK, {told.get(), &Told::onItem});
    std::string called;
    menu->addItem("甲", "a");
    menu->addItem("乙", "b");
    menu->addItem("丙", "c");
    menu->addItem("丁", "d", {menu.get(), "call", [&](ItemEvent& event) {
                                  called = *event.text + (menu->isShowing() ? " shown" : " hidden");
                              }});
    menu->addItem("戊");
    menu->setItemVisible("b", false);
    auto tap = [&](int row) {
        menu->showAt(600, 300);
        // Four entries are visible at each call, hence the division by 4. The 10 taken off the
        // height is the border, 5 at either end.
        test.tap(610, 310 + row * (menu->height() - 10) / 4);
        EXPECT_FALSE(menu->isShowing());
        return told->take();
    };
    // The index counts hidden entries too: the second visible row is "c", number 2. Entry "d" has
    // a listener of its own, which is called instead of the menu's and after the menu has closed.
    EXPECT_EQ(tap(1), "2:c ");
    EXPECT_EQ(tap(2), "");
    EXPECT_EQ(called, "d hidden");
    EXPECT_EQ(tap(3), "4:- ");
    menu->removeItem("a");
    menu->setItemVisible("b", true);
    // Removing an entry renumbers those behind it, so "b" becomes 0.
    EXPECT_EQ(tap(0), "0:b ");
}

TEST_F(Lists, LongMenusStayOnTheScreen) {
    auto menu = make<PopupMenu>();
    std::string chosen;
    for (int i = 1; i <= 60; ++i) menu->addItem(std::to_string(i), std::to_string(i));
    menu->listen(ItemEvent::CLICK,
                 {menu.get(), "chosen", [&](Event& event) { chosen = *static_cast<ItemEvent&>(event).text; }});
    menu->showAt(100, 300);
    test.frames();
    const Rect box = menu->boundsIn(&test.stage);
    EXPECT_GE(box.y, 0);
    EXPECT_LE(box.bottom(), 720);
    // The rest is reached by dragging.
    for (int i = 0; i < 5; ++i) {
        test.drag({110, 600}, {110, 50});
        test.frames(60);
    }
    // After the drags the last entry rests at the lower edge, so a tap 15 pixels above it must
    // choose "60".
    test.tap(110, box.bottom() - 15);
    EXPECT_EQ(chosen, "60");
}

TEST_F(Lists, DropDownsChooseAValue) {
    auto box = show(make<ComboBox>());
    // A box that was never given items reports index 0 with an empty text, unlike one given an
    // empty list, which reports -1 at the end of this test.
    EXPECT_EQ(box->selectedIndex(), 0);
    EXPECT_EQ(box->text(), "");
    box->setTextProvider([](const Value& value) { return "第" + value.str(); });
    std::vector<Value> values;
    for (int i = 0; i < 20; ++i) values.emplace_back(i);
    box->setItems(values);
    EXPECT_EQ(box->text(), "第0");

    test.tap(box.get());
    PopupMenu* menu = dynamic_cast<PopupMenu*>(WindowManager::inst().getPopupWindow());
    ASSERT_TRUE(menu);
    EXPECT_GE(menu->getWidth(), box->width());
    // Fifteen values are seen, the others are dragged into view.
    Rect room = menu->boundsIn(&test.stage);
    double row = (room.height - 10) / 15;
    // Five of the twenty values are hidden, so a drag of six rows surely reaches the end, and the
    // lowest visible row is then value 19. Dragging must not close the menu.
    test.drag({room.x + 30, room.bottom() - 40}, {room.x + 30, room.bottom() - 40 - 6 * row}, 600);
    test.advance(1500);
    EXPECT_TRUE(menu->isShowing());
    test.tap(room.x + 30, room.bottom() - 5 - row / 2);
    EXPECT_EQ(told->take(), "19:- ");
    EXPECT_EQ(box->text(), "第19");

    box->setEnabled(false);
    test.tap(60, 60);
    EXPECT_FALSE(menu->isShowing());
    box->setItems({});
    EXPECT_EQ(box->selectedIndex(), -1);
}
