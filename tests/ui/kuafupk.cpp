/*
 * Plays the arena and the expedition against practice servers, from the request over the window to
 * what the servers record. Arena gives the role its scores and money. Its hold() makes the servers
 * note a request in sent and leave it open, so that a test decides when answers come and in which
 * order. Expedition adds the packets with which the servers invite a player and report who is
 * ready. Its tests are mostly about invitations that overlap, late answers and changes of the
 * line.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "mv/Player.h"
#include "practice/server/Bag.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/kuafupk/EnterPkUI.h"
#include "ui/kuafupk/ExchangePrizeUI.h"
#include "ui/kuafupk/InstanceEnquireUI.h"
#include "ui/kuafupk/JinFenExchangeUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;

namespace {

struct Arena : testing::Test, test::Play {
    Arena() {
        // The tests count from these numbers: a win adds 30 to sc0, a prize takes 20 from it, and
        // an exchange moves points from sc0 to sc1.
        role().state->set("arena", makeRecord({{"sc0", 2720}, {"sc1", 310}}));
        role().state->set("money", 20000);
    }
    ui::JinFenExchangeUI& scores = ui::JinFenExchangeUI::inst();
    ui::ExchangePrizeUI& prizes = ui::ExchangePrizeUI::inst();
    std::vector<std::string> sent;

    // The servers write down such a request and leave it open.
    void hold(int command) {
        // This counts from the call on, so what a test wants answered properly has to be sent
        // before it.
        servers->replace(command,
                         [this](Session& session, Role&, Packet&) { sent.push_back(test::hex(session.frame)); });
    }
    static std::string text(const Container& in, const char* name) {
        auto* field = dynamic_cast<TextField*>(test::seenIn(in, name));
        // A field that is missing gives a text that no check expects, so the test reports it
        // instead of following a null pointer.
        return field ? field->text() : "(none)";
    }
    void take(const char* prize) {
        // The row is the parent of the text that names the prize, which picks the button of that
        // row among several of the same name. The prize must be on the screen already.
        const auto* row = dynamic_cast<Container*>(test::sayingIn(prizes, prize)->parent());
        tap(test::seenIn(*row, "btnChange"));
        settle();
    }
    // Asks the servers and not the client, so it tells where the role really stands.
    std::string scene() { return servers->land->visitor(role().id)->scene; }
};

}  // namespace

TEST_F(Arena, IsEnteredWithoutAWindowAndLeft) {
    const std::string from = scene();
    open(ui::EnterPkUI::inst());
    // Opening it sends the request to enter at once; no window stays on the screen.
    EXPECT_FALSE(ui::EnterPkUI::inst().isShowing());
    EXPECT_EQ(scene(), "s30");
    EXPECT_TRUE(said.empty());
    frames(20);
    save("arena");
    servers->tell(role().id, practice::World::Deed::kills, "r111");
    // The win over r111 is worth 30: 2720 + 30 = 2750.
    EXPECT_EQ(role().state->record("arena")->integer("sc0"), 2750);
    open(ui::EnterPkUI::inst());
    EXPECT_EQ(said.back(), "你已经在擂台上了");
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_IS_BACK_AREA);
    settle();
    // The way back leads to the scene from which the arena was entered, so that had to be noted at
    // the start.
    EXPECT_EQ(scene(), from);
}

TEST_F(Arena, ExchangesItsScores) {
    open(scores);
    save("arena-scores");
    EXPECT_EQ(text(scores, "txtTong"), "2720");
    EXPECT_EQ(text(scores, "txtYin2"), "310");
    auto* amount = dynamic_cast<TextField*>(test::seenIn(scores, "txt1"));
    EXPECT_EQ(amount->text(), "0");
    amount->setText("12");
    press("btnChange1");
    EXPECT_EQ(said.back(), "兑换成功");
    // One point of the higher kind costs ten of the lower: 2720 - 12 * 10 = 2600, and 310 + 12 =
    // 322.
    EXPECT_EQ(text(scores, "txtTong"), "2600");
    EXPECT_EQ(text(scores, "txtYin1"), "322");

    hold(CsKeys::QCMD_IS_SCORE_EXCHANGE);
    press("tabJin");
    // This is no number for the field, yet the request still goes out.
    dynamic_cast<TextField*>(test::seenIn(scores, "txt3"))->setText("九");
    press("btnChange3");
    EXPECT_EQ(sent, std::vector<std::string>{"00 0A 00 D5 03 00 00 00 00 02"});
    // The request is still open, and no answer can come over a lost line, so the cut has to end
    // the wait.
    cutLine();
    EXPECT_FALSE(scores.modalWaiting());
}

TEST_F(Arena, GivesPrizesForThem) {
    open(prizes);
    save("arena-prizes");
    take("回春丹");
    EXPECT_EQ(said.back(), "换到了回春丹");
    // The prize cost 20 of the 2720 points. The one on the next tab costs more than the role has
    // of its kind, and the server refuses it.
    EXPECT_EQ(role().state->record("arena")->integer("sc0"), 2700);
    press("tabZuan");
    take("攻击石(4级)");
    EXPECT_EQ(said.back(), "积分不足，去擂台上赢一些吧");
    hold(CsKeys::QCMD_IS_ARENA_DH_ITEMS);
    press("tabZuan");
    EXPECT_EQ(sent, std::vector<std::string>{"00 05 00 D6 03"}) << "the same tab asks again";
}

TEST_F(Arena, ShowsThePrizesOfItsTabOnly) {
    open(prizes);
    hold(CsKeys::QCMD_IS_ARENA_DH_ITEMS);
    const auto answer = [this](const char* prize) {
        session().sendJson(CsKeys::ACMD_DH_IS_ARENA_ITEMS,
                           makeRecord({{"ls", makeList({makeRecord({{"id", "i1"}, {"na", prize}})})}}));
        settle();
    };
    // It is closed and opened again before the answer, so that a second one like it is still to come.
    prizes.update();
    prizes.hide();
    open(prizes);
    answer("铜奖");
    press("tabZuan");
    answer("铜奖");
    EXPECT_FALSE(test::sayingIn(prizes, "铜奖"));
    answer("钻奖");
    EXPECT_FALSE(prizes.modalWaiting());
    hold(CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA);
    // The row is found by the prize of the last answer, so this also shows that the list on the
    // screen is the one that can be bought from.
    take("钻奖");
    EXPECT_EQ(sent.back(), "00 0C 00 D7 03 02 69 31 00 00 00 01");
}

namespace {

struct Expedition : Arena {
    ui::InstanceEnquireUI& window = ui::InstanceEnquireUI::inst();

    // The player and two others, who say that they are ready after a moment.
    void gather() {
        role().team = "t77";
        // Two companions in the team of the player; the window then counts two who are still
        // awaited.
        for (int i : {20, 21}) servers->people[i].team = "t77";
    }
    void invite(const char* host, const char* instance) {
        Packet query;
        // The strings follow the order in which the client reads them: the instance, the question,
        // the host's id and name, then id and name of each companion. The host's id serves as his
        // name too.
        for (const std::string& text :
             {std::string(instance), std::string(host) + "<请>你去" + instance, std::string(host), std::string(host),
              std::string("u8"), std::string("阿八"), std::string("u9"), std::string("阿九")})
            query.writeString(text);
        session().send(CsKeys::ACMD_FB_QUERY, query);
        settle();
    }
    void isReady(const char* user) {
        Packet message;
        message.writeString(user);
        session().send(CsKeys::ACMD_FB_CONFIRM, message);
        settle();
    }
    std::string seen() { return test::textsIn(&window); }
    int count(const std::string& words) {
        int found = 0;
        const std::string all = seen();
        // Each search goes on behind the last find, so finds do not overlap. The words must not be
        // empty, or the loop would stay in its place.
        for (size_t at = 0; (at = all.find(words, at)) != std::string::npos; at += words.size()) ++found;
        return found;
    }
};

}  // namespace

TEST_F(Expedition, GoesWhenAllAreReady) {
    // The role has no team yet, so the server answers with advice and no window opens. The same
    // touch works after gather().
    core::GameLine::inst().client().send(CsKeys::QCMD_TOUCH_NPC, {"r6@1", "expedition"});
    settle();
    EXPECT_EQ(said.back(), "谷里凶险，先找几个队友再来");
    gather();
    core::GameLine::inst().client().send(CsKeys::QCMD_TOUCH_NPC, {"r6@1", "expedition"});
    settle();
    ASSERT_TRUE(window.isShowing());
    save("instance");
    EXPECT_EQ(count("等待中"), 2);
    press("btn");
    EXPECT_FALSE(window.isShowing());
    // The companions answer after a moment of their own, which is why this wait is given a longer
    // limit.
    EXPECT_TRUE(until([&] { return scene() == "s16"; }, 4000));
    EXPECT_EQ(servers->land->figureOf(servers->people[20].id)->scene, "s16");
    settle();
    EXPECT_EQ(said.back(), "大家都到齐了，小心脚下");
}

TEST_F(Expedition, IsNotHeldUpByTheOneBefore) {
    hold(CsKeys::QCMD_FB_CONFIRM);
    hold(CsKeys::QCMD_FB_ENTER);
    invite("u7", "甲谷");
    window.hide();
    // The word of the host starts the entry although the player has closed the window; the request
    // to enter stays open from here on.
    isReady("u7");
    ASSERT_EQ(sent, std::vector<std::string>{"00 04 00 8C"});
    invite("u6", "乙谷");
    EXPECT_NE(seen().find("乙谷"), std::string::npos);
    // The open request belongs to the first invitation, so the window for the second must not wait
    // for it.
    EXPECT_FALSE(window.modalWaiting());

    // The next one waits its turn, also when the game goes on over another line.
    invite("u5", "丙谷");
    press("btn");
    EXPECT_TRUE(window.modalWaiting());
    // The confirmation was sent over the old line and will not be answered on the new one. The
    // wait has to end, and the invitation has to stay, with the third still behind it.
    servers->redirect(session(), "u1", 1);
    EXPECT_TRUE(until([&] { return !window.modalWaiting(); }));
    settle();
    EXPECT_NE(seen().find("乙谷"), std::string::npos) << seen();
}

TEST_F(Expedition, AsksToEnterOnceThoughTheLineChanges) {
    hold(CsKeys::QCMD_FB_ENTER);
    const auto changeLine = [&](size_t line) {
        servers->redirect(session(), "u1", line);
        EXPECT_TRUE(until([&] { return !window.modalWaiting(); }));
        settle();
    };
    invite("u7", "甲谷");
    invite("u6", "乙谷");
    // The invitation of u6 is still waiting its turn, so his word is kept but sends nothing yet.
    // That of u7 is on the screen, and his word sends the one request counted below.
    isReady("u6");
    isReady("u7");
    changeLine(1);
    EXPECT_EQ(sent.size(), 1u);

    // The host of the next one was ready while it waited its turn.
    window.hide();
    settle();
    EXPECT_EQ(sent.size(), 2u);
    // Neither change of line may repeat a request to enter that has already been sent.
    changeLine(0);
    EXPECT_EQ(sent.size(), 2u);
}

TEST_F(Expedition, ShowsWhoIsReadyAndOneInvitationAfterTheOther) {
    hold(CsKeys::QCMD_FB_CONFIRM);
    hold(CsKeys::QCMD_FB_ENTER);
    invite("u7", "甲谷");
    EXPECT_NE(seen().find("u7<请>你去甲谷"), std::string::npos) << seen();
    invite("u6", "乙谷");
    EXPECT_EQ(seen().find("乙谷"), std::string::npos);
    press("btn");
    isReady("u8");
    // Of u8 and u9 only the second is still awaited.
    EXPECT_EQ(count("等待中"), 1);
    EXPECT_TRUE(window.modalWaiting()) << "its own answer is still to come";
    // The answer to the player's own confirmation makes room for the next invitation. What u8 said
    // meanwhile counts there too, so again one is awaited.
    session().result(CsKeys::QCMD_FB_CONFIRM, 0, "好");
    settle();
    EXPECT_NE(seen().find("乙谷"), std::string::npos);
    EXPECT_EQ(count("等待中"), 1) << "he was ready meanwhile";
    EXPECT_EQ(sent, std::vector<std::string>{"00 07 00 8B 02 75 37"});

    // With him who asked all go, even if the player has closed the window.
    window.hide();
    isReady("u6");
    EXPECT_EQ(sent.back(), "00 04 00 8C");
    // A refused entry is told to the player and must not bring the closed window back.
    session().result(CsKeys::QCMD_FB_ENTER, 1, "人没到齐");
    settle();
    EXPECT_EQ(said.back(), "人没到齐");
    EXPECT_FALSE(window.isShowing());

    // The first is shown at once and the others wait. The newer requests of u5 replace his older
    // one in the queue, so 丁谷 does not come up. Of those that wait, the one that came last is
    // shown first: after 丙谷 comes 戊谷, then 乙谷.
    for (auto [host, instance] :
         {std::pair("u5", "丙谷"), {"u3", "甲谷"}, {"u4", "乙谷"}, {"u5", "丁谷"}, {"u5", "戊谷"}})
        invite(host, instance);
    // Who asks again and again is shown once more, with what he asked last.
    for (const char* instance : {"丙谷", "戊谷"}) {
        EXPECT_NE(seen().find(instance), std::string::npos) << instance;
        window.hide();  // as the back key does
        settle();
    }
    EXPECT_NE(seen().find("乙谷"), std::string::npos);

    // The next role knows nothing of it.
    game->onLoggedOut();
    EXPECT_FALSE(window.isShowing());
    const size_t before = sent.size();
    // The invitations went with the role, so a host who is ready now must not make the next role
    // send anything.
    isReady("u5");
    EXPECT_EQ(sent.size(), before);
}
