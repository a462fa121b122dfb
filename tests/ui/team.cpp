/*
 * Plays the life of a team through the social window and the window of its members: founding,
 * joining, inviting, sending away and leaving. Each test runs in the Teams fixture against
 * practice servers. It either lets them answer as usual or calls hold() to leave a request open
 * and answer() to settle it later, so the state in between can be checked. Texts on display, words
 * said, frames sent and the servers' own record of the team are compared.
 */
#include <gtest/gtest.h>

#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/friend/SnsUI.h"
#include "ui/team/TeamDetailUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::SnsUI;
using ui::TeamDetailUI;

namespace {

struct Teams : testing::Test, test::Play {
    SnsUI& window = SnsUI::inst();
    std::vector<std::string> sent;

    void open() {
        ui::SnsUI::inst().openTeam();
        settle();
        frames(12);
    }
    // The servers write down such a request and leave it open.
    void hold(int command) {
        // Nothing is sent back, so the window goes on waiting until the test calls answer().
        servers->replace(command,
                         [this](Session& session, Role&, Packet&) { sent.push_back(test::hex(session.frame)); });
    }
    // Code 0 stands for success in these tests and 1 for a refusal.
    void answer(int command, int code, const char* words) {
        session().result(command, code, words);
        settle();
    }
    bool sees(const char* words) { return test::textsIn(&window).find(words) != std::string::npos; }
    bool told(const char* words) {
        // The list is checked for being empty first, since back() may not be called on an empty
        // one. If the words don't come in time the result is false.
        return until([&] { return !said.empty() && said.back() == words; });
    }
    void pressRow(const char* name) {
        const Rect place = test::controlIn(stage, name)->boundsIn(&stage);
        // Taps near the upper left corner of the row, well away from the place 460 further right
        // where another test joins a team.
        tap(place.x + 10, place.y + 10);
        settle();
    }
    // Of the first team nearby whose leader says yes.
    void joinATeam() {
        ui::TeamDetailUI::inst().open("u105");
        settle();
        press("加入队伍");
        // A failure here leaves this function alone, and the test that called it runs on.
        ASSERT_TRUE(told("你加入了队伍"));
        settle();
    }
};

}  // namespace

TEST_F(Teams, AreFoundedAndLeft) {
    open();
    save("teams");
    EXPECT_TRUE(sees("无") && sees("创建"));
    // Requests for a team's members stay open from here on. The row says that there is no team,
    // and tapping it must not open their window.
    hold(CsKeys::QCMD_TEAM_VIEW);
    pressRow("无");
    EXPECT_FALSE(TeamDetailUI::inst().isShowing());
    press("创建");
    ASSERT_FALSE(said.empty());
    EXPECT_EQ(said.back(), "队伍已创建，可以邀请朋友了");
    EXPECT_TRUE(sees("小龙队(1人)")) << test::textsIn(&window);
    // The player's own record and the servers' must name the same team.
    EXPECT_EQ(mv::Player::inst().teamId(), role().team);
    press("退出");
    EXPECT_EQ(said.back(), "你离开了队伍");
    EXPECT_TRUE(sees("无"));
}

// By the second tap the button says the opposite.
TEST_F(Teams, SurviveADoubleTap) {
    open();
    // The place is taken once, before the first tap, so both taps hit the same spot even though
    // the button has changed in between.
    const Rect place = test::controlIn(stage, "创建")->boundsIn(&stage);
    for (int i = 0; i < 2; ++i) {
        tap(place.x + place.width / 2, place.y + place.height / 2);
        until([] { return false; }, 200);
    }
    EXPECT_TRUE(sees("退出"));
    // The whole list is compared, so a word about leaving would fail the test too.
    EXPECT_EQ(said, std::vector<std::string>{"队伍已创建，可以邀请朋友了"});
}

TEST_F(Teams, AreLeftForOthersWithoutAWordOfIt) {
    // The player believes himself in a team, so joining another has to begin with leaving this
    // one.
    mv::Player::inst().data()->set("team_id", "t9");
    open();
    hold(CsKeys::QCMD_TEAM_QUIT);
    hold(CsKeys::QCMD_TEAM_JOIN);
    const Rect first = test::controlIn(window, "林青禾队(1人)")->boundsIn(&stage);
    tap(first.x + 460, first.y + 20);
    settle();
    // One tap sends both requests, leaving before joining. The test must stop here if one is
    // absent, as both are read next.
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0], "00 04 00 3C");
    EXPECT_EQ(sent[1], "00 0A 00 39 00 04 75 31 30 31");
    answer(CsKeys::QCMD_TEAM_QUIT, 0, "你离开了队伍");
    // The success of leaving is kept quiet and doesn't end the waiting; that is left to the answer
    // about joining.
    EXPECT_TRUE(window.modalWaiting());
    EXPECT_TRUE(said.empty());
    answer(CsKeys::QCMD_TEAM_JOIN, 0, "你加入了队伍");
    EXPECT_FALSE(window.modalWaiting());
    EXPECT_EQ(said, std::vector<std::string>{"你加入了队伍"});
}

TEST_F(Teams, ShowTheirMembersAndGoOnceTheyAreLeft) {
    joinATeam();
    TeamDetailUI& members = TeamDetailUI::inst();
    EXPECT_TRUE(members.isTop()) << "not below the social window";
    frames(20);
    save("team");
    EXPECT_NE(test::textsIn(&members).find("小龙"), std::string::npos);
    // The servers send a new list of members without being asked, and the window must take it
    // over.
    const Value team = makeRecord({{"dz", "u105"},
                                   {"ms", makeList({makeRecord({{"id", "u105"}, {"na", "新来的"}}),
                                                    makeRecord({{"id", role().id}, {"na", "小龙"}})})}});
    session().sendJson(CsKeys::ACMD_VIEW_TEAM, team);
    settle();
    EXPECT_NE(test::textsIn(&members).find("新来的"), std::string::npos) << "nobody asked";
    pressRow("小龙");
    // The menu for the player's own row must not offer to send himself away.
    EXPECT_EQ(test::buttonsIn(coe::WindowManager::inst().getTopWindow()).find("请出队伍"), std::string::npos);
    coe::WindowManager::inst().getTopWindow()->hide();

    hold(CsKeys::QCMD_TEAM_QUIT);
    press("退出队伍");
    answer(CsKeys::QCMD_TEAM_QUIT, 1, "战斗中不能离开队伍");
    EXPECT_TRUE(members.isShowing());
    EXPECT_EQ(said.back(), "战斗中不能离开队伍");
    // The refusal left the window open and must not block the button: the second press has to send
    // a request again.
    press("退出队伍");
    EXPECT_EQ(sent.back(), "00 09 00 3C 04 75 31 30 35") << "with the leader";
    answer(CsKeys::QCMD_TEAM_QUIT, 0, "");
    EXPECT_FALSE(members.isShowing());
}

TEST_F(Teams, GrowByInvitationsOfMenusAndAreLedByTheirFounder) {
    game->handleUserMenu("team_invite", "u103", "");
    ASSERT_TRUE(told("白若兰加入了队伍")) << (said.empty() ? "" : said.back());
    EXPECT_EQ(said.size(), 1u);
    int asked = 0;
    TeamDetailUI& members = TeamDetailUI::inst();
    EXPECT_FALSE(members.isShowing());
    members.open("u103");  // through whom it is sent away
    settle();
    pressRow("白若兰");
    press("请出队伍");
    EXPECT_EQ(said.back(), "白若兰离开了队伍");
    // The window was opened through u103, who has just been sent away, so the members can't be
    // asked for through him any more.
    EXPECT_EQ(test::textsIn(&members).find("白若兰"), std::string::npos) << "asked anew";
    members.hide();
    servers->replace(CsKeys::QCMD_TEAM_VIEW, [&](Session&, Role&, Packet&) { ++asked; });
    game->handleUserMenu("team_invite", "u108", "");
    // Three things have been said by now: one joined, left, and the next joined.
    EXPECT_TRUE(until([&] { return said.size() == 3; }));
    settle();
    // With the members' window hidden, a new member must not make it ask for the list.
    EXPECT_EQ(asked, 0);
}

TEST_F(Teams, LoseSightOfWhoLeaves) {
    TeamDetailUI& members = TeamDetailUI::inst();
    joinATeam();
    window.hide();
    members.open("u106");
    settle();
    practice::Role &mate = *servers->find("u106"), &leader = *servers->find("u105");
    for (practice::Role* role : {&mate, &leader}) servers->land->enter(*role, "s1");
    settle();
    const auto seesMate = [&] { return test::textsIn(&members).find(mate.name) != std::string::npos; };
    EXPECT_TRUE(seesMate());
    const auto leaves = [&](practice::Role& role) {
        // An empty team takes the role out at the servers, with nothing done by the player.
        servers->setTeam(role, "");
        settle();
    };
    leaves(mate);
    EXPECT_FALSE(seesMate());
    EXPECT_TRUE(members.isShowing()) << "the team of the others";
    EXPECT_FALSE(window.isShowing()) << "nothing opens by itself";
    members.hide();
    open();
    // The team had three: the leader, the mate and the player. With the mate gone two are left,
    // and the row bears the leader's name, so it must vanish once he leaves as well.
    const std::string both = leader.name + "队(2人)";
    EXPECT_TRUE(sees(both.c_str()));
    leaves(leader);
    EXPECT_FALSE(sees(both.c_str()));
    EXPECT_FALSE(members.isShowing());
}

TEST_F(Teams, ThatAreNotThereCloseTheirWindow) {
    TeamDetailUI::inst().open("u2");
    settle();
    EXPECT_EQ(said, std::vector<std::string>{"云儿还没有队伍"});
    EXPECT_FALSE(TeamDetailUI::inst().isShowing());
}

TEST_F(Teams, AreFoundedAfterAnAnswerWasLost) {
    open();
    hold(CsKeys::QCMD_TEAM_CREATE);
    press("创建");
    window.hide();
    // The first request was never answered. After this much time it must no longer stand in the
    // way of a second.
    Clock::advance(30000);
    open();
    press("创建");
    EXPECT_TRUE(window.modalWaiting());
    answer(CsKeys::QCMD_TEAM_CREATE, 1, "现在不行");
    EXPECT_FALSE(window.modalWaiting());
}

// Two taps in quick succession: the first team's members come late.
TEST_F(Teams, AreNotMistakenForTheOneBefore) {
    TeamDetailUI& members = TeamDetailUI::inst();
    session().faults.delay = 300;
    members.open("u101");
    members.open("u109");
    // Longer than the delay of 300, so both answers are in. The people are counted from u101, so
    // u101 is people[0] and u109 is people[8].
    advance(400);
    settle();
    EXPECT_FALSE(members.modalWaiting());
    EXPECT_EQ(test::textsIn(&members).find(servers->people[0].name), std::string::npos);
    EXPECT_NE(test::textsIn(&members).find(servers->people[8].name), std::string::npos);
    // Nor does one without a team close the window of the next.
    members.open("u2");
    members.open("u101");
    advance(400);
    settle();
    // The answer about u2 is still told, but the window belongs to u101 by then and has to stay
    // open.
    EXPECT_EQ(said, std::vector<std::string>{"云儿还没有队伍"});
    EXPECT_TRUE(members.isShowing());
    EXPECT_NE(test::textsIn(&members).find(servers->people[0].name), std::string::npos);
}

TEST_F(Teams, AskWhoComesHomeToTheVillage) {
    role().level = 8;
    servers->land->lively = true;
    servers->tell("u1", practice::World::Deed::arrives, "s1");
    // The invitation comes up outside the team's windows, so the whole stage is searched. The test
    // stops if it doesn't come, since there would be nothing to accept.
    ASSERT_TRUE(until([&] { return test::textsIn(&stage).find("要不要和我们一起走") != std::string::npos; }));
    frames(30);
    save("team-invitation");
    press("使用");
    EXPECT_EQ(role().team, servers->find("u105")->team);
}
