/*
 * Drives the guide window through its activity, VIP and prize pages, and the walk of the frame
 * around the prize board. Guide opens a page and settles; the texts, commands and request frames
 * then tell what the window did. Most pages are checked against the practice server's own answers,
 * and replaced handlers or pushed messages supply the cases that it would not give. BoardWalk is
 * tested by itself at the end, with a chosen seed and time advanced by hand.
 */
#include <gtest/gtest.h>

#include "coe/UILoader.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "practice/server/Vip.h"
#include "stage/loop/Clock.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "tooltip/CellSprite.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"
#include "ui/BoardWalk.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

using namespace stage;
using core::CsKeys;

namespace {

struct Guide : test::Play, test::Resources {
    explicit Guide(int width = 1280, int height = 720) : Play(width, height) {}

    // The frames of requests, as the server gets them.
    void record(std::initializer_list<int> commands) {
        // The recorded commands get no answer at all, so a page that asked with one of them stays
        // waiting.
        for (int command : commands)
            servers->replace(command, [this](practice::Session& session, practice::Role&, core::Packet&) {
                frames_.push_back(toHex(session.frame));
            });
    }
    // Gives the frames since the last call and forgets them, so each expectation sees just what
    // its own step has caused. An empty text means that nothing was asked.
    std::string sent() {
        settle();
        std::string all;
        // The exchange empties frames_ before the loop starts, and its result lives until the loop
        // ends.
        for (const std::string& frame : std::exchange(frames_, {})) all += (all.empty() ? "" : " | ") + frame;
        return all;
    }
    void activities(int tab) {
        window.showHuoDong(tab);
        settle();
    }
    void vip(int tab) {
        window.showVip(tab);
        settle();
    }
    // A link that begins its text.
    void tapLink(const std::string& text) {
        // The assertion leaves just this helper when the text is missing; the test itself goes on
        // with its next line.
        const DisplayObject* field = test::sayingIn(window, text);
        ASSERT_TRUE(field) << text << " in " << seen();
        const Rect box = field->boundsIn(&stage);
        // The tap lands 20 to the right of the field's corner and 15 below it, which is on the
        // link because the text begins with it.
        tap(box.x + 20, box.y + 15);
        settle();
    }
    std::string seen() { return test::textsIn(&window); }
    bool sees(const std::string& text) { return seen().find(text) != std::string::npos; }
    void say(int message, const Value& content) {
        session().sendJson(message, content);
        settle();
    }

    ui::ChangYongZhiYinUI& window = ui::ChangYongZhiYinUI::inst();

private:
    static std::string toHex(const Bytes& bytes) {
        std::string text;
        for (uint8_t byte : bytes) {
            // Room for a space, two digits and the closing zero. The first byte goes without the
            // space.
            char two[4];
            std::snprintf(two, sizeof two, text.empty() ? "%02X" : " %02X", byte);
            text += two;
        }
        return text;
    }
    std::vector<std::string> frames_;
};

}  // namespace

TEST(GuideWindow, AsksForWhatComesIntoView) {
    Guide test;
    // Opens the window while the server still answers, so that what is recorded later comes from
    // changing to the activities alone.
    test.vip(0);
    test.window.hide();
    test.record({CsKeys::QCMD_VIP_TQS, CsKeys::QCMD_DAILY_TARGET, CsKeys::QCMD_DAILY_ACTIVITY,
                 CsKeys::QCMD_LIST_DAILY_GUIDE, CsKeys::QCMD_FETCH_DAILY_TARGET_JIANLI});
    test.window.showHuoDong(0);
    EXPECT_EQ(test.sent(), "00 04 00 CA | 00 05 00 C8 00");
    test.window.showHuoDong(0);
    // Showing the page that is already in view asks nothing.
    EXPECT_EQ(test.sent(), "");
    // The last byte is the type of the list, which does not follow the tabs: tab 4 asks for type 5
    // and tab 5 for type 3.
    const std::pair<int, const char*> tabs[] = {{1, "00 04 00 DC"},    {2, "00 05 00 7C 01"}, {3, "00 05 00 7C 02"},
                                                {4, "00 05 00 7C 05"}, {5, "00 05 00 7C 03"}, {6, "00 05 00 C8 01"}};
    for (const auto& [tab, frame] : tabs) {
        test.window.showHuoDong(tab);
        EXPECT_EQ(test.sent(), frame);
        EXPECT_TRUE(test.window.modalWaiting());
    }
    test.window.hide();
    // Drops whatever hiding may have sent, so that the next check sees the opening alone.
    test.sent();
    test.game->handleCommand("open 指引");
    EXPECT_EQ(test.sent(), "00 05 00 C8 01") << "as it was left";
    test.cutLine();
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(GuideWindow, ShowsWhatIsOnAndLeadsThere) {
    Guide test;
    test.activities(0);
    test.save("guide-today");
    EXPECT_TRUE(test.sees("（进行中）"));
    test.press("normal");
    EXPECT_TRUE(test.sees("做任务"));
    // A bare "<" must survive as text, while the tags in square brackets are markup and vanish:
    // "a<b [b]c[/b]" reads "a<b c". The event in the url is the command that a tap sends.
    test.say(CsKeys::ACMD_DAILY_ACTIVITY,
             makeRecord(
                 {{"hds", makeList({makeRecord({{"na", "a<b [b]c[/b]"}, {"dsc", "[url=event:move r1]去[/url]"}})})}}));
    EXPECT_TRUE(test.sees("a<b c"));
    test.tapLink("去");
    EXPECT_EQ(test.commands, std::vector<std::string>{"move r1"});
    EXPECT_FALSE(test.window.isShowing()) << "the way can be seen";
    // Another page's answer changes nothing here.
    test.activities(1);
    test.say(CsKeys::ACMD_DAILY_TARGET, makeRecord({{"day", 3}, {"ds", makeList({})}}));
    EXPECT_TRUE(test.sees("做任务"));
}

TEST(GuideWindow, ListsBossesDungeonsAndMonstersWithTheWayToThem) {
    Guide test;
    // The handler runs after this function has returned, so it copies its type, list name and
    // entry. Each list comes under a name of its own, and "tl" is 77 for all of them.
    const auto answer = [&](int type, const char* list, const Ref<Record>& entry) {
        test.servers->replace(CsKeys::QCMD_LIST_DAILY_GUIDE,
                              [=](practice::Session& session, practice::Role&, core::Packet&) {
                                  session.sendJson(CsKeys::ACMD_LIST_DAILY_GUIDE,
                                                   makeRecord({{"type", type}, {"tl", 77}, {list, makeList({entry})}}));
                              });
    };
    // An entry as the server sends it, with a text that it must bring, the text to press and the
    // command that this must send.
    struct Case {
        int tab, type;
        const char* list;
        Ref<Record> entry;
        const char *shown, *pressed, *way;
    };
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds, and 0 means that the boss can be fought.
    // Without "open" a dungeon shows 否 in place of its count 1/3. Bosses carry just an id, so
    // their names have to come from the client's own tables, and a position is joined to the
    // monster's id with a bar.
    const Case cases[] = {
        {2, 1, "ls1", makeRecord({{"id", "r18"}, {"sid", "s2"}, {"rt", 3725}}), "01:02:05", "白额虎王", "move r18 s2"},
        {2, 1, "ls1", makeRecord({{"id", "r18"}, {"sid", "s2"}, {"rt", 0}}), "可击杀", "白额虎王", "move r18 s2"},
        {3, 2, "ls2", makeRecord({{"na", "甲"}, {"nid", "r4"}, {"open", true}, {"pc", 1}, {"mc", 3}, {"sid", "s2"}}),
         "1/3", "甲", "move r4 s2"},
        {3, 2, "ls2", makeRecord({{"na", "甲"}, {"nid", "r4"}, {"pc", 1}, {"mc", 3}, {"sid", "s2"}}), "否", "甲",
         "move r4 s2"},
        {4, 5, "ls5", makeRecord({{"nid", "r7"}, {"sid", "s1"}, {"pos", "12,30"}, {"cnd", "夜里"}}), "清溪一带", "夜里",
         "move r7|12,30 s1"}};
    for (const Case& one : cases) {
        answer(one.type, one.list, one.entry);
        // Hidden first, because neighbouring cases may use the same tab, and a page in view would
        // not ask again.
        test.window.hide();
        test.activities(one.tab);
        EXPECT_TRUE(test.sees(one.shown)) << one.shown << " in " << test.seen();
        EXPECT_TRUE(test.sees("77"));
        test.press(one.pressed);
        EXPECT_EQ(test.commands.back(), one.way);
    }
}

struct GuideTables : testing::TestWithParam<std::pair<int, int>> {};
// The small screen shows fewer rows, so more of the list has to be dragged into view.
INSTANTIATE_TEST_SUITE_P(All, GuideTables, testing::Values(std::pair(1280, 720), std::pair(480, 320)));

// Sixteen entries are more than a page shows. Just the last one is "r7", so the command proves
// that the end of the table was reached and tapped.
TEST_P(GuideTables, EndWithinReach) {
    Guide test(GetParam().first, GetParam().second);
    const struct {
        int tab, type;
        const char *list, *field;
    } tables[] = {{2, 1, "ls1", "id"}, {3, 2, "ls2", "nid"}, {4, 5, "ls5", "nid"}};
    for (const auto& [tab, type, list, field] : tables) {
        auto entries = make<List>();
        for (int i = 0; i < 15; ++i) entries->add(makeRecord({{field, "r18"}, {"sid", "s2"}}));
        entries->add(makeRecord({{field, "r7"}, {"sid", "s1"}}));
        test.servers->replace(
            CsKeys::QCMD_LIST_DAILY_GUIDE, [=](practice::Session& session, practice::Role&, core::Packet&) {
                session.sendJson(CsKeys::ACMD_LIST_DAILY_GUIDE, makeRecord({{"type", type}, {list, entries}}));
            });
        test.activities(tab);
        const double x = test.stage.stageWidth() / 2., bottom = test.stage.stageHeight() * .8;
        // Each drag goes from 80 to 40 percent of the height, which pulls the later rows up. Six
        // of them are meant to be enough for either size.
        for (int i = 0; i < 6; ++i) test.drag({x, bottom}, {x, bottom / 2});
        test.frames(48);
        // The entries have no names; the row is found by the name that the client's tables give to
        // "r7".
        test.tap(test::sayingIn(test.window, core::Defs::getString("robot", "r7", "name")));
        test.settle();
        EXPECT_EQ(test.commands.back(), "move r7 s1") << list;
    }
}

TEST(GuideWindow, ShowsThePracticeWorldsDay) {
    Guide test;
    for (int tab : {2, 3, 4}) {
        test.activities(tab);
        test.save("guide-list" + std::to_string(tab));
    }
    // Looks at the page shown last, tab 4, as the practice server fills it.
    EXPECT_TRUE(test.sees("狐尾草"));
}

TEST(GuideWindow, UpgradesItemsAndSaysWhatIsMissing) {
    Guide test;
    test.activities(5);
    test.save("guide-exchange");
    EXPECT_TRUE(test.sees("已开启"));
    test.tapLink("孙婆婆");
    EXPECT_EQ(test.commands.back(), "move r8 s1");
    // The link has led away from the window, so the page is opened again.
    test.activities(5);
    test.press("攻击石(2级)");
    EXPECT_TRUE(test.sees("攻击石(1级)×4"));
    // Each upgrade takes four stones. Two succeed and the third is refused, so the bag starts with
    // at least 8 and fewer than 12.
    for (const char* told : {"换得攻击石(2级)", "换得攻击石(2级)", "攻击石(1级)不足，需要4个"}) {
        test.tapLink("立即升级");
        EXPECT_EQ(test.said.back(), told);
    }
    EXPECT_EQ(practice::findItem(test.role(), "i42")->integer("count"), 4);
}

TEST(GuideWindow, GivesThePrizesOfReachedTargets) {
    Guide test;
    // Level 4 is past the target of level 2, while the three monsters are still to be beaten. The
    // day thus has one target of each kind.
    test.role().level = 4;
    test.activities(6);
    test.save("guide-seven-days");
    EXPECT_TRUE(test.sees("回春丹+5"));
    // An unfinished target can be chosen and shows its prize, but asking for it just tells what is
    // left to do.
    test.press("击败3只怪物（未完成）");
    EXPECT_TRUE(test.sees("清心露+3"));
    test.press("btnGetPrize");
    EXPECT_EQ(test.said.back(), "目标未完成，请先击败3只怪物");
    test.press("升到2级（可领取）");
    test.press("btnGetPrize");
    EXPECT_EQ(test.said.back(), "奖励已放入背包");
    EXPECT_TRUE(test.sees("升到2级（已领取）"));
    // Eight presses are more than the week needs from any day, so the last ones must change
    // nothing.
    for (int day = 2; day <= 9; ++day) test.press("btnNext");
    EXPECT_TRUE(test.sees("横江巨蟹")) << "the seventh day is the last";
}

TEST(VipPages, ShowWhatRechargingBrings) {
    Guide test;
    test.vip(0);
    EXPECT_TRUE(test.sees("LV.0") && test.sees("再充值100仙币，升到VIP1")) << test.seen();
    test.press("btnGetPrize");
    EXPECT_EQ(test.said.back(), "充值成为VIP，每天都有礼包");
    // The page is in view and has to follow the new level without being opened again.
    practice::recharge(*test.servers, test.role(), 500);
    test.settle();
    test.save("guide-vip");
    EXPECT_TRUE(test.sees("LV.2") && test.sees("经验加成:10%") && test.sees("每日礼包:是")) << test.seen();
    test.say(
        CsKeys::ACMD_VIP_TQS,
        makeRecord({{"vlvl", 10}, {"cz", 9}, {"ucz", 0}, {"tqs", makeRecord({{"tq7", 1}, {"tq4", 15}, {"tq99", 1}})}}));
    EXPECT_FALSE(test.sees("升到"));
    // The record names "tq7" before "tq4", yet the page lists the bag's 15 places first. A 1 for
    // "tq7" reads as 是, while "tq4" keeps its number.
    EXPECT_LT(test.seen().find("背包格子:15"), test.seen().find("副本重置:是"));
    test.press("tabVIPDesc");
    // The buttons count from 0, so btn9 belongs to VIP10.
    test.press("btn9");
    test.save("guide-privileges");
    EXPECT_TRUE(test.sees("VIP10特权一览") && test.sees("专属坐骑:是"));
}

TEST(PrizePages, GiveTheStepsOfRecharging) {
    Guide test;
    test.vip(2);
    test.press("btnGetPrize");
    EXPECT_EQ(test.said.back(), "再充值100仙币，就能领取");
    practice::recharge(*test.servers, test.role(), 100);
    test.settle();
    test.save("guide-rebate");
    EXPECT_TRUE(test.sees("回春丹 x10   ") && test.sees("300")) << test.seen();
    test.press("btnGetPrize");
    EXPECT_TRUE(test.sees("清溪之礼"));
    // This changes the role on the server, which the page learns when its tab is pressed.
    test.role().state->set("rebate", 11);
    test.press("tabCharge");
    EXPECT_TRUE(test.sees("已全部领取"));
    EXPECT_FALSE(test.sees("可以领取"));
}

// The server decides the prize at once, but the player is told when the frame has walked to its
// cell. Until then nothing may be said.
TEST(PrizePages, DrawAPrizeThatIsToldWhenTheFrameArrives) {
    Guide test;
    test.vip(3);
    test.save("guide-sign-board");
    test.tap(test::firstIn<tooltip::CellSprite>(test.window)->getImageSprite(0));
    test.settle();
    EXPECT_TRUE(test::firstIn<tooltip::ItemPanel>(coe::WindowManager::inst())) << "what one can win";
    tooltip::TooltipManager::inst().hide();
    test.press("btnEnterPrize");
    EXPECT_TRUE(test.said.empty());
    // A refresh and a newer board disturb nothing.
    test.press("tabLogin");
    EXPECT_TRUE(test.said.empty());
    // The wait ends with the first message; 60000 is just the limit for a walk that never arrives.
    ASSERT_TRUE(test.until([&] { return !test.said.empty(); }, 60000));
    EXPECT_EQ(test.said.back(), "奖品已放入背包");
    test.settle();
    test.save("guide-sign-prize");
    EXPECT_TRUE(test.sees("防御石(1级)")) << test.seen();
    test.press("btnEnterPrize");
    EXPECT_EQ(test.said.back(), "今天的免费次数用完了，明天再来吧");
    test.press("btnMoneyPrize");
    test.yes();
    // Counted after the question was answered, so that the next message can only be the outcome of
    // the paid draw.
    const size_t told = test.said.size();
    ASSERT_TRUE(test.until([&] { return test.said.size() > told; }, 60000));
    EXPECT_EQ(practice::balanceOf(test.role(), practice::Currency::xianbi), 180);
}

TEST(PrizePages, GiveTheButtonsBackWhateverGoesWrong) {
    Guide test;
    test.vip(3);
    int asked = 0;
    // A first byte of 0 is a refresh and gets refused. Any other is a draw, which is granted and
    // counted, but just the first one is followed by a board, and that names cell 99.
    test.servers->replace(CsKeys::QCMD_SIGN_PRIZE,
                          [&](practice::Session& session, practice::Role&, core::Packet& request) {
                              if (request.readByte() == 0) return session.result(CsKeys::QCMD_SIGN_PRIZE, 5, "请稍后");
                              session.result(CsKeys::QCMD_SIGN_PRIZE, 0, "恭喜");
                              core::Packet board;
                              for (int byte : {99, 0, 0}) board.writeByte(byte);
                              if (++asked == 1) session.send(CsKeys::ACMD_SIGN_PRIZE, board);
                          });
    test.press("btnEnterPrize");
    EXPECT_EQ(test.said.back(), "恭喜") << "there is no such cell to walk to";
    // No board follows this draw, so the frame walks on without a place to stop.
    test.press("btnEnterPrize");
    EXPECT_EQ(asked, 2);
    test.press("tabLogin");
    EXPECT_EQ(test.said.back(), "请稍后");
    // The walk is still on after the refused refresh, so the button takes no press and the count
    // stays at 2.
    test.press("btnEnterPrize");
    EXPECT_EQ(asked, 2) << "a refused refresh ended the walk";
    // Kept across the cut, to see that the same button works again afterwards.
    const DisplayObject* button = test::seenIn(test.window, "btnEnterPrize");
    EXPECT_FALSE(button->takesPointer());
    test.cutLine();
    EXPECT_TRUE(button->takesPointer());
}

// The first half fixes the chance and follows one walk to its aim cell by cell; the second lets a
// walk without an aim run long enough to check the rules of its steps.
TEST(BoardWalk, WandersAndThenGoesStraight) {
    test::TestStage test;
    struct Watcher : Object {
        void moved() { ++steps; }
        void ended() { over = true; }
        int steps = 0;
        bool over = false;
    };
    // Made before the walk, so that it is still there for as long as the walk can call it.
    auto watcher = make<Watcher>();
    auto walk = make<ui::BoardWalk>(ui::BoardWalk::Rules{6, 3, 20}, Delegate<void()>{watcher.get(), &Watcher::moved},
                                    Delegate<void()>{watcher.get(), &Watcher::ended});
    // A chance that lets the frame go on straight for all of the 20 steps.
    const auto goesStraight = [](uint64_t seed) {
        Chance::seed(seed);
        for (int i = 0; i < 20; ++i)
            if (Chance::between(0, 99) <= 20) return false;
        return true;
    };
    uint64_t seed = 0;
    while (!goesStraight(seed)) ++seed;
    // Set again, because trying the seed has used up its draws.
    Chance::seed(seed);
    walk->start();
    // The board has 6 x 3 = 18 cells, numbered 0 to 17 row by row. So 18 and -1 are refused, and 9
    // = 1 * 6 + 3 is the cell at 3, 1.
    EXPECT_TRUE(walk->aim(9));
    EXPECT_FALSE(walk->aim(18));
    EXPECT_FALSE(walk->aim(-1));
    // One step takes 50, so this is the twenty steps of wandering. From 5, 1 the frame then needs
    // two more to reach 3, 1.
    test.advance(20 * 50);
    EXPECT_EQ(walk->cell(), (game::Cell{5, 1}));
    test.advance(2 * 50);
    EXPECT_EQ(walk->cell(), (game::Cell{3, 1}));
    EXPECT_FALSE(watcher->over);
    // Arriving does not end the walk yet; the next step does, and calls the second delegate.
    test.advance(50);
    EXPECT_TRUE(watcher->over);
    EXPECT_FALSE(walk->running());

    // Without an outcome it goes on: one cell a step, never back and never off the board.
    walk->start();
    // The first "last" lies off the board, so that no first step can be taken for a way back.
    game::Cell last{-9, -9}, here = walk->cell();
    for (int i = 0; i < 2000; ++i) {
        test.advance(50);
        const game::Cell next = walk->cell();
        // A sum of 1 rules out standing still, slanting steps and jumps alike.
        ASSERT_EQ(std::abs(next.x - here.x) + std::abs(next.y - here.y), 1);
        ASSERT_TRUE(next.x >= 0 && next.x < 6 && next.y >= 0 && next.y < 3);
        ASSERT_FALSE(next == last);
        // Moves both on at once: the cell just left becomes the one that the next step must not
        // return to.
        last = std::exchange(here, next);
    }
}
