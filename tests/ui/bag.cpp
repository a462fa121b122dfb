/*
 * Tests the backpack, the shops, the gift window and the players' stalls against a practice server
 * in the same process. Trader gives both sides the same money and identity; a test then opens a
 * window, taps cells or calls the window's methods, and lets the answers arrive with settle before
 * it looks. Results are read from the window's CellSprite, from the role's items on the server and
 * from the last message said. Several tests delay or replace answers, because the windows must
 * cope with late, doubled and foreign ones.
 */
#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "mv/Player.h"
#include "practice/server/Bag.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/GoodsPanel.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/shop/MyShopUI.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/shop/UserShopUI.h"

using namespace stage;
using core::CsKeys;
using tooltip::CellSprite;
using ui::MyItemsUI;

namespace {

// Searches depth first in child order and returns the first grid it meets, or null if there is
// none. Most callers use the result unchecked, so the window must have built its content by then.
CellSprite* cellsIn(DisplayObject* object) {
    if (auto* cells = dynamic_cast<CellSprite*>(object)) return cells;
    auto* container = dynamic_cast<Container*>(object);
    // An object that is no container leaves the pointer null, and the loop ends before it starts.
    for (int i = 0; container && i < container->count(); ++i)
        if (CellSprite* found = cellsIn(container->at(i))) return found;
    return nullptr;
}

struct Trader : test::Play, test::Resources {
    explicit Trader(int width = 1280, int height = 720) : Play(width, height) {
        // The server's role and the client's Player keep separate balances. Both must start at
        // 1000, or the sums below would not come out the same on the two sides.
        role().state->set("money", 1000);
        mv::Player::inst().data()->set("id", role().id);
        mv::Player::inst().setMoney(1000);
    }
    void open(coe::Window& window, int slot = 0) {
        // The frames let the window build itself and send its request; settle then waits for the
        // answer.
        window.show(slot);
        frames(10);
        settle();
    }
    void tapCell(coe::Window& window, int cell) {
        // The position is the cell's corner on the stage, so 20 more each way lands inside the
        // cell.
        const Point at = cellsIn(window.contentPane())->getCellPosition(cell, true);
        tap(at.x + 20, at.y + 20);
        settle();
    }
    MyItemsUI& bag = MyItemsUI::inst();
};

}  // namespace

TEST(Backpack, ShowsPagesAndKindsAndUsesItems) {
    Trader test;
    test.open(test.bag, 1);
    test.save("backpack");
    CellSprite& cells = *cellsIn(test.bag.contentPane());
    // Cell 19 is the last of the 20 on a page, so it tells a full page from a partly filled one.
    EXPECT_FALSE(cells.isCellEmpty(19));
    EXPECT_NE(test::textsIn(&test.bag).find("1,000"), std::string::npos);

    auto panel = dynamic_cast<Container*>(test.bag.contentPane()->at(0));
    test.tap(panel->need<DisplayObject>("btnP8"));
    test.settle();
    EXPECT_TRUE(cells.isCellEmpty(19)) << "the last page";

    // Equipment only, from the first page on.
    auto tabs = dynamic_cast<Container*>(test.bag.contentPane()->at(1));
    test.tap(tabs->need<DisplayObject>("tabBaoshi"));
    test.settle();
    EXPECT_GT(cells.itemCount(), 0);
    // The last page was showing before. Gems in the first cell mean that a change of kind starts
    // again from the front.
    EXPECT_EQ(cells.getCellId(0), "i41");

    test.tap(tabs->need<DisplayObject>("tabZhuangbei"));
    test.settle();
    std::string sent;
    // Writes the request down and answers with a bare result, so the test sees the exact bytes and
    // no list comes.
    test.servers->replace(CsKeys::QCMD_MY_ITEMS, [&](practice::Session& session, practice::Role&, core::Packet&) {
        sent = test::hex(session.frame);
        session.result(CsKeys::QCMD_MY_ITEMS, 1);
    });
    test.tap(panel->need<DisplayObject>("btnP3"));
    test.settle();
    // 14 bytes in all, the command, then "equip" with its length 5, an empty second text, the
    // start 0x28 and the count 0x14. The third page of 20 begins at 2 * 20 = 40.
    EXPECT_EQ(sent, "00 0E 00 18 05 65 71 75 69 70 00 00 28 14");
}

TEST(Backpack, UsesItems) {
    Trader test;
    test.open(test.bag, 1);
    CellSprite& cells = *cellsIn(test.bag.contentPane());
    test.settle();
    // Looked up before the use, so the same cell is read again afterwards.
    const int potions = cells.findCellById("i31");
    test.bag.useItem("i31");
    test.settle();
    EXPECT_EQ(cells.getDesc(potions), "26");

    // A gem is for equipment: who taps it keeps it.
    const int gems = practice::findItem(test.role(), "i41")->integer("count");
    test.bag.useItem("i41");
    test.settle();
    EXPECT_EQ(practice::findItem(test.role(), "i41")->integer("count"), gems);
}

// By the second tap the tip of the first one lies on the cell, or waits there for its answer.
TEST(Backpack, UsesWhatIsTappedTwice) {
    Trader test(480, 320);
    test.open(test.bag, 1);
    int used = 0;
    // Only counts and answers. The server's bag does not change, so the item is still there for
    // the second round.
    test.servers->replace(CsKeys::QCMD_USE_ITEM, [&](practice::Session& session, practice::Role&, core::Packet&) {
        ++used;
        session.result(CsKeys::QCMD_USE_ITEM, 1);
    });
    CellSprite& cells = *cellsIn(test.bag.contentPane());
    const Point at = cells.getCellPosition(cells.findCellById("i2@5"), true) + Point{10, 10};
    // With no delay the tip is up by the second tap. With 400 ms its answer is still on the way,
    // since the taps are about 200 ms apart.
    for (double delay : {0, 400}) {
        SCOPED_TRACE(delay);
        test.session().faults.delay = delay;
        used = 0;
        test.tap(at.x, at.y);
        // A condition that never holds makes this a plain wait of 200 ms.
        test.until([] { return false; }, 200);
        test.save("bag-tapped-once-" + std::to_string(int(delay)));
        test.tap(at.x + 2, at.y);
        EXPECT_TRUE(test.until([&] { return used == 1; }));
        // Lets the delayed answers arrive and keeps the next round's first tap from pairing with
        // this one's last.
        test.advance(1000);
        test.settle();
    }
}

TEST(Backpack, IgnoresListsThatOthersAskedFor) {
    Trader test;
    test.open(test.bag, 1);
    CellSprite& cells = *cellsIn(test.bag.contentPane());
    // Sent past the window, as some other part of the client might do. Its answer has the same
    // command as the window's own and must not replace the list.
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_MY_ITEMS, "baoshi", "", 0, 100);
    test.settle();
    EXPECT_FALSE(cells.isCellEmpty(19));

    // Also while its own is under way.
    test.session().faults.delay = 300;
    test.bag.update();
    test.session().faults.delay = 0;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_MY_ITEMS, "baoshi", "", 0, 100);
    test.advance(100);
    test.settle();
    EXPECT_FALSE(cells.isCellEmpty(19));
    test.advance(400);
    test.settle();
    EXPECT_FALSE(test.bag.modalWaiting());
}

TEST(Backpack, SellsAndGivesBesideIt) {
    Trader test;
    test.bag.showSellPanel("r6@1", "杂货商");
    test.frames(10);
    test.settle();
    CellSprite& cells = *cellsIn(test.bag.contentPane());
    test.tapCell(test.bag, cells.findCellById("i32"));
    test.save("sell-panel");
    // Puts the open tip away, so that the next taps meet nothing but the buttons.
    tooltip::TooltipManager::inst().hide();
    test.tap(test::buttonIn(&test.bag, "全部"));
    test.tap(test::buttonIn(&test.bag, "出售"));
    test.settle();
    EXPECT_EQ(test.said.back(), "出售成功");
    // -1 means that no cell holds the item any more.
    EXPECT_EQ(cells.findCellById("i32"), -1);
    EXPECT_GT(mv::Player::inst().money(), 1000);
    test.tap(test::buttonIn(&test.bag, "关闭"));
    EXPECT_FALSE(test.bag.isShowing());
}

TEST(Backpack, SellsOnceForImpatientTapsAndAllThatThereIsByNow) {
    Trader test;
    test.bag.showSellPanel("r6@1", "杂货商");
    test.frames(10);
    test.settle();
    test.tapCell(test.bag, cellsIn(test.bag.contentPane())->findCellById("i31"));
    tooltip::TooltipManager::inst().hide();
    DisplayObject *sell = test::buttonIn(&test.bag, "出售"), *all = test::buttonIn(&test.bag, "全部");
    const auto left = [&] {
        const Record* potions = practice::findItem(test.role(), "i31");
        return potions ? potions->integer("count") : 0;
    };
    const int had = left();
    // The second tap comes after 200 ms, while the answer to the first takes 400. Exactly one
    // potion may go.
    test.session().faults.delay = 400;
    test.tap(sell);
    test.advance(200);
    test.tap(sell);
    test.advance(900);
    test.settle();
    EXPECT_EQ(left(), had - 1);

    test.session().faults.delay = 0;
    // One potion fewer while the panel stays open. If "all" still meant the earlier count, the
    // server would be asked for more than there is, and some would be left.
    test.bag.useItem("i31");
    test.settle();
    test.tap(all);
    test.tap(sell);
    test.settle();
    EXPECT_EQ(left(), 0) << test.said.back();
}

namespace {
// Carries no state of its own; the parameter is the width and height of a screen.
struct BagClasses : testing::TestWithParam<std::pair<int, int>> {};
}  // namespace
INSTANTIATE_TEST_SUITE_P(All, BagClasses,
                         testing::Values(std::pair(1280, 720), std::pair(1080, 720), std::pair(960, 640),
                                         std::pair(800, 480), std::pair(480, 320)),
                         [](const auto& info) {
                             // GoogleTest allows only letters, digits and underscores in such
                             // names, so a pair becomes for instance "1280x720".
                             return std::to_string(info.param.first) + "x" + std::to_string(info.param.second);
                         });

TEST_P(BagClasses, TipsLeaveThePanelBesideItFree) {
    const auto [width, height] = GetParam();
    Trader test(width, height);
    // Both panels are shown by the same bag window, which goes from selling to giving without
    // being closed in between.
    for (bool sells : {true, false}) {
        if (sells)
            test.bag.showSellPanel("r6@1", "杂货商");
        else
            test.bag.showGivePanel("u2", "云儿");
        test.frames(12);
        test.settle();
        // The first, the fifth and the last cell of a page, which put the tip at different places.
        for (int cell : {0, 4, 19}) {
            test.tapCell(test.bag, cell);
            coe::WindowManager& windows = coe::WindowManager::inst();
            auto* tip = dynamic_cast<tooltip::TipWindow*>(windows.at(windows.count() - 1));
            ASSERT_TRUE(tip);
            test.save("bag-tip-" + std::to_string(width) + (sells ? "-sell-" : "-give-") + std::to_string(cell));
            const Rect place = tip->boundsIn(&test.stage);
            EXPECT_LE(place.right(), width + 1);
            // The middle button depends on the panel. An overlap with any of the three would hide
            // what the player needs next.
            for (const char* button : {"全部", sells ? "出售" : "赠送", "关闭"})
                EXPECT_TRUE(place.intersection(test::buttonIn(&test.bag, button)->boundsIn(&test.stage)).empty())
                    << button;
            tooltip::TooltipManager::inst().hide();
        }
    }
}

TEST(Shops, SellForMoneyAndRefuseWithoutIt) {
    Trader test;
    ui::NPCShopUI& shop = ui::NPCShopUI::inst();
    shop.open("r6@1", makeList({"i31", "i32", "i33"}));
    test.settle();
    test.save("npc-shop");
    EXPECT_EQ(cellsIn(shop.contentPane())->itemCount(), 3);
    shop.onBuy("i31", 2, 10);
    test.settle();
    EXPECT_EQ(test.said.back(), "购买成功");
    // Two at 10 each: 1000 - 20 = 980.
    EXPECT_EQ(mv::Player::inst().money(), 980);
    // This would cost 20,000,000, so the server refuses and the balance stays.
    shop.onBuy("i31", 2000000, 10);
    test.settle();
    EXPECT_EQ(test.said.back(), "银两不足");
    EXPECT_EQ(mv::Player::inst().money(), 980);
}

// A window that was open already lies below the one in which it is asked for.
TEST(Shops, OfTheNextSellerComeToTheFront) {
    Trader test;
    ui::NPCShopUI& shop = ui::NPCShopUI::inst();
    shop.open("r6@1", makeList({"i31"}));
    test.settle();
    test.open(test.bag);
    ASSERT_FALSE(shop.isTop());
    shop.open("r7@1", makeList({"i32"}));
    test.settle();
    EXPECT_TRUE(shop.isTop());
    EXPECT_EQ(cellsIn(shop.contentPane())->getCellId(0), "i32");
}

TEST(Gifts, OfMoneyToTheNextOneDoNotWaitForTheLast) {
    Trader test;
    ui::GiveMoneyUI& gift = ui::GiveMoneyUI::inst();
    // A stalled request gets no answer, so the window would go on waiting if the next opening
    // didn't end that.
    test.servers->lines[0]->faults[CsKeys::QCMD_GIVE_MONEY] = practice::Fault::stall;
    gift.open("u2", "剑影流年");
    test.settle();
    test.press("give");
    ASSERT_TRUE(gift.modalWaiting());
    gift.open("u3", "月下独酌");
    EXPECT_FALSE(gift.modalWaiting());
}

TEST(Stalls, AreListedByTheirOwnersAndBoughtFrom) {
    Trader test;
    ui::UserShopUI& stall = ui::UserShopUI::inst();
    stall.open("u2", "云儿");
    test.frames(10);
    test.settle();
    test.open(ui::MyShopUI::inst(), 2);
    test.save("stalls");
    EXPECT_EQ(cellsIn(stall.contentPane())->itemCount(), 3);
    stall.onBuy("i41", 3, 150);
    test.settle();
    // Three gems at 150 each: 1000 - 450 = 550. They were all he had, so the cell goes as well.
    EXPECT_EQ(mv::Player::inst().money(), 550);
    EXPECT_EQ(cellsIn(stall.contentPane())->findCellById("i41"), -1);
    EXPECT_EQ(cellsIn(ui::MyShopUI::inst().contentPane())->itemCount(), 3);

    // He looks at the second page, and comes back before it has come.
    test.session().faults.delay = 300;
    test.press("btnP2");
    stall.hide();
    stall.open("u2", "云儿");
    test.advance(1000);
    test.settle();
    test.session().faults.delay = 0;
    EXPECT_EQ(cellsIn(stall.contentPane())->itemCount(), 2);

    // The seller has gone.
    stall.open("u9", "过客");
    test.frames(10);
    test.settle();
    EXPECT_EQ(test.said.back(), "对方没有摆摊");
    EXPECT_FALSE(stall.isShowing());
}

TEST(Stalls, GiveBackWhatWasHungThere) {
    Trader test;
    // Sends whatever arguments a command takes and waits for the answer, without a window in
    // between.
    const auto request = [&](int command, auto... arguments) {
        core::GameLine::inst().client().sendRequest(command, arguments...);
        test.settle();
    };
    const std::string robe = "i12@2";
    request(CsKeys::QCMD_HANG_ON_ITEM, robe, 700);
    EXPECT_EQ(practice::findItem(test.role(), robe), nullptr);
    test.said.clear();
    request(CsKeys::QCMD_VIEW_ITEM, test.role().id, robe, 0);
    // The message is evaluated only on failure, so back() is not called on the empty list.
    EXPECT_TRUE(test.said.empty()) << test.said.back();
    request(CsKeys::QCMD_HANG_OFF_ITEM, robe);
    const Record* back = practice::findItem(test.role(), robe);
    ASSERT_TRUE(back);
    // One number for two properties, 2 * 100 + 1: the robe comes back as it was hung there, and
    // the line below checks that its price is gone.
    EXPECT_EQ(back->integer("pz") * 100 + back->integer("xj"), 201);
    EXPECT_FALSE(back->has("price"));
}
