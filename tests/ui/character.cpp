/*
 * Checks the windows that show the player's own character, other players and cultivation, against
 * a practice server whose roles the tests write directly. On the way in, a test changes a role's
 * state, lets a window ask for it, waits in settle() for the answers and then reads texts and clip
 * frames by part name. On the way out, taps, drops and raw requests go to the server, and the test
 * looks at its record or at the messages in said. The windows are singletons, so what one step
 * leaves in them is still there for the next.
 */
#include <gtest/gtest.h>

#include "coe/ComboBox.h"
#include "core/GameLine.h"
#include "mv/Player.h"
#include "practice/server/Strength.h"
#include "support/Heard.h"
#include "support/Looks.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/CrossApoUI.h"
#include "ui/character/DaoHengUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/TaoZhuangWin.h"
#include "ui/character/UserInfoUI.h"

using namespace stage;
using core::CsKeys;
using ui::MyInfoUI;
using ui::UserInfoUI;

namespace {

struct Characters : test::Play, test::Resources {
    // The client's player gets the id of the practice role, so that both sides mean the same
    // character before a window is opened.
    explicit Characters(int width = 1280, int height = 720) : Play(width, height) {
        role().state->set("money", 123456);
        mv::Player::inst().data()->set("id", role().id);
    }
    // Hides the open() of Play. The window gets ten frames and then settle(), so that a lookup
    // made right after this call meets a window that has had its answers.
    void open(coe::Window& window, int slot = 0) {
        window.show(slot);
        frames(10);
        settle();
    }
    // The part must exist: firstIn gives null for a missing one, and the result is dereferenced at
    // once. Tests for absence therefore call firstIn themselves.
    std::string text(coe::Window& window, std::string_view name) {
        return test::firstIn<TextField>(window, name)->text();
    }
    int frame(coe::Window& window, std::string_view name) { return test::firstIn<Clip>(window, name)->currentFrame(); }
    void tapOn(coe::Window& window, std::string_view name) {
        tap(test::firstIn(window, name));
        settle();
    }
    // What the server says of the player from now on.
    void tell(std::initializer_list<std::pair<std::string_view, Value>> fields) {
        // A value written as {} is stored as null, which is how tests take a field away. The
        // record has to change before update() asks for it, and settle() has to follow, or the
        // next check would still read the old window.
        for (const auto& [key, value] : fields) role().state->record("character")->set(key, value);
        own.update();
        settle();
    }
    // Bound after the base Play has been built and before the constructor's body runs, so inst()
    // is not called here without a play under way.
    MyInfoUI& own = MyInfoUI::inst();
};

}  // namespace

TEST(OwnCharacter, ShowsAllThatTheServerSays) {
    Characters test;
    // Set before the window opens, so the first answer already carries it: 50 of 100 puts the bar
    // on frame 13.
    test.role().state->set("exp", 50);
    test.open(test.own);
    test.save("character-equipment");
    EXPECT_EQ(test.text(test.own, "txt_ll"), "17(+132)");
    EXPECT_EQ(test.text(test.own, "txt_ds"), "12");
    EXPECT_EQ(test.text(test.own, "txtExp"), "50/100");
    EXPECT_EQ(test.frame(test.own, "mcExp"), 13);
    EXPECT_EQ(test.frame(test.own, "mcStarTaoZhuang"), 2);
    auto* worn = test::firstIn<tooltip::CellSprite>(test.own);
    EXPECT_EQ(worn->getCellId(0), "i2@21");
    EXPECT_EQ(worn->getCellId(4), "i12@22");

    test.tapOn(test.own, "tabProp");
    test.save("character-strength");
    EXPECT_EQ(test.text(test.own, "txtXiuWei"), "炼气三重中期");
    test.tapOn(test.own, "tabInfo");
    test.save("character-standing");
    EXPECT_EQ(test.text(test.own, "txtXianQiNum"), "二层(37%)");
    EXPECT_EQ(test.text(test.own, "txtMaster"), "土地公");

    // Null fields must read as nothing instead of leaving the old text: exp and uexp give 0/0 with
    // the bar back on frame 1, and ry gives 0. With xjc10 at 7 the star clip falls from frame 2 to
    // 1.
    test.tell({{"exp", {}}, {"uexp", {}}, {"xjc10", 7}, {"lvl", 69}, {"ry", {}}, {"jj_lvl", 60}, {"eqs", {}}});
    EXPECT_EQ(test.text(test.own, "txtExp"), "0/0");
    EXPECT_EQ(test.frame(test.own, "mcExp"), 1);
    EXPECT_EQ(test.frame(test.own, "mcStarTaoZhuang"), 1);
    EXPECT_FALSE(test::firstIn(test.own, "XianQiRao")->visible());
    EXPECT_EQ(test.text(test.own, "txtRongYu"), "0");
    EXPECT_EQ(test.text(test.own, "txtXiuWei"), "金仙五重");
}

TEST(OwnCharacter, FitsTheSmallestScreen) {
    Characters test(480, 320);
    test.open(test.own);
    const std::pair<const char*, const char*> pages[] = {
        {"", "equipment"}, {"tabProp", "strength"}, {"tabInfo", "standing"}, {"tabPk", "arena"}};
    for (const auto& [tab, page] : pages) {
        // The entry with an empty name needs no tap, as its page is the one that open() has
        // brought up.
        if (*tab) test.tapOn(test.own, tab);
        test.save("character-" + std::string(page) + "-480");
        // ADD_FAILURE does not end the test, so one run reports the flaws of all four pages.
        for (const std::string& flaw : test::flawsInSight()) ADD_FAILURE() << page << ": " << flaw;
    }
}

TEST(OwnCharacter, WearsWhatIsDroppedAndTakesTheBest) {
    Characters test;
    test.role().level = 20;
    test.open(test.own);
    auto* worn = test::firstIn<tooltip::CellSprite>(test.own);
    // Plays the end of a drag without moving a pointer: the event goes straight to the content
    // pane, with the source window and the item's rid as its data. The source matters, because the
    // same item is refused from one window and worn from another.
    const auto drop = [&](coe::Window& from, const char* rid) {
        coe::DragDropEvent::Drag drag{.source = &from, .data = makeRecord({{"rid", rid}})};
        test.own.contentPane()->dispatch(
            make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, std::move(drag), true));
        test.settle();
    };
    drop(test.own, "i4@3");
    // Asks the server again before looking. Without this an unchanged slot could merely be one
    // that has not been refreshed yet.
    test.own.update();
    test.settle();
    EXPECT_EQ(worn->getCellId(0), "i2@21");
    drop(ui::MyItemsUI::inst(), "i4@3");
    test.own.update();
    test.settle();
    EXPECT_EQ(worn->getCellId(0), "i4@3");

    // The server decides, also on what cools down here or asks first when it is used in the backpack.
    test::Heard heard(test, {CsKeys::QCMD_USE_ITEM});
    // Dropping the same item twice must send two equal requests. Were the second held back on the
    // client, the list would have one entry and not match.
    for (int i = 0; i < 2; ++i) drop(ui::MyItemsUI::inst(), "i31");
    EXPECT_EQ(heard.all, std::vector<std::string>(2, std::to_string(CsKeys::QCMD_USE_ITEM) + " \\0\\0\\3i31"));

    test.tapOn(test.own, "btnChangeEquip");
    EXPECT_FALSE(test.said.empty());
    EXPECT_FALSE(test.own.modalWaiting());
}

TEST(OwnCharacter, RaisesManaWhileTheButtonIsHeld) {
    Characters test;
    test.open(test.own);
    test.tapOn(test.own, "tabProp");
    auto* button = test::firstIn(test.own, "btnUpgradeMaxMp");
    // Reads the server's record and not the label, so the steps are counted where they take
    // effect. The label is compared only at the end.
    const auto mana = [&] { return test.role().state->record("character")->integer("mmp"); };
    const int before = mana();
    test.tap(button);
    test.settle();
    EXPECT_EQ(mana(), before + 10);
    test.press(button);
    // The single tap has already given 10, so passing 30 takes more than 20 from holding. At 10 a
    // step that is at least three repeats, which one more tap could not explain.
    EXPECT_TRUE(test.until([&] { return mana() > before + 30; }));
    test.release();
    test.settle();
    const int after = mana();
    // Frames go by with the button up, and the sum must stay. A repeat that outlived the release
    // would show here.
    test.frames(12);
    test.settle();
    EXPECT_EQ(mana(), after);
    EXPECT_EQ(test.text(test.own, "txtMp"), std::to_string(after));
}

TEST(OwnCharacter, RaisesTheRealmAndFacesTribulations) {
    Characters test;
    test.role().level = 8;
    test.open(test.own);
    struct Case {
        // Kept as Value and not int, so that a case can leave a field null with {}.
        Value realm, passed, stage, ready;
        int state;
        bool tribulation;
    };
    // In these rows stage 3 gives frame 3 even when ready is 1; otherwise ready 1 gives frame 1
    // and ready 0 gives frame 2. The second and third rows differ in ready alone, and the
    // tribulation button goes with it. A null in passed still shows that button for realm 3, while
    // passed 4 hides it.
    const Case cases[] = {{3, 2, 1, 1, 1, true},  {3, 3, 1, 1, 1, true},  {3, 3, 1, 0, 2, false},
                          {3, 2, 3, 1, 3, false}, {0, 0, 0, 0, 2, false}, {3, {}, 0, 0, 2, true},
                          {3, 4, {}, 1, 1, false}};
    for (const Case& one : cases) {
        // The distance from the start of the array is the index of the case, from 0 to 6. It works
        // only because the loop variable is a reference; a copy would have an address outside the
        // array.
        SCOPED_TRACE(&one - cases);
        test.tell({{"jj_lvl", one.realm}, {"dj_gj_lvl", one.passed}, {"jj_jd", one.stage}, {"jj_ts", one.ready}});
        EXPECT_EQ(test.frame(test.own, "btnXiuWei"), one.state);
        EXPECT_EQ(test::firstIn(test.own, "btnDuJie")->visible(), one.tribulation);
    }
    test.tapOn(test.own, "tabProp");
    // Stage 2 and ready, so the first tap raises the stage. The second tap on the same button must
    // then bring up the window of tribulations.
    test.tell({{"jj_lvl", 3}, {"dj_gj_lvl", 3}, {"jj_jd", 2}, {"jj_ts", 1}});
    test.tapOn(test.own, "btnXiuWei");
    EXPECT_EQ(test.said.back(), "境界提升了");
    test.tapOn(test.own, "btnXiuWei");
    test.frames(12);
    test.settle();
    ui::CrossApoUI& tribulations = ui::CrossApoUI::inst();
    ASSERT_TRUE(tribulations.isShowing());
    test.save("tribulations");
    const std::string seen = test::textsIn(&tribulations);
    EXPECT_NE(seen.find("渡劫"), std::string::npos);

    // Each realm has its level, and makes stronger.
    const int attack = practice::strengthOf(test.role()).attack;
    Record& character = *test.role().state->record("character");
    // Puts the stage to 3 on the server's side and sends the request without the window, then
    // returns the realm that the server has left. The first call goes from 3 to 4 and adds 1 to
    // the attack; the second stays at 4, as the role is only at level 8.
    const auto cross = [&] {
        character.set("jj_jd", 3);
        core::GameLine::inst().client().sendRequest(CsKeys::QCMD_DUJIE, 0);
        test.settle();
        return character.integer("jj_lvl");
    };
    EXPECT_EQ(cross(), 4);
    EXPECT_EQ(practice::strengthOf(test.role()).attack, attack + 1);
    EXPECT_EQ(cross(), 4) << "the fifth is open from level 10 on";
}

TEST(OwnCharacter, ChoosesAmongTheTitlesOfCompletedAchievements) {
    Characters test;
    test.role().state->set("achieved", makeRecord({{"sj1", 1}, {"sj4", 1}}));
    // The answer is fixed before the window opens. Of its four rows two become titles: sg1 has ft
    // 0, and zz9 is left out although its ft is 1.
    test.servers->replace(CsKeys::QCMD_CJ_INFO, [](practice::Session& session, practice::Role&, core::Packet&) {
        const auto one = [](const char* id, int reached) { return makeRecord({{"id", id}, {"ft", reached}}); };
        session.sendJson(CsKeys::ACMD_CJ_INFO,
                         makeRecord({{"cjs", makeList({one("sj1", 1), one("sj4", 1), one("sg1", 0), one("zz9", 1)})}}));
    });
    test.open(test.own);
    test.tapOn(test.own, "tabInfo");
    auto* titles = test::firstIn<coe::ComboBox>(test.own);
    ASSERT_EQ(titles->items().size(), 2);
    EXPECT_EQ(titles->text(), "初出茅庐");
    // Setting the index is followed by the CLICK event, which stands for the player's own pick of
    // a row.
    const auto choose = [&](int row) {
        titles->setSelectedIndex(row);
        titles->dispatch(coe::ItemEvent::CLICK);
        test.settle();
    };
    choose(1);
    EXPECT_EQ(test.role().state->record("character")->str("ttl"), "名动一方");
    // From here on the server refuses. Its message must reach the player, and the box must go back
    // from the row just picked to the title that is still in force.
    test.servers->replace(CsKeys::QCMD_CJ_USE_TITLE, [](practice::Session& session, practice::Role&, core::Packet&) {
        session.result(CsKeys::QCMD_CJ_USE_TITLE, 1, "不能使用");
    });
    choose(0);
    EXPECT_EQ(test.said.back(), "不能使用");
    EXPECT_EQ(titles->text(), "名动一方");

    test.tell({{"lvl", 72}});
    test.tapOn(test.own, "btnXianQi");
    // The button's question has to be answered before there is a result to wait for.
    test.yes();
    test.settle();
    EXPECT_EQ(test.text(test.own, "txtXianQiNum"), "二层(50%)");
}

TEST(OwnCharacter, TurnsThePagesOfTheArena) {
    Characters test;
    test.role().state->set("arena", makeRecord({{"sc0", 2720}}));
    test.open(test.own);
    test.tapOn(test.own, "tabPk");
    test.save("character-arena");
    EXPECT_EQ(test.text(test.own, "txtTong"), "2720");
    EXPECT_EQ(test.text(test.own, "txtAll"), "3");
    // One tap more than needed: with three pages the second tap reaches the last from the first,
    // and the third must leave the number at 3.
    for (int i = 0; i < 3; ++i) test.tapOn(test.own, "right_btn");
    EXPECT_EQ(test.text(test.own, "txtNum"), "3");
    EXPECT_NE(test::textsIn(&test.own).find("楚小满"), std::string::npos);
    test.tapOn(test.own, "tabYin");
    EXPECT_EQ(test.text(test.own, "txtNum"), "3");
    EXPECT_EQ(test.text(test.own, "txtRank"), "未上榜");
}

TEST(SetTips, ListWhatIsReachedAndTheNextStep) {
    Characters test;
    // Generic in the tip, as the two windows have different types and share only the way show() is
    // called.
    const auto seen = [&](auto& tip, const Value& character) {
        tip.show(character, {}, 0);
        return test::textsIn(&tip);
    };
    // Five pieces are short of six, so six is the next step and is listed, while eight lies beyond
    // it and is not.
    const std::string quality = seen(ui::PinZhiTaoZhuangWin::inst(), makeRecord({{"csc", 5}}));
    EXPECT_NE(quality.find("六件"), std::string::npos);
    EXPECT_EQ(quality.find("八件"), std::string::npos);
    // The ten-star set is full with 8, so the fifteen-star one follows with 3/8. As that one is
    // unfinished, nothing of twenty stars may appear yet.
    const std::string stars = seen(ui::StarTaoZhuangWin::inst(), makeRecord({{"xjc10", 8}, {"xjc15", 3}}));
    EXPECT_NE(stars.find("十五星装备 3/8"), std::string::npos);
    EXPECT_EQ(stars.find("二十星"), std::string::npos);
}

TEST(OtherCharacter, IsWhoWasOpenedLast) {
    Characters test;
    test.servers->roles.push_back({.id = "u3", .name = "阿青", .faction = 2, .sex = 2, .seasoned = true});
    UserInfoUI& window = UserInfoUI::inst();
    window.open("u2");
    // Opened before the first answer has been waited for, so two requests overlap. The window must
    // end on u3 and not stay locked in waiting.
    window.open("u3");
    test.frames(12);
    test.settle();
    test.save("other-character");
    EXPECT_FALSE(window.modalWaiting());
    EXPECT_EQ(test.text(window, "txtName"), test.servers->find("u3")->name);
    EXPECT_EQ(test::firstIn(window, "btnChangeEquip"), nullptr);
    test.tapOn(window, "tabProp");
    test.save("other-strength");
    test.tapOn(window, "tabInfo");
    EXPECT_EQ(test.text(window, "txtTitle"), "初出茅庐");

    // What others asked for is not shown here.
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_VIEW_USER, "u2");
    test.settle();
    EXPECT_EQ(test.text(window, "txtName"), test.servers->find("u3")->name);
    // A name may have a colour, but no link.
    test.servers->find("u3")->name = "<a href='http://x.cn'>阿<font color='#FF0000' size='90'>青</font></a>";
    window.open("u3");
    test.settle();
    auto* name = test::firstIn<TextField>(window, "txtName");
    EXPECT_EQ(name->text(), "阿青");
    // Index 1 is the second character. Comparing the whole format shows that the colour is kept
    // and the size of 90 is dropped.
    EXPECT_EQ(name->formatAt(1), name->defaultFormat().with({.color = 0xFF0000}));
    // A failed request must also end the waiting, or the window would stay blocked after the
    // message.
    window.open("nobody");
    test.settle();
    EXPECT_EQ(test.said.back(), "找不到这个人");
    EXPECT_FALSE(window.modalWaiting());
}

TEST(Cultivation, RaisesMeridiansAndUsesFormulas) {
    Characters test;
    ui::DaoHengUI& window = ui::DaoHengUI::inst();
    window.open(ui::DaoHengUI::PLAYER);
    test.settle();
    test.save("cultivation");
    EXPECT_EQ(test.frame(window, "mcProgress0"), 6);
    EXPECT_EQ(test.frame(window, "mcProgress1"), 11);
    EXPECT_EQ(test.text(window, "txtExp1"), "已满");
    test.tapOn(window, "btnAdd0");
    EXPECT_EQ(test.text(window, "txtExp0"), "60");

    // The same window now turns to a pet and must show that pet's 50, not the 60 which the player
    // has just reached.
    window.open(ui::DaoHengUI::PET, "p1");
    test.settle();
    EXPECT_EQ(test.text(window, "txtExp0"), "50");
    EXPECT_EQ(test::textsIn(&window).find("清心诀"), std::string::npos);

    // It has learnt nothing yet, whatever the player's own rows said.
    test.servers->replace(CsKeys::QCMD_DH_INFO, [](practice::Session& session, practice::Role&, core::Packet&) {
        session.sendJson(CsKeys::ACMD_DH_INFO, makeRecord({{"fjs", makeList({makeRecord({{"id", "k117"}})})}}));
    });
    // The answer has a single row with nothing but an id. Since the window is reused, a button
    // left over from the player's rows would be found by its text.
    window.open(ui::DaoHengUI::PET, "p7");
    test.settle();
    EXPECT_EQ(test::textsIn(&window).find("使用"), std::string::npos);
}
