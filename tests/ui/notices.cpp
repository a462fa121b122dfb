/*
 * Plays the notices of the main screen frame by frame: brief results, the band of announcements,
 * the box that waits for the player, questions and the weather. Most checks are about time, so the
 * counts of frames matter, at 24 to the second, and the order of the steps with them. The notices
 * live in single instances that take the place of a queue or a replacement, which is why the tests
 * look both at what is shown and at what comes after it. The fixture puts the main screen under
 * the rest first, and each test starts from there.
 */
#include <gtest/gtest.h>

#include "mv/Player.h"
#include "mv/World.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "ui/main/AlertBox.h"
#include "ui/main/FlashText.h"
#include "ui/main/MainUI.h"
#include "ui/main/MessageBox.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TempMsgBox.h"

using namespace stage;
using ui::AlertBox;
using ui::MainUI;
using ui::MessageBox;
using ui::TempMsgBox;

namespace {

// The references to the screen and the box are members, so they are bound before the constructor's
// body uses them, although they stand at the end.
struct Notices : test::Play {
    explicit Notices(int width = 1280, int height = 720) : Play(width, height) {
        game->addAt(&screen, 0);
        frames(25);
    }
    bool seen(DisplayObject& object) {
        const Rect all{0, 0, double(stage.stageWidth()), double(stage.stageHeight())};
        return object.stage() && !object.boundsIn(&stage).intersection(all).empty();
    }
    // The notice itself, between the title and the buttons.
    std::string text() {
        // Takes the second line of what the box shows. If no further line break follows, the rest
        // of the text is taken.
        const std::string all = test::textsIn(&box);
        const size_t start = all.find('\n') + 1;
        return all.substr(start, all.find('\n', start) - start);
    }
    void press(const char* button) {
        tap(test::buttonIn(&box, button));
        frames(1);
    }
    MainUI& screen = MainUI::inst();
    MessageBox& box = MessageBox::inst();
};

struct NoticeClasses : testing::TestWithParam<std::pair<int, int>> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(All, NoticeClasses,
                         testing::Values(std::pair(1280, 720), std::pair(960, 640), std::pair(960, 540),
                                         std::pair(800, 480), std::pair(480, 320), std::pair(1080, 720)),
                         [](const auto& info) {
                             return std::to_string(info.param.first) + "x" + std::to_string(info.param.second);
                         });

TEST_P(NoticeClasses, ShowAllOfThemselves) {
    const auto [width, height] = GetParam();
    Notices test(width, height);
    ui::FlashText::play("weatherReport", "0");
    TempMsgBox::inst().open("背包已满，请先整理", true);
    AlertBox::inst().show("[COLOR=#FFCC00]云儿[/COLOR]在云竹海击败了白额虎王！");
    // Two notices, so that the box has to find room for the button to the next one as well.
    for (const char* text : {"一", "你已完成任务，可以去找[URL=event:talk r1]村长[/URL]领取奖励了。"})
        test.box.add(text, "前往", {}, "#");
    test.frames(28);
    test.save("notices-" + std::to_string(width) + "x" + std::to_string(height));
    const Rect all{0, 0, double(width), double(height)}, place = test.box.boundsIn(&test.stage);
    // The box is cut to the stage and must come out whole; the result and the band are held to the
    // same rule below.
    EXPECT_EQ(place.intersection(all), place);
    const Rect result = TempMsgBox::inst().boundsIn(&test.stage), band = AlertBox::inst().boundsIn(&test.stage);
    EXPECT_EQ(result.intersection(all), result);
    EXPECT_EQ(band.intersection(all), band);
    for (const char* button : {"前往", "下一条", "关闭"}) {
        const Rect bounds = test::buttonIn(&test.box, button)->boundsIn(&test.stage);
        EXPECT_EQ(bounds.intersection(place), bounds) << button;
    }
    // The notices came with an empty callback, and the tap has to cope with that.
    test.press("前往");
}

TEST(Notices, ResultsRiseOneAtATime) {
    Notices test;
    TempMsgBox& text = TempMsgBox::inst();
    text.open("一", false);
    test.frames(20);
    // The second result replaces the first instead of queueing, and its time starts afresh: it is
    // still there after 38 frames, 58 after the first one, and gone after 43.
    text.open("二", true);
    EXPECT_EQ(test::textsIn(&text), "二");
    test.frames(38);
    EXPECT_TRUE(text.parent());
    test.frames(5);
    EXPECT_FALSE(text.parent());
}

TEST(Notices, ResultsLeaveTheWordsOfPeopleReadable) {
    Notices test(480, 320);
    ui::TalkUI& talk = ui::TalkUI::inst();
    const Value speech =
        makeRecord({{"rol", "r1"}, {"cmt", "你手里那把吓吓鸡还行，吓狐狸就差点意思。拿着，我年轻时用过的。"}});
    // The result is on the screen before the talk begins, so it has to make way on this smallest
    // stage.
    TempMsgBox::inst().open("获得80经验", false);
    talk.setContent(makeRecord({{"tp", 1}, {"ws", makeList({speech})}}));
    test.settle();
    test.save("notices-talk");
    coe::RichTextField* words = nullptr;
    for (int i = 0; i < talk.contentPane()->count(); ++i)
        if (auto* field = dynamic_cast<coe::RichTextField*>(talk.contentPane()->at(i))) words = field;
    ASSERT_TRUE(words && TempMsgBox::inst().stage());
    const Rect said = words->boundsIn(&test.stage), result = TempMsgBox::inst().boundsIn(&test.stage);
    // Coordinates grow downwards, so the result must begin below the last line of the speech.
    EXPECT_GT(result.y, said.bottom());
}

TEST(Notices, AnnouncementsTakeTurns) {
    Notices test;
    AlertBox& band = AlertBox::inst();
    for (int i = 1; i <= 9; ++i) band.show(std::to_string(i));
    // The more of them wait, the shorter each is seen.
    const int seconds[] = {10, 3, 3, 5, 5, 5, 10, 10, 10};
    for (int i = 0; i < 9; ++i) {
        // Looks six frames before the time is up and then steps over the change. The first came
        // while none waited and keeps its 10 seconds. When 2 appears seven still wait, so it gets
        // 3; 4 has five behind it and gets 5; 7 has two and gets 10.
        test.frames(seconds[i] * 24 - 6);
        EXPECT_EQ(test::textsIn(&band), std::to_string(i + 1));
        test.frames(6);
    }
    test.frames(6);
    EXPECT_FALSE(band.parent());

    // The end of what is too long for the band is what one reads at last.
    std::string longText;
    for (int i = 0; i < 60; ++i) longText += "长";
    band.show(longText);
    // A single announcement stays 10 seconds, so after 9 it is close to its end and the text must
    // have moved until its right edge is at 1130.
    test.frames(9 * 24);
    EXPECT_NEAR(band.at(0)->boundsIn(&test.stage).right(), 350 + 780, 1);
}

TEST(Notices, WaitForThePlayer) {
    Notices test;
    std::vector<std::string> done;
    auto note = [&](const Value& parameter) { done.push_back(parameter.str()); };
    test.box.add("旧剑", "穿上", note, "i1", "betterEquip", true);
    test.box.add("新剑", "穿上", note, "i2", "betterEquip", true);
    // A second notice of the kind betterEquip settles the first: its callback runs at once with
    // i1, and only the new one goes on waiting.
    EXPECT_EQ(done, std::vector<std::string>{"i1"});
    test.box.add("找[URL=event:talk r1]村长[/URL]去", "前往", note, "#");
    test.frames(15);
    // The latest notice is in front, and the button to the next one is there because the sword
    // still waits.
    EXPECT_EQ(test::buttonsIn(&test.box), "前往 下一条 关闭");
    test.press("前往");
    // The parameter was given as #, and the callback gets the address of the link in the text in
    // its place.
    EXPECT_EQ(done.back(), "event:talk r1");
    EXPECT_EQ(test::buttonsIn(&test.box), "穿上 关闭");
    // The box has just turned to the next notice, so this tap is most likely the second half of a
    // double one and must not put on the sword.
    test.press("穿上");
    EXPECT_EQ(done.back(), "event:talk r1") << "a second tap is none on the next notice";

    // Whoever closes the box keeps what he has not read.
    test.box.add("<b>三</b>");
    test.frames(15);
    test.press("关闭");
    test.frames(5);
    // What comes now turns it round.
    const double y = test.box.y();
    test.box.add("四");
    test.frames(2);
    // Five frames into closing, the box is on its way down. After two more it may not have gone
    // much further, or the new notice would have vanished with it.
    EXPECT_LT(test.box.y(), y + 60);
    test.frames(15);
    // At rest it stands at 450.
    EXPECT_EQ(test.box.y(), 720 - 250 - 20);
    for (const char* text : {"四", "<b>三</b>", "新剑"}) {
        EXPECT_EQ(test.text(), text);
        // From the newest to the oldest. The sword is the last, and there is nothing to turn to
        // after it.
        if (test::buttonIn(&test.box, "下一条") && std::string(text) != "新剑") test.press("下一条");
    }
    test.press("关闭");
    test.frames(15);
    EXPECT_FALSE(test.box.isShowing());

    // One more than the box keeps. 19 steps back from 20 lead to 1, and since there is no further
    // button, 0 has been dropped.
    for (int i = 0; i < 21; ++i) test.box.add(std::to_string(i));
    test.frames(15);
    for (int i = 0; i < 19; ++i) test.press("下一条");
    EXPECT_EQ(test.text(), "1");
    EXPECT_EQ(test::buttonsIn(&test.box), "关闭");
}

TEST(Notices, AreForOneRole) {
    Notices test;
    // Leaves the game and comes back as the given role, then adds one notice. The button to a next
    // one thus betrays whether an older notice was still waiting for that role.
    const auto comeBack = [&](const char* role) {
        test.game->onLoggedOut();
        mv::Player::roleData = makeRecord({{"id", role}});
        test.game->onLoggedIn();
        MessageBox::inst().add("新");
        test.frames(15);
        return test::buttonsIn(&MessageBox::inst());
    };
    test.box.add("u7想加你为好友", "使用");
    EXPECT_EQ(comeBack("u1"), "下一条 关闭") << "what waited for him";
    EXPECT_EQ(comeBack("u2"), "关闭");
}

TEST(Notices, AskNothingAboutAGameThatIsOver) {
    Notices test;
    // The callback fails the test if it runs, so taking the question away must not count as a yes.
    test.game->confirm("要让它离开吗？", [] { FAIL() << "nobody agreed"; });
    test.frames(2);
    ASSERT_TRUE(test::sayingIn(test.stage, "要让它离开吗？"));
    test.game->onLoggedOut();
    EXPECT_FALSE(test::sayingIn(test.stage, "要让它离开吗？"));
}

TEST(Notices, GoWithTheirBoxWhenTheyAreAnsweredAtOnce) {
    Notices test;
    for (const char* button : {"好", "关闭"}) {
        test.box.add("一", "好");
        // Fewer than the 15 frames that other tests allow the box for coming up, so it is answered
        // early.
        test.frames(9);
        test.press(button);
        test.frames(15);
        EXPECT_FALSE(test.box.isShowing()) << button;
    }
}

// Nobody stands still because it rains: what lies below can be pressed.
TEST(Notices, RainIsNotInTheWay) {
    Notices test;
    ui::FlashText::play("weatherReport", "0");
    // Kept by a reference of its own while it moves from the screen to the stage.
    const Ref<DisplayObject> rain = test.screen.at(test.screen.count() - 1);
    test.frames(10);
    test.stage.add(rain);  // above all else
    // Tries a grid of points 30 apart and climbs from whatever is hit up to the stage, so that a
    // hit on a part of the rain counts too.
    for (double x = 10; x < 1280; x += 30)
        for (double y = 10; y < 720; y += 30)
            for (const DisplayObject* pressed = test.stage.objectAt({x, y}); pressed; pressed = pressed->parent())
                ASSERT_NE(pressed, rain.get()) << x << ", " << y;
}

TEST(Notices, RainAndSnowPass) {
    Notices test;
    // Weather adds one child to the screen: there after 8 seconds, gone after 12.
    const int count = test.screen.count();
    for (const char* weather : {"0", "1"}) {
        ui::FlashText::play("weatherReport", weather);
        test.frames(8 * 24);
        EXPECT_EQ(test.screen.count(), count + 1) << weather;
        test.frames(4 * 24);
        EXPECT_EQ(test.screen.count(), count) << weather;
    }
}

TEST(Notices, WeatherIsToldOnce) {
    Notices test;
    auto shown = [&] { return test::textsIn(test.screen.at(test.screen.count() - 1)); };
    ui::FlashText::play("weatherReport", "0");
    test.frames(10);
    const std::string rain = shown();
    const int count = test.screen.count();
    ui::FlashText::play("weatherReport", "3");
    test.frames(10);
    // The new weather takes the place of the old: the text differs while the number of children
    // stays.
    EXPECT_NE(shown(), rain);
    EXPECT_EQ(test.screen.count(), count);
    test.frames(70);
    // The count was taken with one weather showing, so one fewer means that none is left.
    EXPECT_EQ(test.screen.count(), count - 1);
    // What has no prompt of its own only ends the one before it.
    ui::FlashText::play("weatherReport", "3");
    ui::FlashText::play("weatherReport", "9");
    EXPECT_EQ(test.screen.count(), count - 1);
}
