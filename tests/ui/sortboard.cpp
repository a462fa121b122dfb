/*
 * Opens the rankings window against practice servers and checks the rows, the page buttons, the
 * pane of the selected player and the requests sent. Some tests take the servers' usual answers,
 * while others call answer() first, which replaces them and notes each request in asked. One
 * request serves both for the list of boards and for the rows of a board, so opening the window
 * takes two rounds.
 */
#include <gtest/gtest.h>

#include "mv/Player.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "tooltip/RoleImage.h"
#include "ui/sortboard/SortBoardUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::SortBoardUI;

namespace {

struct Rankings : test::Play, test::Resources {
    // The level is set before any window opens. The default of 40 lies above the 30 named in the
    // servers' refusal below, and the test for low levels passes 12.
    explicit Rankings(int level = 40, int width = 1280, int height = 720) : Play(width, height) {
        mv::Player::inst().data()->set("lvl", level);
    }
    // What the servers are asked for, with answers of the test's own.
    void answer(int entries, int type = 1) {
        // entries and type are copied, as the handler runs after answer() has returned. A later
        // call puts a new handler in place of this one.
        servers->replace(CsKeys::QCMD_VIEW_SORTBOARD, [=, this](Session& session, Role&, Packet& request) {
            asked.push_back(test::hex(session.frame));
            // An empty first text asks for the list of boards, any other for the rows of one.
            if (request.readString().empty())
                return session.sendJson(
                    CsKeys::ACMD_SORTBOARD_LIST,
                    makeRecord({{"es", makeList({makeRecord({{"id", "a"}, {"na", "甲榜"}, {"tp", type}}),
                                                 makeRecord({{"id", "b"}, {"na", "乙榜"}, {"tp", type}})})}}));
            auto rows = make<List>();
            // At most ten rows are sent while tl carries the full number: 95 entries give ten rows
            // and a total of 95. The rows are the same whichever page is asked for.
            for (int i = 0; i < std::min(entries, 10); ++i)
                rows->add(makeList(
                    {"u101", "名" + std::to_string(i), "", "", "", 500 + i, type == 1 ? Value(i % 2) : "丙", 3, "丁"}));
            session.sendJson(CsKeys::ACMD_SORTBOARD_INFO, makeRecord({{"es", rows}, {"tl", entries}}));
        });
    }
    bool shows(const std::string& words) { return test::textsIn(&window).find(words) != std::string::npos; }
    // The control must be seen and must be a text field, since neither is checked here.
    std::string text(const char* name) { return static_cast<TextField*>(test::seenIn(window, name))->text(); }
    int pages() {
        int seen = 0;
        // Each button that is seen adds 1, so buttons hidden beyond the last page don't count.
        for (int i = 1; i <= 10; ++i) seen += test::seenIn(window, "btnP" + std::to_string(i)) != nullptr;
        return seen;
    }
    // Whether the chosen player is seen; his figure is decoded by and by.
    bool showsFigure(Container& in) {
        // The first figure met in depth-first order decides. Its height is 0 until the picture is
        // there, which is why callers wrap this in until().
        for (int i = 0; i < in.count(); ++i) {
            if (dynamic_cast<tooltip::RoleImage*>(in.at(i))) return in.at(i)->height() > 0;
            if (auto* inner = dynamic_cast<Container*>(in.at(i)); inner && showsFigure(*inner)) return true;
        }
        return false;
    }
    SortBoardUI& window = SortBoardUI::inst();
    std::vector<std::string> asked;
};

}  // namespace

TEST(Rankings, ShowWhoStandsThere) {
    Rankings test;
    test.open(test.window);
    EXPECT_TRUE(test.until([&] { return test.showsFigure(test.window); }));
    test.save("rankings");
    EXPECT_TRUE(test.shows("94"));
    const std::string first = test.text("txt_zdl");
    EXPECT_NE(first, "0");
    EXPECT_NE(test.text("txt_ll").find("+("), std::string::npos) << test.text("txt_ll");
    test.press("btnP3");
    // Page 3 begins at 2 * 10 + 1 = 21. The line breaks around the number keep it from being found
    // inside a longer one such as 210.
    EXPECT_TRUE(test.shows("\n21\n"));
    EXPECT_NE(test.text("txt_zdl"), first);
    test.press("降妖榜");
    test.save("rankings-deeds");
    EXPECT_TRUE(test.shows("\n1\n"));
    // Another board starts at its first page again, although page 3 was open before.
    EXPECT_FALSE(test.shows("\n21\n"));

    test.press("btn_xiang_qing");
    test.save("rankings-menu");
    test.press("查看资料");
    EXPECT_EQ(test.window.isShowing(), true);
}

TEST(Rankings, HaveTenPagesAtMost) {
    Rankings test;
    // A page holds ten rows and a started one counts: 7 entries give 1 page, 95 give 10. The 25
    // pages of 250 entries are cut to 10.
    for (auto [entries, pages] : {std::pair(0, 0), {95, 10}, {250, 10}, {7, 1}}) {
        test.answer(entries);
        test.open(test.window);
        EXPECT_EQ(test.pages(), pages) << entries;
        test.window.hide();
    }
}

TEST(Rankings, AskForPages) {
    Rankings test;
    test.answer(95);
    test.open(test.window);
    test.press("btnP4");
    test.press("乙榜");
    // Opening sends two requests, for the boards and for the first board's rows; the page and the
    // other board add one each. The last frame differs from the second in the board's id alone, so
    // the new board is asked for from its start.
    EXPECT_EQ(test.asked, (std::vector<std::string>{"00 07 00 27 00 00 00", "00 08 00 27 01 61 00 0A",
                                                    "00 08 00 27 01 61 1E 0A", "00 08 00 27 01 62 00 0A"}));
    test.answer(0);
    test.press("btnP2");
    EXPECT_EQ(test.pages(), 0);
    test.answer(12);
    test.window.update();
    test.settle();
    // After the board was found empty the window must ask for the first page, not for page 2,
    // which was pressed last.
    EXPECT_EQ(test.asked.back(), "00 08 00 27 01 62 00 0A");
    EXPECT_EQ(test.pages(), 2);
}

TEST(Rankings, OfferAnAbsentPlayersProfileOnly) {
    Rankings test;
    test.answer(4);
    test.open(test.window);
    EXPECT_TRUE(test.shows("[V3]名0\n[V3]500"));
    // The entries are read while the menu is open, before one of them is pressed.
    const auto menu = [&] {
        test.press("btn_xiang_qing");
        const std::string entries = test::buttonsIn(&coe::WindowManager::inst());
        test.press("查看资料");
        return entries;
    };
    EXPECT_EQ(menu().find("私聊"), std::string::npos);
    // Row 0 was sent with 0 in its seventh place and row 1 with 1; private chat is offered for the
    // second alone.
    test.press("[V3]名1");
    EXPECT_NE(menu().find("私聊"), std::string::npos);
}

TEST(Rankings, KeepThePaneToTheSelectedRow) {
    Rankings test;
    test.open(test.window);
    const std::string power = test.text("txt_zdl");
    // Somebody else's record comes, then none for the one who is asked for.
    test.session().sendJson(CsKeys::ACMD_VIEW_USER, makeRecord({{"id", "u2"}, {"pow", 7}}));
    test.settle();
    EXPECT_EQ(test.text("txt_zdl"), power);
    test.servers->replace(CsKeys::QCMD_VIEW_USER, [](Session& session, Role&, Packet&) {
        session.result(CsKeys::QCMD_VIEW_USER, 1, "找不到这个人");
    });
    test.window.update();
    test.settle();
    // A refusal empties the pane, so that the figures of the player shown before don't stay, and
    // it also ends the waiting.
    EXPECT_EQ(test.text("txt_zdl"), "0");
    EXPECT_EQ(test.text("txt_ll"), "");
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(Rankings, ForLowLevelsAreTheServersToShow) {
    Rankings test(12);
    // The window stays unseen until the servers have answered. The second round checks that it
    // hides again instead of relying on the first answer.
    for (int times : {1, 2}) {
        test.window.show();
        EXPECT_FALSE(test.window.visible()) << times;
        test.settle();
        EXPECT_TRUE(test.window.visible()) << times;
        test.window.hide();
    }
    test.servers->replace(CsKeys::QCMD_VIEW_SORTBOARD, [](Session& session, Role&, Packet&) {
        session.result(CsKeys::QCMD_VIEW_SORTBOARD, 1, "30级开启排行榜");
    });
    test.window.show();
    test.settle();
    EXPECT_EQ(test.said.back(), "30级开启排行榜");
    EXPECT_FALSE(test.window.isShowing());

    // This handler never answers, so the window is still waiting unseen when the line is cut, and
    // has to be closed by that.
    test.servers->replace(CsKeys::QCMD_VIEW_SORTBOARD, [](Session&, Role&, Packet&) {});
    test.window.show();
    test.cutLine();
    EXPECT_FALSE(test.window.isShowing()) << "unseen it would take the next tap";
}

TEST(Rankings, FitSmallScreens) {
    Rankings test(40, 480, 320);
    test.open(test.window);
    test.until([&] { return test.showsFigure(test.window); });
    test.save("rankings-480x320");
    EXPECT_TRUE(test.shows("94"));
}
