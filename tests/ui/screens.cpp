/*
 * Drives game windows through taps against the practice server and checks when they wait, close,
 * speak and ask again. Gift opens the money window for a player who holds 500, and give fills in
 * an amount and presses the button. The tests then disturb the answer with a delay, silence, a cut
 * line or a move to another line. modalWaiting tells whether a window is still covered, and said
 * keeps the messages to the player in order.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "core/GameLine.h"
#include "mv/Player.h"
#include "stage/text/TextField.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/character/UserInfoUI.h"
#include "ui/chengjiu/ChengJiuUI.h"
#include "ui/nation/NationDialogs.h"
#include "ui/shop/GuaShouUI.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/zhenying/ShenZhiNationUI.h"

using namespace stage;
using core::CsKeys;
using ui::GiveMoneyUI;

namespace {

// The 500 is set both in the server's role and in the client's player, so the two sides agree
// before the window opens. The frames let the window come up before a part is looked for.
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
    // Taps the count field before its text is replaced and does not wait after sending, so the
    // caller has to settle before the result can be read.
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
    // One more than the 300 that are left of 500 after 200 were given, so the server has to
    // refuse.
    test.give("301");
    test.settle();
    EXPECT_EQ(test.said.back(), "银两不足");
}

TEST(Screens, TakeOnlyTheirOwnResults) {
    Gift test;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_GIVE_MONEY, "u2", 1);  // nobody waits for it
    test.settle();
    EXPECT_EQ(test.said, std::vector<std::string>{"赠送成功"});
    EXPECT_TRUE(test.window.isShowing());

    // An answer that comes after the window was closed is still told.
    test.session().faults.delay = 500;
    // 2000 is more than the role has, so a refusal is due, and the delay of 500 brings it when the
    // window is already hidden.
    test.give("2000");
    test.window.hide();
    test.advance(600);
    test.settle();
    EXPECT_EQ(test.said, (std::vector<std::string>{"赠送成功", "银两不足"}));
}

TEST(Screens, AreUncoveredWhenTheLineIsCut) {
    Gift test;
    // Takes the request and sends nothing back, so settling does not end the wait and the cut has
    // to.
    test.servers->replace(CsKeys::QCMD_GIVE_MONEY, [](practice::Session&, practice::Role&, practice::Packet&) {});
    test.give("1");
    test.settle();
    EXPECT_TRUE(test.window.modalWaiting());
    test.cutLine();
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(Screens, OfWhichTheArtIsTheFrameCloseWhileTheyWait) {
    test::Play test;
    ui::NPCShopUI& shop = ui::NPCShopUI::inst();
    // The finders run after a window is opened, since its parts are looked up at the call and not
    // when the table is built.
    const auto cross = [&] { return shop.contentPane()->at(shop.contentPane()->count() - 1); };
    const auto called = [](coe::Window& window, const char* name) {
        return [&window, name] { return test::controlIn(window, name); };
    };
    const std::pair<coe::Window&, std::function<DisplayObject*()>> cases[] = {
        {shop, cross},
        {ui::nation::JuanZengUI::inst(), called(ui::nation::JuanZengUI::inst(), "btnClose")},
        {ui::GuaShouUI::inst(), called(ui::GuaShouUI::inst(), "取消")},
        {ui::ShenZhiNationUI::inst(), called(ui::ShenZhiNationUI::inst(), "close_btn")},
    };
    ui::ShenZhiNationUI::inst().writeShenZhi(100);
    for (const auto& [window, control] : cases) {
        test.open(window);
        // The wait is forced without a request, so no answer can lift it before the close control
        // is tapped.
        window.showModalWait();
        test.tap(control());
        test.advance(500);  // it may slide out
        EXPECT_FALSE(window.parent()) << typeid(window).name();
    }
}

TEST(Screens, AskAgainOnTheNextLine) {
    Gift test;
    ui::ChengJiuUI& window = ui::ChengJiuUI::inst();
    for (bool endsFirst : {false, true}) {
        SCOPED_TRACE(endsFirst);
        const size_t next = endsFirst ? 0 : 1;
        const Ref<practice::Session> old(&test.session());
        test.servers->lines[1 - next]->faults[CsKeys::QCMD_CJ_INFO] = practice::Fault::stall;
        test.open(window);
        EXPECT_TRUE(window.modalWaiting());
        std::vector<int>& heard = test.servers->lines[next]->heard;
        heard.clear();
        test.servers->redirect(*old, "u1", next);
        if (endsFirst) {  // by the server, before there is another
            old->close();
            test.until([] { return !core::GameLine::inst().client().connection().connected(); });
            ui::UserInfoUI::inst().open("u2");
        }
        // Exactly one: a request that was lost gives 0 and one that was repeated gives 2, and
        // either fails.
        const auto answered = [&](coe::Window& asker, int request) {
            return test.until([&] { return std::ranges::count(heard, request) == 1 && !asker.modalWaiting(); });
        };
        EXPECT_TRUE(answered(window, CsKeys::QCMD_CJ_INFO));
        if (endsFirst) {
            EXPECT_TRUE(answered(ui::UserInfoUI::inst(), CsKeys::QCMD_VIEW_USER)) << "asked between them";
        }
        test.settle();
        window.hide();
    }
}

TEST(Screens, ShareTheAnswersOfOneRequest) {
    Gift test;
    struct Asker : coe::Window {
        void onMade() override {
            Window::onMade();
            // The space ends each entry, so an answer heard twice would show as "u2 u2 ".
            hearAnswer(CsKeys::ACMD_VIEW_USER, CsKeys::QCMD_VIEW_USER,
                       {this, "user", [this](const Value& user) { heard += user["id"].str() + " "; }});
        }
        bool isMyAnswer(int, const Value& user) override { return user["id"].view() == id; }
        // Drops an earlier wait and sets id before asking, because isMyAnswer compares the answer
        // with id.
        void look(const char* whom) {
            endWaits();
            id = whom;
            ask(CsKeys::QCMD_VIEW_USER, {this, "refused", [this](const Value&) { heard += "refused "; }}, id);
        }
        std::string id, heard;
    };
    auto first = make<Asker>(), second = make<Asker>();
    first->show();
    second->show();

    // Data reaches each whom it fits, and each answer takes one question off the list.
    first->look("u2");
    second->look("u2");
    EXPECT_TRUE(first->modalWaiting());
    test.settle();
    EXPECT_EQ(first->heard, "u2 ");
    EXPECT_EQ(second->heard, "u2 ");
    EXPECT_FALSE(first->modalWaiting() || second->modalWaiting());

    // A refusal belongs to the first who waits, and is told once; who was closed does not hold up the next.
    first->heard = second->heard = "";
    test.session().faults.delay = 200;
    first->look("nobody");
    second->look("u2");
    // Hiding the asker does not give its place away: the refusal still has to reach it and not
    // second.
    first->hide();
    test.session().faults.delay = 0;
    test.advance(300);
    test.settle();
    EXPECT_EQ(first->heard, "refused ");
    EXPECT_EQ(second->heard, "u2 ");
    EXPECT_EQ(test.said.size(), 1u);

    // An answer that never came covers no later opening.
    test.servers->lines[0]->faults[CsKeys::QCMD_VIEW_USER] = practice::Fault::stall;
    second->look("u3");
    test.settle();
    EXPECT_TRUE(second->modalWaiting());
    second->hide();
    second->show();
    EXPECT_FALSE(second->modalWaiting());
}
