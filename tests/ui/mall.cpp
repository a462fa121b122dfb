/*
 * Shops in the mall window against the practice servers, whose handlers are replaced where a test
 * needs refusals, empty lists or silence. The role gets its money before the window opens, so the
 * first amounts shown are known. A request for goods makes the window wait, and the tests check
 * that an answer or a cut line ends that wait. Answers can be late, so what is shown must depend
 * on the tab that is open when they arrive.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/mall/MallUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::MallUI;

namespace {

struct Mall : test::Play, test::Resources {
    explicit Mall(int width = 1280, int height = 720) : Play(width, height) {
        role().state->set("xianbi", 100);
        role().state->set("lijin", 40);
        open(window);
    }
    // Every frame that asks for goods or buys some.
    void record(int command) {
        // The replaced handler keeps the frame as hex and refuses with code 1, so nothing is sold
        // and each request leaves one message.
        servers->replace(command, [this, command](Session& session, Role&, Packet&) {
            sent.push_back(test::hex(session.frame));
            session.result(command, 1, "请稍后再来");
        });
    }
    std::string text(const char* name) { return static_cast<TextField*>(test::seenIn(window, name))->text(); }
    bool shows(const std::string& words) { return test::textsIn(&window).find(words) != std::string::npos; }

    MallUI& window = MallUI::inst();
    std::vector<std::string> sent;
};

}  // namespace

TEST(Mall, SellsForBothCurrencies) {
    Mall test;
    test.save("mall");
    EXPECT_EQ(test.text("txtMoney"), "100");
    EXPECT_EQ(test.text("txtLiJin"), "40");
    EXPECT_FALSE(test::seenIn(test.window, "btnJiJin"));

    test.press("九转还丹");
    test.save("mall-goods");
    // Ten pieces at 3 each take 30 from the 100.
    test.press("10");
    test.press("购买");
    EXPECT_EQ(test.said.back(), "购买成功");
    EXPECT_EQ(test.text("txtMoney"), "70");

    test.press("tab4");
    EXPECT_TRUE(test.shows("桂花糕"));
    EXPECT_EQ(test.text("txtPrice"), "20");  // the last one's
    test.press("桂花糕");
    // This tab is paid from the other purse: 40 falls to 38, while the 70 stay.
    test.press("购买");
    EXPECT_EQ(test.text("txtLiJin"), "38");
    EXPECT_EQ(test.text("txtMoney"), "70");
    test.press("竹编小匣");
    test.press("5");
    // Five of these cost more than the 38 left. The refusal must change no amount and must not
    // leave the window waiting.
    test.press("购买");
    EXPECT_EQ(test.said.back(), "礼金不足");
    EXPECT_EQ(test.text("txtLiJin"), "38");
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(Mall, AsksForGoodsAndBuysThem) {
    Mall test;
    for (int command : {CsKeys::QCMD_GET_MALL_ITEMS, CsKeys::QCMD_BUY_ITEM_FROM_MALL}) test.record(command);
    // Pressing the tab that is already open asks again, so the same frame is expected twice.
    test.press("tab3");
    test.press("tab3");
    test.window.buy("i36", 0);
    test.settle();
    EXPECT_EQ(test.sent,
              (std::vector<std::string>{"00 05 00 70 04", "00 05 00 70 04", "00 0C 00 71 03 69 33 36 00 00 00 00"}));
    EXPECT_EQ(test.said, std::vector<std::string>(3, "请稍后再来"));
}

TEST(Mall, ShowsTheGoodsOfItsTabOnly) {
    Mall test;
    // With slow answers, requests from before the window was closed and from the first tab are
    // still under way when tab4 is pressed.
    test.session().faults.delay = 300;
    test.window.update();  // its answer comes when the window has been opened again
    test.window.hide();
    test.window.show();
    test.until([&] { return !test.window.modalWaiting(); }, 2000);
    test.press("tab4");
    test.until([&] { return !test.window.modalWaiting(); }, 2000);
    // Gives late answers time to arrive; they must not put the first tab's goods into this one.
    test.advance(700);
    test.settle();
    EXPECT_TRUE(test.shows("桂花糕"));
    EXPECT_FALSE(test.shows("九转还丹"));

    test.servers->replace(CsKeys::QCMD_GET_MALL_ITEMS, [](Session& session, Role&, Packet& request) {
        Packet none;
        // The answer repeats the tab it was asked for and lists nothing, which must empty the page
        // rather than leave the old goods.
        none.writeByte(request.readByte());
        session.send(CsKeys::ACMD_GET_MALL_ITEMS, none);
    });
    test.session().faults.delay = 0;
    test.window.update();
    test.settle();
    EXPECT_FALSE(test.shows("桂花糕"));

    // No answer comes at all, so the window goes on waiting until the cut line releases it.
    test.servers->replace(CsKeys::QCMD_GET_MALL_ITEMS, [](Session&, Role&, Packet&) {});
    test.window.update();
    test.settle();
    EXPECT_TRUE(test.window.modalWaiting());
    test.cutLine();
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(Mall, FitsSmallScreens) {
    Mall test(480, 320);
    test.save("mall-480x320");
    // On the smallest stage the goods must still be listed, not just the frame around them.
    EXPECT_TRUE(test.shows("九转还丹"));
}
