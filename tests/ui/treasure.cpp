/*
 * Drives the treasure window against the practice server: it lists buried treasures, lets the
 * player pick a place in the world, and digs up what lies there. Each test builds its own
 * Treasures, which carries the running game and collects the frames of recorded commands. A test
 * either lets the practice server answer or replaces a command's handler before the step that
 * sends it. Then it settles and looks at texts, cursor, commands and frames.
 */
#include <gtest/gtest.h>

#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "practice/server/Bag.h"
#include "stage/loop/Clock.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/play/TanBaoUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::TanBaoUI;

namespace {

struct Treasures : test::Play, test::Resources {
    explicit Treasures(int width = 1280, int height = 720) : Play(width, height) {}
    // The name must be that of a text field in view, as the result is cast and used directly.
    std::string text(const char* name) { return static_cast<TextField*>(test::seenIn(window, name))->text(); }
    bool shows(const std::string& words) { return test::textsIn(&window).find(words) != std::string::npos; }
    // Frames of requests, answered with success.
    void record(int command) {
        servers->replace(command, [this, command](Session& session, Role&, Packet&) {
            sent.push_back(test::hex(session.frame));
            session.result(command, 0);
        });
    }
    mv::World& world() { return mv::World::inst(); }

    TanBaoUI& window = TanBaoUI::inst();
    std::vector<std::string> sent;
};

}  // namespace

TEST(Treasures, StandInAListThatLeadsThere) {
    Treasures test;
    const double buried = 1700000000;
    test.servers->replace(CsKeys::QCMD_TANBAO_LIST, [&](Session& session, Role&, Packet&) {
        session.sendJson(
            CsKeys::ACMD_TANBAO_LIST,
            makeRecord({{"max", 3.7},
                        {"tq", 2},
                        {"tq_max", 5},
                        {"bs", makeList({makeRecord({{"e", "s2"}, {"p", "40,50"}, {"i", "b7"}, {"t", buried}})})}}));
    });
    test.open(test.window);
    test.save("treasures");
    // The three texts read 3, 2 and 3: 3.7 is cut, not rounded to 4, tq is shown as it came, and
    // what remains is 5 - 2.
    EXPECT_EQ(test.text("txtMax") + test.text("txtSteelCnt") + test.text("txtSteelRemain"), "323");
    // The record counts seconds while formatDate takes milliseconds, hence the factor of 1000.
    EXPECT_TRUE(test.shows("云竹海(40,50)\n" + game::Utils::formatDate(buried * 1000) + "\n前往"));

    test.press("云竹海(40,50)");
    EXPECT_FALSE(test.window.isShowing());
    test.open(test.window);
    test.press("前往");
    // The place and the link send the same command, joined from p, i and e of the entry.
    EXPECT_EQ(test.commands, std::vector<std::string>(2, "move 40,50|b7 s2"));
}

TEST(Treasures, AreBuriedWhereThePlayerTaps) {
    Treasures test;
    test.open(test.window);
    // Taken before the press, because picking moves the window and btnCancel has to bring it back
    // to exactly this place.
    const double x = test.window.x(), y = test.window.y();
    test.press("btnStart");
    test.save("treasure-place");
    EXPECT_EQ(test.window.x(), 430);
    EXPECT_EQ(test.window.y(), 570);
    test.press("btnCancel");
    EXPECT_EQ(test.world().cursor(), 0);
    EXPECT_EQ(test.window.x(), x);
    EXPECT_EQ(test.window.y(), y);

    test.press("btnStart");
    // Unlike btnCancel, hiding does not end the picking: the cursor stays 1 until a place is
    // clicked.
    test.window.hide();
    test.open(test.window);
    EXPECT_EQ(test.window.y(), 570) << "opened again it leaves the ground free, too";
    test.window.hide();
    EXPECT_EQ(test.world().cursor(), 1) << "the place is still to be picked";
    const game::Cell here = mv::Player::inst().user()->pathPosition();
    test.world().clickPoint({here.x + 2, here.y}, nullptr);
    test.settle();
    EXPECT_EQ(test.world().cursor(), 0);
    EXPECT_TRUE(test.said.back().find("埋下宝藏") != std::string::npos) << test.said.back();
    test.open(test.window);
    EXPECT_TRUE(test.shows("清溪村(" + std::to_string(here.x + 2) + "," + std::to_string(here.y) + ")"));
    EXPECT_EQ(test.role().state->num("money"), 4900);

    test.record(CsKeys::QCMD_TANBAO_ADD);
    test.window.completePicking({3, 258});
    test.settle();
    // Length 8, the command, then both coordinates in two bytes with the high one first: 258 is 01
    // 02, as 256 + 2.
    EXPECT_EQ(test.sent, std::vector<std::string>{"00 08 00 6D 00 03 01 02"});
}

TEST(Treasures, AreTakenWhereTheyLie) {
    Treasures test;
    const std::string ripe = "treasure@3";  // his own, after those of two others
    ASSERT_TRUE(test.until([&] { return test.world().findThing(ripe); }));
    // The list is fetched again, though the window has never been open.
    test.record(CsKeys::QCMD_TANBAO_LIST);
    test.game->handleCommand("tanbao_gain " + ripe);
    test.settle();
    EXPECT_TRUE(test.said.back().starts_with("挖出了")) << test.said.back();
    EXPECT_FALSE(test.world().findThing(ripe));
    EXPECT_EQ(test.sent.size(), 1u);
    test.game->handleCommand("tanbao_gain " + ripe);
    test.settle();
    EXPECT_EQ(test.said.back(), "宝藏已经被挖走了");
    // Still the one request from before: digging in vain does not fetch the list again.
    EXPECT_EQ(test.sent.size(), 1u);
    test.game->handleCommand("tanbao_cancel " + ripe);
    test.settle();
    EXPECT_EQ(test.said.back(), "这里没有你的宝藏");
}

TEST(Treasures, AreNotPickedAfterALogout) {
    Treasures test;
    test.open(test.window);
    test.press("btnStart");
    // Logging out in the middle of picking has to reset both the cursor and the window, which
    // offers btnStart again.
    test.game->onLoggedOut();
    EXPECT_EQ(test.world().cursor(), 0);
    test.open(test.window);
    EXPECT_TRUE(test::seenIn(test.window, "btnStart"));
}

TEST(Treasures, FitSmallScreens) {
    Treasures test(480, 320);
    test.open(test.window);
    test.save("treasures-480x320");
    // The place used at 1280x720, with y at 570, would lie below a screen that is 320 high.
    test.press("btnStart");
    test.save("treasure-place-480x320");
    EXPECT_TRUE(test::seenIn(test.window, "btnCancel"));
}
