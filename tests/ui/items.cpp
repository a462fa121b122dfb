/*
 * Chooses items of the bag in SelectItemDialog and puts one up for sale in GuaShouUI, with
 * practice servers whose answers a test can stall or replace. choose() opens the dialog, whose
 * callback appends each chosen id to chosen; lookAt() taps a cell and brings up the tip that holds
 * the buttons to press. Both windows are reached through inst(), so a test finds the same instance
 * that the game uses.
 */
#include <gtest/gtest.h>

#include "coe/Form.h"
#include "support/Bag.h"
#include "support/Seen.h"
#include "tooltip/ItemPanel.h"
#include "ui/ItemActions.h"
#include "ui/SelectItemDialog.h"
#include "ui/shop/GuaShouUI.h"

using namespace stage;
using core::CsKeys;
using tooltip::CellSprite;
using ui::GuaShouUI;
using ui::SelectItemDialog;

namespace {

struct Items : test::Bag {
    explicit Items(int width = 1280, int height = 720) : Bag(width, height) { tooltip::ItemActionsPort::set(&actions); }
    // The port was given the address of a member, so it has to let go before that member is
    // destroyed.
    ~Items() { tooltip::ItemActionsPort::set(nullptr); }

    void choose(std::vector<std::string> allowed = {}) {
        dialog.open("请选择要镶入的[color=#FFCC00]宝石[/color]", "baoshi", std::move(allowed),
                    [this](const std::string& rid) { chosen += rid + " "; });
    }
    CellSprite& offered() {
        // Relies on the form being the second child of the content pane and on "cells" being a
        // CellSprite; neither cast is checked.
        auto* form = static_cast<coe::Form*>(dialog.contentPane()->at(1));
        return static_cast<CellSprite&>(*form->getItemDisplayObject("cells"));
    }
    void lookAt(int cell) {
        const Point at = offered().getCellPosition(cell, true);
        // Five inside the corner, so that the tap falls into the cell and not on its edge.
        tap(at.x + 5, at.y + 5);
        settle();
    }

    ui::ItemActions actions;
    SelectItemDialog& dialog = SelectItemDialog::inst();
    std::string chosen;
};

}  // namespace

TEST(Items, AreChosenOnceOrSeveralTimes) {
    Items test;
    test.choose();
    EXPECT_TRUE(test.dialog.modalWaiting());
    test.settle();
    EXPECT_FALSE(test.dialog.modalWaiting());
    test.save("select-item");
    EXPECT_EQ(test.offered().getCellId(3), "i44");
    EXPECT_TRUE(test.offered().isCellEmpty(4));

    test.lookAt(1);
    // This button calls the callback and leaves the dialog open, so it can be tapped twice; the
    // other one, tapped further down, closes the dialog with the choice.
    test.tap(test::buttonIn(test.tip(), "连用"));
    test.tap(test::buttonIn(test.tip(), "连用"));
    EXPECT_TRUE(test.dialog.isShowing());
    // What is left of the item shows in its cell, and a count of 0 empties the cell.
    test.dialog.updateUI("i42", 1);
    EXPECT_EQ(test.offered().getDesc(1), "1");
    test.dialog.updateUI("i42", 0);
    EXPECT_TRUE(test.offered().isCellEmpty(1));
    tooltip::TooltipManager::inst().hide();

    test.lookAt(0);
    test.tap(test::buttonIn(test.tip(), "选择"));
    EXPECT_FALSE(test.dialog.isShowing());
    EXPECT_EQ(test.chosen, "i42 i42 i41 ");
    test.dialog.onSelected("i41");
    EXPECT_EQ(test.chosen, "i42 i42 i41 ") << "nobody asks any more";
}

TEST(Items, ChoosingCanBeLeftWhileTheServerIsSilent) {
    Items test(480, 320);
    // The request for the items stays without an answer, so the wait does not end by itself and
    // the cancel button has to work in spite of it.
    test.servers->lines[0]->faults[core::CsKeys::QCMD_MY_ITEMS] = practice::Fault::stall;
    test.choose();
    test.settle();
    EXPECT_TRUE(test.dialog.modalWaiting());
    test.tap(test::buttonIn(&test.dialog, "取消"));
    test.frames(20);
    EXPECT_FALSE(test.dialog.isShowing());
}

TEST(Items, OthersThanTheAllowedLeaveTheirPlacesEmpty) {
    Items test(800, 480);
    test.choose({"i41", "i43"});
    // The list that another screen asked for.
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_MY_ITEMS, "etc", "lingfu", 0, 100);
    test.settle();
    test.save("select-item-middle");
    std::string ids;
    for (int i = 0; i < 5; ++i) ids += test.offered().getCellId(i) + ",";
    // The items i42 and i44 are not allowed. Their cells 1 and 3 stay empty, and i43 keeps cell 2
    // instead of moving up.
    EXPECT_EQ(ids, "i41,,i43,,,");
}

TEST(Items, ArePutOnTheStallAtAPrice) {
    Items test;
    std::string asked;
    // The handler goes onto each line, so it does not matter which one the player is on.
    for (const auto& line : test.servers->lines)
        line->replace(CsKeys::QCMD_HANG_ON_ITEM, [&](practice::Session& session, core::Packet& request) {
            // The reads have to follow the order of the packet: first the id, then the price.
            asked = request.readString();
            asked += " " + std::to_string(request.readInt());
            session.result(CsKeys::QCMD_HANG_ON_ITEM, 0, "已挂售");
        });
    test.look("i31");
    test.tap(test::buttonIn(test.tip(), "挂售"));
    GuaShouUI& prices = GuaShouUI::inst();
    ASSERT_TRUE(prices.isShowing());
    test.save("gua-shou");
    EXPECT_TRUE(test::buttonIn(&prices, "挂售"));
    auto* form = static_cast<coe::Form*>(prices.contentPane()->at(1));
    EXPECT_EQ(form->getText("count"), "1");
    form->setText("count", "25");
    test.tap(test::buttonIn(&prices, "挂售"));
    test.settle();
    EXPECT_EQ(asked, "i31 25");
    EXPECT_EQ(test.said, std::vector<std::string>{"已挂售"});
    EXPECT_FALSE(prices.isShowing());

    // Given a price, the window is there to change it: the field starts with 25 and the button has
    // another caption.
    prices.setItem("i31", 25);
    EXPECT_EQ(form->getText("count"), "25");
    EXPECT_TRUE(test::buttonIn(&prices, "改价"));
}
