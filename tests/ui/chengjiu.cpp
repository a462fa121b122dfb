/*
 * Plays through achievements from the server's notice to what the player sees: the window with its
 * kinds, the titles beside it and the prompt that pops up. The tests change definitions, replace
 * server handlers or send notices, then let the traffic settle and read the texts on the screen.
 * Windows and prompt are reached through inst(), so several tests hide them between steps. Delays
 * and timeouts are checked by advancing the clock.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "mv/Player.h"
#include "practice/server/Purse.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/chengjiu/ChengJiuDetailUI.h"
#include "ui/chengjiu/ChengJiuPrompt.h"
#include "ui/chengjiu/ChengJiuUI.h"
#include "ui/chengjiu/achievements.h"
#include "ui/main/MainUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::ChengJiuDetailUI;
using ui::ChengJiuPrompt;
using ui::ChengJiuUI;

namespace {

// Puts the player at level 12 with nothing recorded as achieved, so the one for level 10 is
// already earned when a test begins. Play is built before this body runs, which role() relies on.
struct Achievements : test::Play, test::Resources {
    explicit Achievements(int width = 1280, int height = 720) : Play(width, height) {
        role().level = 12;
        role().state->remove("achieved");
    }
    // Play has to be named here, because this open() hides the one it inherits.
    void open() { Play::open(window, coe::Window::LEFT); }
    bool shows(Container& where, const std::string& words) {
        return test::textsIn(&where).find(words) != std::string::npos;
    }
    // The cast is unchecked: the name must belong to a text field that can be seen at that moment.
    std::string text(Container& where, const char* name) {
        return static_cast<TextField*>(test::seenIn(where, name))->text();
    }
    // Definitions of the test's own.
    void define(const std::string& list, const Ref<Record>& achievement) {
        // Replaces the whole list in the global definitions by this one entry, so call it before
        // the window or the prompt reads them.
        core::Defs::globals()->record("cjs")->set(list, makeList({achievement}));
    }
    // The body of the notice is just the id of the achievement. Settling lets the client handle it
    // before the caller looks.
    void tell(const std::string& achievement) {
        Packet notice;
        notice.writeString(achievement);
        session().send(CsKeys::ACMD_CJ_NOTIFY, notice);
        settle();
    }
    ChengJiuUI& window = ChengJiuUI::inst();
    ChengJiuDetailUI& titles = ChengJiuDetailUI::inst();
};

}  // namespace

TEST(Achievements, StandByKindsBesideTheTitlesThatTheyGive) {
    Achievements test;
    // With the title emptied first, 无 stands as the current one until a title is taken.
    mv::Player::inst().data()->set("title", "");
    test.open();
    test.save("achievements");
    EXPECT_TRUE(test.shows(test.window, "升到10级"));
    EXPECT_TRUE(test.shows(test.window, "已达成"));
    EXPECT_TRUE(test.shows(test.titles, "初出茅庐"));
    EXPECT_EQ(test.text(test.titles, "cj_title_cur"), "无");
    // Taking the title has to reach both the server's record and the label in the window.
    test.press("cj_btn");
    EXPECT_EQ(test.role().state->record("character")->str("ttl"), "初出茅庐");
    EXPECT_EQ(test.text(test.titles, "cj_title_cur"), "初出茅庐");

    // Leaves the first kind on purpose: after closing and opening again, the window must be back
    // at it.
    test.press("btnXiuXing");
    EXPECT_TRUE(test.shows(test.window, "走进锁龙谷"));
    test.window.hide();
    test.frames(12);
    EXPECT_FALSE(test.titles.isShowing());
    test.open();
    EXPECT_TRUE(test.shows(test.window, "升到10级"));
}

TEST(Achievements, SayWhatTheyBring) {
    Achievements test;
    // The lj entry is shown last, as if it had changed places with the last one: lj, cj_hp, cj_at
    // becomes cj_at, cj_hp, lj, which turns the two attributes round. The exp entry shows its bare
    // amount, and an empty prize leaves just the heading.
    for (auto [prize, text] : {std::pair("cj_hp:100,lj:20,cj_at:5", "奖励:生命+100 攻击+5 礼金:20 "),
                               {"lj:20,cj_hp:100,cj_at:5", "奖励:攻击+5 生命+100 礼金:20 "},
                               {"exp:50", "奖励:50 "},
                               {"", "奖励:"}}) {
        test.define("sjcj", makeRecord({{"id", "sj1"}, {"desc", "升级"}, {"prize", prize}}));
        test.open();
        EXPECT_EQ(test.text(test.window, "txtPrize"), text);
        test.window.hide();
    }
}

TEST(Achievements, WaitForTheirOwnAnswersOnly) {
    Achievements test;
    // The answer is held back by 300 and the window closes at 100, so the answer arrives when
    // nobody waits for it. It must not bring up the titles.
    test.session().faults.delay = 300;
    test.window.show();
    test.advance(100);
    test.window.hide();
    test.advance(600);
    test.settle();
    EXPECT_FALSE(test.titles.isShowing()) << "the window was closed before its answer";

    test.session().faults.delay = 0;
    // Result 1 is a refusal. Its text has to be told to the player and the modal waiting has to
    // end, or the game would stay blocked.
    test.servers->replace(CsKeys::QCMD_CJ_INFO, [](Session& session, Role&, Packet&) {
        session.result(CsKeys::QCMD_CJ_INFO, 1, "请稍后再来");
    });
    test.open();
    EXPECT_EQ(test.said.back(), "请稍后再来");
    EXPECT_FALSE(test.window.modalWaiting());

    std::vector<std::string> sent;
    test.servers->replace(CsKeys::QCMD_CJ_GET_PRIZE, [&](Session& session, Role&, Packet&) {
        sent.push_back(test::hex(session.frame));
        session.result(CsKeys::QCMD_CJ_GET_PRIZE, 0);
    });
    test.window.claim("sj1", 2);
    test.settle();
    // The frame starts with its own length, 00 0B for 11 bytes counting these two. The id follows
    // as a length and its letters, 03 73 6A 31 for sj1, and then the 2 given to claim().
    EXPECT_EQ(sent, std::vector<std::string>{"00 0B 00 73 03 73 6A 31 02 00 00"});
}

TEST(Achievements, AreReachedByPlaying) {
    Achievements test;
    // Taken before the kill, since the prize of 2 is credited without a claim by the test.
    const double lijin = practice::balanceOf(test.role(), practice::Currency::lijin);
    test.advance(1000);  // what he has from before is not told
    test.settle();
    EXPECT_FALSE(ChengJiuPrompt::exists());
    test.servers->tell("u1", practice::World::Deed::kills, "r101");
    // exists() is asked first, so inst() is reached only once there is a prompt.
    ASSERT_TRUE(test.until([] { return ChengJiuPrompt::exists() && ChengJiuPrompt::inst().parent(); }, 3000));
    test.settle();
    test.save("achievement-reached");
    EXPECT_TRUE(test.shows(ChengJiuPrompt::inst(), "第一次击败怪物"));
    EXPECT_EQ(practice::balanceOf(test.role(), practice::Currency::lijin), lijin + 2);
}

TEST(AchievementPrompt, ShowsItsPrizesForFiveSeconds) {
    Achievements test;
    // The entry exp lies between lj and cj_hp on purpose: the prompt gives it no place, so the
    // other two stand side by side at 8 and 108.
    test.define("sjcj", makeRecord({{"id", "sj9"}, {"desc", "一步登天"}, {"prize", "lj:5,exp:9,cj_hp:3"}}));
    test.tell("zz1");
    EXPECT_FALSE(ChengJiuPrompt::exists() && ChengJiuPrompt::inst().parent()) << "nobody knows it";
    test.tell("sj9");
    ChengJiuPrompt& prompt = ChengJiuPrompt::inst();
    ASSERT_EQ(prompt.parent(), &ui::MainUI::inst());
    ASSERT_TRUE(test.until([&] { return test::seenIn(prompt, "txtDesc"); }));
    // The prompt sits in the lower right corner, at 990 and 535 on this screen.
    EXPECT_EQ(prompt.x(), 1280 - 290);
    EXPECT_EQ(prompt.y(), 720 - 185);
    EXPECT_EQ(test::seenIn(prompt, "lj")->x(), 8);
    EXPECT_EQ(test::seenIn(prompt, "hp")->x(), 108);
    EXPECT_EQ(test.text(prompt, "cj_hp"), "+3");
    for (const char* slot : {"mp", "at", "re"}) EXPECT_FALSE(test::seenIn(prompt, slot));

    // A second notice starts the five seconds anew. After 3000 + 3000 the prompt is still there,
    // 3000 into its second run; 2100 more make 5100 and it is gone.
    test.advance(3000);
    test.tell("sj9");
    test.advance(3000);
    EXPECT_TRUE(prompt.parent());
    test.advance(2100);
    EXPECT_FALSE(prompt.parent());

    // A tap or clearAll() ends the prompt at once, without waiting for its time.
    test.tell("sj9");
    test.tap(test::seenIn(prompt, "txtDesc"));
    EXPECT_FALSE(prompt.parent());
    test.tell("sj9");
    ChengJiuPrompt::clearAll();
    EXPECT_FALSE(prompt.parent());
}

TEST(AchievementPrompt, HasItsWordsBesideItsIcon) {
    Achievements test;
    test.tell("xx4");  // which has the most
    ChengJiuPrompt& prompt = ChengJiuPrompt::inst();
    ASSERT_TRUE(test.until([&] { return test::seenIn(prompt, "txtDesc"); }));
    test.save("achievement-with-most-words");
    // Measured in the prompt's own coordinates, to be comparable with the x of its texts. A text
    // height within the field's height means that no line is cut off.
    const Rect icon = test::firstIn<ui::AchievementIcons>(prompt)->boundsIn(&prompt);
    for (const char* name : {"title_txt", "txtDesc"}) {
        auto* text = static_cast<TextField*>(test::seenIn(prompt, name));
        EXPECT_GE(text->x(), icon.right()) << name;
        EXPECT_LE(text->textHeight(), text->height()) << name;
    }
}

TEST(Achievements, FitSmallScreens) {
    Achievements test(480, 320);
    test.open();
    test.save("achievements-480x320");
    test.tell("sg1");
    test.window.hide();
    test.frames(12);
    test.save("achievement-reached-480x320");
    ASSERT_TRUE(ChengJiuPrompt::inst().parent());
    // Both rectangles are taken in stage coordinates, since the prompt and the hotkeys may have
    // different parents.
    const Rect prompt = ChengJiuPrompt::inst().boundsIn(&test.stage);
    for (const char* hotkey : {"h0", "h1", "h2", "h3"})
        EXPECT_TRUE(prompt.intersection(test::seenIn(ui::MainUI::inst(), hotkey)->boundsIn(&test.stage)).empty())
            << hotkey;
}
