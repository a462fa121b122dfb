#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "mv/Player.h"
#include "stage/text/TextField.h"
#include "support/Play.h"
#include "ui/bag/GiveMoneyUI.h"

using namespace stage;
using core::CsKeys;
using ui::GiveMoneyUI;

namespace {

struct Gift : test::Play {
    Gift() {
        role().state->set("money", 500);
        mv::Player::inst().setMoney(500);
        window.open("u2", "云儿");
        frames(12);
    }
    DisplayObject* part(const char* name) {
        return static_cast<coe::Form*>(window.contentPane()->at(0))->getItemDisplayObject(name);
    }
    void give(const char* amount) {
        tap(part("count"));
        static_cast<TextField*>(part("count"))->setText(amount);
        tap(part("give"));
    }
    GiveMoneyUI& window = GiveMoneyUI::inst();
};

}  // namespace

TEST(Screens, GiveMoneyAndSayWhatTheServerAnswered) {
    Gift test;
    test.save("give-money");
    test.give("200");
    EXPECT_TRUE(test.window.modalWaiting());
    test.settle();
    EXPECT_EQ(test.said, std::vector<std::string>{"赠送成功"});
    EXPECT_EQ(test.role().state->num("money"), 300);
    EXPECT_FALSE(test.window.isShowing());

    test.window.open("u2", "云儿");
    test.give("301");
    test.settle();
    EXPECT_EQ(test.said.back(), "银两不足");
}

TEST(Screens, TakeOnlyTheirOwnResults) {
    Gift test;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_GIVE_MONEY, "u2", 1);  // another window's
    test.settle();
    EXPECT_TRUE(test.said.empty());
    EXPECT_TRUE(test.window.isShowing());

    // An answer that comes after the window was closed is still told.
    test.session().faults.delay = 500;
    test.give("2000");
    test.window.hide();
    test.advance(600);
    test.settle();
    EXPECT_EQ(test.said, std::vector<std::string>{"银两不足"});
}

TEST(Screens, AreUncoveredWhenTheLineIsCut) {
    Gift test;
    test.servers->replace(CsKeys::QCMD_GIVE_MONEY, [](practice::Session&, practice::Role&, practice::Packet&) {});
    test.give("1");
    test.settle();
    EXPECT_TRUE(test.window.modalWaiting());
    test.cutLine();
    EXPECT_FALSE(test.window.modalWaiting());
}
