// The camp, the war for its crown, and the king's tools.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/friend/SnsUI.h"
#include "ui/panels.h"
#include "ui/zhenying/JinYanUI.h"
#include "ui/zhenying/QiuJinUI.h"
#include "ui/zhenying/ShenZhiNationUI.h"
#include "ui/zhenying/ZhenYingUI.h"

using namespace stage;
using core::CsKeys;
using ui::ZhenYingUI;

namespace {

// The game with its practice servers, plus the means to push messages at the client and to capture
// what it sends.
struct Subject : test::Play, test::Resources {
    explicit Subject(int width = 1280, int height = 720) : Play(width, height) {}

    // Sends as the server would without being asked, and settles so that the windows have taken
    // the message in before the next check.
    void say(int message, const Value& record) {
        session().sendJson(message, record);
        settle();
    }
    // The frames that the servers get of such requests from now on. They are granted.
    std::vector<std::string>& framesOf(int command) {
        // Takes the place of the practice server's own handler for the rest of the test, so the
        // command no longer has its real effect there.
        servers->replace(command, [this, command](practice::Session& session, practice::Role&, core::Packet&) {
            frames_[command].push_back(test::hex(session.frame));
            session.result(command, 0);
        });
        // The reference stays good while other commands are added, since a map does not move its
        // entries. Tests take it once and watch it grow.
        return frames_[command];
    }
    static std::string textOf(coe::Window& window, const std::string& name) {
        return dynamic_cast<TextField*>(test::controlIn(window, name))->text();
    }
    // Makes the player king on the client alone, before the camp opens, so that btnManage is there
    // to press. The practice server is not told and still refuses a king's orders unless their
    // handler is replaced.
    void beKing() {
        mv::Player::inst().data()->set("nduty", 1);
        open(ZhenYingUI::inst());
        press("btnManage");
    }

private:
    std::map<int, std::vector<std::string>> frames_;
};

// The name is the id with an n before it, so "g1" is shown as "ng1" and a test can tell which of
// the two a field holds.
Ref<Record> person(const std::string& id) { return makeRecord({{"id", id}, {"na", "n" + id}}); }
Ref<List> people(std::initializer_list<const char*> ids) {
    auto list = make<List>();
    for (const char* id : ids) list->add(person(id));
    return list;
}
// Of a war that is decided up to a stage, where the upper one always wins: "e0" in the end.
Ref<Record> node(int stage, int place, int decided) {
    // Shifting the place gives the first entrant below it: stage 2, place 3 is 3 << 2, so "e12".
    // Above the decided stage the record has no id or name but still gets its two branches.
    Ref<Record> node = stage <= decided ? person("e" + std::to_string(place << stage)) : make<Record>();
    // The two colons are needed because the local variable hides the function of the same name.
    // Stage 0 ends the recursion and has no "lls".
    if (stage > 0)
        node->set("lls", makeList({::node(stage - 1, 2 * place, decided), ::node(stage - 1, 2 * place + 1, decided)}));
    return node;
}
// The tree has 16 entrants at stage 0 and one place at stage 4. "kwst" stays 4 whatever is
// decided, so war(0) is a full tree in which just the entrants have names.
Ref<Record> war(int decided) { return makeRecord({{"kwst", 4}, {"kwls", makeList({node(4, 0, decided)})}}); }

}  // namespace

// What the buttons offer hangs on the player's "nduty", on "zdz_statue" and on whether the nation
// has a queen; the test changes these between two tellings of the same record.
TEST(Camp, ShowsItsOfficesAndWhatThePlayerMay) {
    Subject test;
    ZhenYingUI& camp = ZhenYingUI::inst();
    test.open(camp);
    test.save("camp");
    Record& player = *mv::Player::inst().data();
    // The player's own id goes in as "kid", so that the nation names him as its king.
    const std::string me = player.str("id"), nobody = "虚位以待";

    const auto nation = makeRecord({{"id", 1},
                                    {"na", "魔界"},
                                    {"kid", me},
                                    {"kna", "小龙"},
                                    {"mjs", people({"g1"})},
                                    {"ws", people({"a1", "a2", "a3", "a4", "a5"})}});
    const auto seen = [&](const char* button) { return test::seenIn(camp, button) != nullptr; };
    const auto buttons = [&] {
        return std::vector{seen("btnManage"), seen("btnGetPrize"), seen("btnApply"), seen("btnRecallQueen")};
    };
    player.set("nduty", 1);
    player.set("zdz_statue", 0);
    test.say(CsKeys::ACMD_NATION_INFO, nation);
    // One general is given for two places, and no queen or prime, so the empty offices show the
    // placeholder. "txtArms4" takes the fourth of "ws", counted from one.
    for (const auto& [place, name] : {std::pair("txtKing", "小龙"),
                                      {"txtQueen", nobody.c_str()},
                                      {"txtPrime", nobody.c_str()},
                                      {"txtGeneral1", "ng1"},
                                      {"txtGeneral2", nobody.c_str()},
                                      {"txtArms4", "na4"}})
        EXPECT_EQ(Subject::textOf(camp, place), name) << place;
    EXPECT_EQ(buttons(), (std::vector{true, true, false, false}));
    EXPECT_EQ(dynamic_cast<Clip*>(test::controlIn(camp, "arms4"))->currentFrame(), 2);

    // The record is changed in place and sent again. A queen brings btnRecallQueen, and
    // "zdz_statue" at 1 brings btnApply.
    nation->set("qun", "q");
    nation->set("qna", "云儿");
    player.set("zdz_statue", 1);
    test.say(CsKeys::ACMD_NATION_INFO, nation);
    EXPECT_EQ(buttons(), (std::vector{true, true, true, true}));
    std::vector<std::string>& recalled = test.framesOf(CsKeys::QCMD_NATION_RECALL);
    test.press("btnRecallQueen");
    // Length 6, the command 00 55, then the queen's id as a string: one byte of length and 71 for
    // "q".
    EXPECT_EQ(recalled, std::vector<std::string>{"00 06 00 55 01 71"});

    // The queen herself.
    player.set("nduty", 2);
    nation->set("kid", "k");
    test.say(CsKeys::ACMD_NATION_INFO, nation);
    // With "nduty" 2 and another king, the two buttons of the king are gone, though the nation
    // still has its queen.
    EXPECT_EQ(buttons(), (std::vector{false, true, true, false}));
}

TEST(Camp, IsOpenedByTheSocialWindow) {
    Subject test;
    ui::SnsUI& social = ui::SnsUI::inst();
    social.openTeam();
    test.settle();
    test.press("tabNation");
    EXPECT_FALSE(social.isShowing());
    EXPECT_TRUE(ZhenYingUI::inst().isShowing());
    // The social window must not come back on the tab that sends the player away, or it could not
    // be used for friends again.
    test.open(social);
    EXPECT_TRUE(test::seenIn(social, "btnSearch")) << "friends";
}

TEST(KingWar, FillsItsSheetsAndLetsEntrantsIn) {
    Subject test;
    ZhenYingUI& camp = ZhenYingUI::inst();
    // A place on the sheet is a container, and the name stands in the "txt" inside it.
    const auto nameIn = [&](const char* place) {
        return ui::textIn(dynamic_cast<Container&>(*test::controlIn(camp, place)), "txt");
    };
    // The empty answer fills no places, so that the sheets show just what the test tells them
    // later.
    test.servers->replace(CsKeys::QCMD_VIEW_KING_WAR, [](practice::Session& session, practice::Role&, core::Packet&) {
        session.sendJson(CsKeys::ACMD_VIEW_KING_WAR, makeRecord({}));
    });
    test.open(camp);
    test.press("btnKing");
    std::vector<std::string>& entered = test.framesOf(CsKeys::QCMD_ENTER_KING_WAR);
    test.press("mc1_1");  // never filled
    test.say(CsKeys::ACMD_VIEW_KING_WAR, war(4));
    test.save("king-war");
    // Places count from 1 and entrants from 0, so the sixteenth place holds "e15".
    EXPECT_EQ(nameIn("mc1_16"), "ne15");
    // These are stage 1, places 2 and 3, hence 2 << 1 and 3 << 1: "e4" and "e6", who are each
    // other's opponents.
    for (const char* place : {"mc2_3", "mc2_4"}) test.press(place);
    // Undecided, with the two of whom one will win it.
    test.say(CsKeys::ACMD_VIEW_KING_WAR, war(0));
    EXPECT_EQ(nameIn("mc2_1"), "");
    EXPECT_EQ(nameIn("mc1_2"), "ne1");
    test.press("mc2_1");
    // Emptied, while the opponent stands.
    test.say(CsKeys::ACMD_VIEW_KING_WAR, makeRecord({{"kwst", 0}, {"kwls", makeList({make<Record>(), person("e1")})}}));
    // An empty place can be entered when its opponent is known. The frame then carries an empty
    // first id, 00, before "e1".
    test.press("mc1_1");
    test.say(CsKeys::ACMD_VIEW_KING_WAR, war(4));
    test.press("next1");
    test.save("king-war-final");
    EXPECT_EQ(nameIn("mc5_1"), "ne0");
    // The fourth place of the third round is stage 2, place 3, whose winner is 3 << 2 = 12.
    EXPECT_EQ(nameIn("mc3_4"), "ne12");
    test.press("mc5_1");
    // Three frames for six presses: the place that was never filled, the undecided one and the
    // decided crown send nothing. The id of the pressed place comes first and its opponent's
    // second, so "mc2_3" gives e4, e6 and "mc2_4" gives e6, e4.
    EXPECT_EQ(entered, (std::vector<std::string>{"00 0A 01 32 02 65 34 02 65 36", "00 0A 01 32 02 65 36 02 65 34",
                                                 "00 08 01 32 00 02 65 31"}));
    // Stages that there are not.
    for (int stage : {-1, 5, 1 << 30})
        test.say(CsKeys::ACMD_VIEW_KING_WAR, makeRecord({{"kwst", stage}, {"kwls", makeList({node(4, 0, 4)})}}));
    // The tree has stages 0 to 4. A number outside them empties the sheet instead of leaving "ne0"
    // from the last good answer.
    EXPECT_EQ(nameIn("mc5_1"), "");
}

// Here the practice server runs the war itself; no handler is replaced, so applying, fighting and
// the crown all come from its answers.
TEST(KingWar, MakesTheWinnerKing) {
    Subject test;
    ZhenYingUI& camp = ZhenYingUI::inst();
    test.open(camp);
    test.press("btnApply");
    EXPECT_EQ(test.said.back(), "报名成功，很快就会开战");
    // A condition that never holds makes this wait run its full time, in which the war gets going.
    test.until([] { return false; }, 11000);
    for (const char* place : {"mc1_1", "mc2_1", "mc3_1", "mc4_1"}) {
        test.press("btnKing");
        // The fourth round is not on the sheet that btnKing opens, so its tab has to be pressed
        // first.
        if (std::string(place) == "mc4_1") test.press("tab1");
        test.press(place);
        EXPECT_EQ(test.said.back(), "比赛开始") << place;
        // The bout needs time to be decided before the winner's next place can be entered.
        test.until([] { return false; }, 2000);
    }
    // Nothing in this test sets "nduty"; it has to arrive with the last victory.
    EXPECT_EQ(mv::Player::inst().data()->integer("nduty"), 1);
    test.press("btnOfficer");
    EXPECT_EQ(Subject::textOf(camp, "txtKing"), test.role().name);
    EXPECT_FALSE(test::seenIn(camp, "btnApply"));
    test.save("camp-king");

    // He has the tools, and they work.
    test.press("btnManage");
    test.save("king-tools");
    test.press("renming");
    // What is typed goes to the field that has the focus.
    test.stage.setFocus(test::controlIn(ui::JinYanUI::inst(), "txt"));
    test.type(test.servers->people[42].name);
    test.save("king-queen");
    test.press("btn");
    test.yes();
    test.settle();
    EXPECT_EQ(test.said.back(), "册封成功");
    EXPECT_EQ(Subject::textOf(camp, "txtQueen"), test.servers->people[42].name);
    ui::JinYanUI::inst().hide();

    test.press("shifang");
    test.save("king-captives");
    const size_t told = test.said.size();
    const std::string& captive = test.servers->people[3].name;
    test.press(captive);
    test.yes();
    test.settle();
    EXPECT_EQ(test.said.size(), told + 2);  // the question, and one result
    ui::QiuJinUI::inst().hide();
    // Opened anew to see the list as it is after the release, without the freed captive.
    test.press("shifang");
    EXPECT_EQ(test::textsIn(&ui::QiuJinUI::inst()).find(captive), std::string::npos);
}

TEST(KingsTools, AskWithTheFiguresOfTheCamp) {
    Subject test;
    test.beKing();
    test.say(CsKeys::ACMD_NATION_INFO, makeRecord({{"fcc", 1}, {"mfcc", 3}, {"szjc", 5}}));
    std::vector<std::string>& orders = test.framesOf(CsKeys::QCMD_KING_OPS);
    std::vector<std::string>& appointments = test.framesOf(CsKeys::QCMD_NATION_APPOINT);
    int asked = 0;
    // The camp's figures are asked for again after an order. This counts those requests and
    // answers them without any figures.
    test.servers->replace(CsKeys::QCMD_NATION_INFO, [&](practice::Session& session, practice::Role&, core::Packet&) {
        ++asked;
        session.sendJson(CsKeys::ACMD_NATION_INFO, makeRecord({}));
    });

    test.press("jinyan");
    test.stage.setFocus(test::controlIn(ui::JinYanUI::inst(), "txt"));
    test.type("An");
    test.press("btn");
    // The question is built from the record above: "mfcc" 3 is how often he may, "fcc" 1 how often
    // he has.
    EXPECT_EQ(test.said.back(), "确定禁言An吗？你可以禁言3次，已用1次。");
    // Saying no is called just when the question has left something to call.
    test.no ? test.no() : void();
    test.settle();
    EXPECT_TRUE(orders.empty());
    test.press("btn");
    // It is about whom it was asked for, whatever the window shows by then.
    ui::JinYanUI::inst().setData(4, 0, 0);
    test.yes();
    test.settle();
    // Command 01 2E, order 01, then the name as length 2 and 41 6E for "An". The order stays 01
    // although setData changed the window after the question.
    EXPECT_EQ(orders, std::vector<std::string>{"00 08 01 2E 01 02 41 6E"});
    EXPECT_EQ(asked, 1);
    test.press("btn");
    test.yes();
    test.settle();
    // Now the changed window counts: the same button appoints, with 00 54 as the command, and the
    // name typed before is still in the field.
    EXPECT_EQ(appointments, std::vector<std::string>{"00 08 00 54 02 02 41 6E"});
    ui::JinYanUI::inst().hide();

    // The answers since the first record had no figures, so "szjc" is given again before it is
    // asked about.
    test.say(CsKeys::ACMD_NATION_INFO, makeRecord({{"szjc", 5}}));
    test.press("zhaoji");
    EXPECT_NE(test.said.back().find("需要50银两"), std::string::npos);
    test.yes();
    test.settle();
    EXPECT_EQ(orders.back(), "00 06 01 2E 04 00");
    // Also when the camp is not in view, as after an order from another player's menu.
    ZhenYingUI::inst().hide();
    asked = 0;
    test.game->handleUserMenu("qiu_jin", "u2", "云儿");
    test.settle();
    // From the menu the order names the player by id, 75 32 for "u2", not by the shown name.
    EXPECT_EQ(orders.back(), "00 08 01 2E 02 02 75 32");
    EXPECT_EQ(asked, 1);
}

// beKing changes just the client, so the practice server refuses the first decree. Its text must
// then be back in the window, and must be gone once a decree is granted.
TEST(Decree, IsKeptWhenItIsRefused) {
    Subject test;
    test.beKing();
    ui::ShenZhiNationUI& window = ui::ShenZhiNationUI::inst();
    // Types after whatever the window still holds, so empty words publish the text that was kept.
    // The window closes on sending, before it is known whether the decree is granted.
    const auto write = [&](const std::string& words) {
        test.press("shengzhi");
        test.type(words);
        test.press("faBu_btn");
        test.yes();
        test.settle();
        EXPECT_FALSE(window.isShowing());
    };
    // Of what does not fit into a request nothing can be typed, so that nothing is cut unseen.
    std::string longer, most;
    // The sign takes three bytes in UTF-8 and a string's length is sent in one byte: 85 signs make
    // 255 bytes, and one more would make 258. The other 15 must not get into the field.
    for (int i = 0; i < 100; ++i) (i < 85 ? most : longer) += "仙";
    write(most + longer);
    EXPECT_EQ(test.said.back(), "只有帝君可以下令，请参加帝君之战");
    test.press("shengzhi");
    EXPECT_EQ(Subject::textOf(window, "txt"), most);
    test.save("decree-writing");
    window.hide();

    std::vector<std::string>& orders = test.framesOf(CsKeys::QCMD_KING_OPS);
    write("");
    // The length 01 05 is 261: two bytes of length, two of command, one for the order, FF for the
    // string's length and 255 of text. Eight bytes of three characters each are compared.
    EXPECT_EQ(orders.back().substr(0, 24), "01 05 01 2E 05 FF E4 BB ");
    test.press("shengzhi");
    EXPECT_EQ(Subject::textOf(window, "txt"), "");
}

TEST(Decree, UnrollsToBeRead) {
    Subject test;
    core::Packet alert;
    // The 7 goes before the text and makes the alert open as a decree.
    alert.writeByte(7);
    alert.writeString("明日辰时，众仙齐聚石桥。<b>不得有误</b>");
    test.session().send(CsKeys::ACMD_ALERT, alert);
    test.settle();
    ui::ShenZhiNationUI& window = ui::ShenZhiNationUI::inst();
    ASSERT_TRUE(window.isShowing());
    // Rolled up, the decree does not show its text yet.
    EXPECT_EQ(test::seenIn(window, "txt"), nullptr);
    test.save("decree-rolled");
    test.press("点开圣旨");
    test.save("decree-unrolling");
    test.frames(30);
    // The tags are shown as they were written and are not taken for markup.
    EXPECT_EQ(Subject::textOf(window, "txt"), "明日辰时，众仙齐聚石桥。<b>不得有误</b>");
    EXPECT_EQ(test::seenIn(window, "faBu_btn"), nullptr);
    test.save("decree");
}

TEST(Camp, OutlivesBadServers) {
    Subject test;
    ZhenYingUI& camp = ZhenYingUI::inst();
    test.open(camp);
    test.press("btnKing");
    // Puts the same fault on both requests of the camp, replacing the one set before, and then
    // makes the window ask.
    const auto fail = [&](practice::Fault fault) {
        for (int request : {CsKeys::QCMD_NATION_INFO, CsKeys::QCMD_VIEW_KING_WAR})
            test.servers->lines[0]->faults[request] = fault;
        test.press("btnKing");
    };
    // A refusal is an answer, so the waiting ends by itself. After babble or a stall the player
    // must at least be able to close the window.
    fail(practice::Fault::refuse);
    EXPECT_FALSE(camp.modalWaiting());
    for (practice::Fault fault : {practice::Fault::babble, practice::Fault::stall}) {
        fail(fault);
        test.press("btnClose");
        EXPECT_FALSE(camp.isShowing());
        // Opened again, the window must not go on waiting for the answer that it never got.
        test.open(camp);
        EXPECT_FALSE(camp.modalWaiting());
    }
    fail(practice::Fault::stall);
    // A lost line ends the waiting while the window is still open.
    test.cutLine();
    EXPECT_FALSE(camp.modalWaiting());
}
