// The pieces of which windows are put together.
#include <gtest/gtest.h>

#include "stage/text/TextField.h"
#include "support/Toolkit.h"
#include "ui/Pager.h"
#include "ui/login/ServerItem.h"
#include "ui/panels.h"
#include "ui/users.h"

using namespace stage;

// Builds a panel with the control names the pager looks for, then drives it by taps alone and
// compares the first entries it asks for. Pages are ten entries long, so page n begins at entry (n
// - 1) * 10.
TEST(Pieces, PagesEndWhereTheListDoes) {
    test::Toolkit test;
    auto panel = make<Sprite>();
    for (const char* name : {"left_btn", "right_btn", "go"}) {
        auto button = make<Sprite>();
        button->graphics().fill(0).rect(0, 0, 40, 40);
        // Each button goes 10 to the right of what the panel already holds, so no two overlap and
        // a tap reaches just one of them.
        button->setPosition(panel->width() + 10, 0);
        button->setName(name);
        panel->add(button);
    }
    for (const char* name : {"txtNum", "txtAll"}) {
        auto text = make<TextField>();
        text->setName(name);
        text->setY(100);
        panel->add(text);
    }
    test.game->add(panel);
    std::vector<int> asked;
    Ref<ui::Pager> pager;
    // The callback holds the variable pager by reference, not its value. It is still empty here,
    // so nothing may call ask before the pager is assigned below.
    const Delegate<void()> ask = {panel.get(), "ask", [&] { asked.push_back(pager->first()); }};
    pager = make<ui::Pager>(*panel, 10, ask, ui::PagerControls{.pages = "txtAll", .jump = "go"});
    const auto tap = [&](const char* name) { test.tap(panel->need<DisplayObject>(name)); };
    tap("right_btn");
    EXPECT_EQ(asked, std::vector<int>{0}) << "nobody knows yet how many there are";

    // The page count is the entries divided by ten, rounded up, and at least 1: 10 gives 1, 11
    // gives 2, 25 gives 3, while 0 and -5 both give 1.
    for (auto [entries, pages] : {std::pair(0, "1"), {1, "1"}, {10, "1"}, {11, "2"}, {20, "2"}, {25, "3"}, {-5, "1"}}) {
        pager->setCount(entries);
        EXPECT_EQ(ui::textIn(*panel, "txtAll"), pages) << entries;
    }
    pager->setCount(25);
    asked.clear();
    // With 25 entries the last page begins at 20. Three steps right ask for 10, 20 and 20 again,
    // and left asks for 10. A tap at the end thus still asks, but goes no further.
    for (const char* button : {"right_btn", "right_btn", "right_btn", "left_btn"}) tap(button);
    // Typed numbers are brought into 1 to 3: 99 asks for 20, 0 and the unreadable x ask for 0, and
    // 2 asks for 10.
    for (const char* typed : {"99", "0", "x", "2"}) {
        panel->need<TextField>("txtNum")->setText(typed);
        tap("go");
    }
    EXPECT_EQ(asked, (std::vector<int>{10, 20, 20, 10, 20, 0, 0, 10}));
    EXPECT_EQ(ui::textIn(*panel, "txtNum"), "2");
}

TEST(Pieces, ARefilledListStaysWhereThePlayerHasIt) {
    test::Toolkit test(1280, 720, {"account"});
    auto panel = make<Sprite>();
    auto holder = make<Sprite>();
    holder->graphics().fill(0).rect(0, 0, 740, 300);
    holder->setName("holder");
    panel->add(holder);
    const Ref<coe::ListView> list = ui::placeList<ui::ServerItem>(*panel, "holder");
    test.game->add(panel);
    const auto areas = [](const std::string& kind, int count) {
        auto all = make<List>();
        // Each call makes new records, so two lists of kind a are equal only by their ids, a0 to
        // a19. That is what lets the second filling count as the same list.
        for (int i = 0; i < count; ++i) all->add(makeRecord({{"id", kind + std::to_string(i)}, {"name", kind}}));
        return all;
    };
    ui::fillRows(*list, areas("a", 20));
    EXPECT_EQ(list->selectedIndex(), 0);
    list->setSelectedIndex(3);
    list->scrollPane()->setYPerc(80);
    test.frames(30);
    ui::fillRows(*list, areas("a", 20));
    test.frames(30);
    EXPECT_EQ(list->selectedIndex(), 3);
    EXPECT_NEAR(list->scrollPane()->yPerc(), 80, 0.01);

    ui::fillRows(*list, areas("b", 20));
    test.frames(30);
    // The index outlives a change of contents as long as the new list has such a row. With two
    // rows there is no index 3, so it falls back to 0, and without rows it is -1.
    EXPECT_EQ(list->selectedIndex(), 3);
    EXPECT_LT(list->scrollPane()->yPerc(), 30) << "other things begin at the selected one";
    ui::fillRows(*list, areas("b", 2));
    EXPECT_EQ(list->selectedIndex(), 0);
    ui::fillRows(*list, {});
    EXPECT_EQ(list->selectedIndex(), -1);
}

TEST(Pieces, NamesOfPlayersCarryNoMarkup) {
    EXPECT_EQ(ui::nameOf("<b>云", {}), "&lt;b&gt;云");
    EXPECT_EQ(ui::nameOf("云", 3), "<font color=\"#FFFF00\">[V3]云</font>");
    // A colour of its own wraps the whole name, and the level keeps its yellow in an inner font
    // tag. Without a colour, one yellow tag holds both, and level 0 leaves no mark.
    EXPECT_EQ(ui::nameOf("云", 3, "#22ff22"), "<font color=\"#22ff22\"><font color=\"#FFFF00\">[V3]</font>云</font>");
    EXPECT_EQ(ui::nameOf("云", 0, "#cccccc"), "<font color=\"#cccccc\">云</font>");
    EXPECT_EQ(ui::portraitOf(2, 1, true), "u21x");
}
