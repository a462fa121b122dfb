/*
 * Plays the lucky board against the practice servers, from the use of an item that opens it to its
 * last turn. Pressing the button sends a request and the servers' handlers answer it; the second
 * test swaps these handlers to force refusals, a bad outcome or silence. The state of the window
 * is read from its clips: on frame 1 the button can be pressed. The window is one shared instance,
 * so each step starts from what the one before left in it.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/play/LuckyBoardUI.h"

using namespace stage;
using core::CsKeys;

namespace {

struct Board : test::Play, test::Resources {
    explicit Board(int width = 1280, int height = 720) : Play(width, height) { ui::MyItemsUI::inst(); }
    void useBox() {
        servers->tell(role().id, practice::World::Deed::uses, "i71");
        settle();
    }
    DisplayObject* part(const char* name) { return test::seenIn(window, name); }
    int frame(const char* name) { return dynamic_cast<Clip&>(*part(name)).currentFrame(); }
    bool canPlay() { return frame("play_btn") == 1; }
    bool arrives() {
        // A turn ends in one of two ways: the button comes back or, after the last turn, txt_cz
        // appears instead. Waiting for the button alone would run into the limit.
        return until([this] { return canPlay() || part("txt_cz"); }, 60000);
    }
    ui::LuckyBoardUI& window = ui::LuckyBoardUI::inst();
};

}  // namespace

TEST(LuckyBoard, IsDealtByTheServersAndPlayedOut) {
    Board test;
    ui::MyItemsUI::inst().show();
    test.useBox();
    ASSERT_TRUE(test.window.isShowing());
    EXPECT_FALSE(ui::MyItemsUI::inst().isShowing());
    test.save("lucky-board");
    EXPECT_EQ(test.frame("total2"), 4) << "the digit 3";
    for (int turn = 1; turn <= 3; ++turn) {
        test.press("play_btn");
        EXPECT_FALSE(test.canPlay());
        // The digits start with 0 on frame 1, so turn 1 shows frame 2 and turn 3 shows frame 4,
        // like the total.
        EXPECT_EQ(test.frame("current2"), turn + 1);
        ASSERT_TRUE(test.arrives());
    }
    EXPECT_TRUE(test.part("txt_cz"));
    EXPECT_FALSE(test.canPlay());
    test.useBox();
    EXPECT_TRUE(test.canPlay());
    EXPECT_FALSE(test.part("txt_cz"));
}

TEST(LuckyBoard, GivesTheButtonBackUnlessTheTurnsAreOver) {
    Board test;
    // After code 7 the button comes back; after 1 and 2 it stays locked, so each round begins with
    // another box.
    const std::pair<int, bool> codes[] = {{1, false}, {2, false}, {7, true}};
    for (const auto& [code, playable] : codes) {
        test.servers->replace(CsKeys::QCMD_XYLP_TURN,
                              [code = code](practice::Session& session, practice::Role&, core::Packet&) {
                                  session.result(CsKeys::QCMD_XYLP_TURN, code, "不行");
                              });
        test.useBox();
        test.press("play_btn");
        EXPECT_EQ(test.said.back(), "不行");
        EXPECT_EQ(test.canPlay(), playable) << code;
    }
    test.servers->replace(CsKeys::QCMD_XYLP_TURN, [](practice::Session& session, practice::Role&, core::Packet&) {
        core::Packet outcome;
        // The turn is accepted with 0, yet its outcome names a cell that the board lacks; the
        // button must not stay locked for it.
        outcome.writeByte(36);
        outcome.writeByte(1);
        session.result(CsKeys::QCMD_XYLP_TURN, 0);
        session.send(CsKeys::ACMD_XYLP_TURN, outcome);
    });
    test.press("play_btn");
    EXPECT_TRUE(test.canPlay()) << "there is no such cell";
    // Without an answer the button stays locked until the line is cut.
    test.servers->replace(CsKeys::QCMD_XYLP_TURN, [](practice::Session&, practice::Role&, core::Packet&) {});
    test.press("play_btn");
    EXPECT_FALSE(test.canPlay());
    test.cutLine();
    EXPECT_TRUE(test.canPlay());
}
