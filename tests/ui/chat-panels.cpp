/*
 * Drives the chat panels of the main screen, the large one that opens and the small one that comes
 * and goes by itself. Lines enter in two ways: say() hands them to ChatHandler directly, while
 * typed ones go through the practice server and come back by the ChatPort that the fixture
 * implements. Tests then read the text of either panel, the input row or the menus on top. Layout
 * follows on a later frame, so checks of line counts let a frame pass first.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "core/CsKeys.h"
#include "core/ports/ChatPort.h"
#include "game/Logger.h"
#include "mv/Player.h"
#include "stage/text/TextField.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "ui/main/MainUI.h"
#include "ui/main/SmileyUI.h"
#include "ui/sortboard/SortBoardUI.h"

using namespace stage;
using core::CsKeys;
using ui::ChatHandler;
using ui::ChatLines;
using ui::MainUI;

namespace {

// Play supplies the stage and the server, and as a ChatPort the fixture receives what the server
// sends and passes it on to ChatHandler.
struct Chat : test::Play, core::ChatPort {
    explicit Chat(int width = 1280, int height = 720) : Play(width, height) {
        // The same id as to_id in say(), so private lines made there are addressed to this player.
        mv::Player::inst().data()->set("id", "u1");
        ChatPort::set(this);
        frames(20);
    }
    // The port holds a plain pointer to this object, which must be withdrawn before the fixture is
    // gone.
    ~Chat() { ChatPort::set(nullptr); }
    void addChatMsg(const Ref<Record>& message) override { ChatHandler::inst().addChatMsg(message); }
    template <class T = DisplayObject>
    T* part(std::string_view name) {
        return screen.iPanel->need<T>("mcChatMax." + std::string(name));
    }
    // Finds the lines by type among the direct children of the panel and takes the first. It
    // throws when there are none, so callers may use the result unchecked.
    ChatLines* lines(const char* panel) {
        auto* all = screen.iPanel->need<Container>(panel);
        for (int i = 0; i < all->count(); ++i)
            if (auto* found = dynamic_cast<ChatLines*>(all->at(i))) return found;
        throw Error("no lines");
    }
    std::string large() { return lines("mcChatMax")->textField()->text(); }
    std::string small() { return lines("mcChatMicro")->textField()->text(); }
    // Hides the open() of Play, which takes a window; a test that needs that one has to name it in
    // full. The ten frames give the panel time to move in.
    void open() {
        tap(screen.iPanel->need<DisplayObject>("btnChat"));
        frames(10);
    }
    // Delivers a line as if it had just arrived, without the server. By default it comes from u2,
    // somebody other than the player.
    void say(int channel, const std::string& text, const std::string& id = "u2", const std::string& name = "云儿",
             bool silent = false) {
        ChatHandler::inst().addChatMsg(makeRecord({{"type", channel},
                                                   {"from_id", id},
                                                   {"from_name", name},
                                                   {"to_id", "u1"},
                                                   {"to_name", "小龙"},
                                                   {"silent", silent},
                                                   {"msg", text}}));
    }
    TextField* input() { return part<TextField>("mcControls.input"); }
    MainUI& screen = MainUI::inst();
};

// Carries only the size. Chat needs it in its constructor, so the test builds its own Chat from
// the parameter.
struct ChatClasses : testing::TestWithParam<std::pair<int, int>> {};

}  // namespace

// Tests are named by width alone, and so are the saved pictures. Widths must therefore stay
// distinct, as gtest does not accept two parameters of one name; heights may repeat, as 720 does.
INSTANTIATE_TEST_SUITE_P(All, ChatClasses,
                         testing::Values(std::pair(1280, 720), std::pair(1080, 720), std::pair(960, 640),
                                         std::pair(800, 480), std::pair(480, 320)),
                         [](const auto& info) { return std::to_string(info.param.first); });

TEST_P(ChatClasses, ShowsAllOfThePanels) {
    const auto [width, height] = GetParam();
    Chat test(width, height);
    test.say(ChatHandler::WORLD, "有人一起去竹海吗？/xin 我在石桥边等你们，来的时候带几颗回春丹。");
    test.say(ChatHandler::CLAN, "今晚帮派集会，别迟到", "u3", "V3#剑客");
    test.say(ChatHandler::PRIVATE, "在吗？");
    test.frames(20);
    const Rect all{0, 0, double(width), double(height)};
    const Rect micro = test.screen.iPanel->need<DisplayObject>("mcChatMicro")->boundsIn(&test.stage);
    // A rectangle equals its intersection with the screen only if it lies wholly inside, so a
    // panel that sticks out by any amount fails.
    EXPECT_EQ(micro.intersection(all), micro);
    test.save("chat-micro-" + std::to_string(width));

    test.open();
    test.save("chat-open-" + std::to_string(width));
    test.tap(test.part("mcControls.btnSmily"));
    test.frames(2);
    test.save("chat-max-" + std::to_string(width));
    for (const char* part : {"mcBg", "btnClose", "mcControls"}) {
        const Rect place = test.part(part)->boundsIn(&test.stage);
        EXPECT_EQ(place.intersection(all), place) << part;
    }
}

TEST(ChatPanels, WhatIsSaidGoesOutAndComesBack) {
    Chat test;
    test.open();
    test.tap(test.input());
    test.type("大家好");
    test.key(key::enter);
    // The text stays in the field until the answer has come, and only then is it cleared. A line
    // that did not get through would thus not be lost.
    EXPECT_EQ(test.input()->text(), "大家好");
    test.settle();
    EXPECT_EQ(test.input()->text(), "");
    EXPECT_NE(test.large().find("小龙说：大家好"), std::string::npos) << test.large();
    EXPECT_NE(test.small().find("大家好"), std::string::npos);

    // An impatient second tap says nothing twice, but the player may.
    const auto heard = [&] { return std::ranges::count(test.servers->lines[0]->heard, int(CsKeys::QCMD_CHAT_MSG)); };
    test.session().faults.delay = 400;
    for (int said : {2, 3}) {
        test.tap(test.input());
        test.type("哈哈");
        for (int taps : {1, 2}) {
            test.tap(test.part("mcControls.btnSend"));
            // The second tap comes 100 after the first, and 200 more pass before the long wait:
            // 300 in all, less than the delay of 400. Both taps thus fall before the answer. The
            // next round sends the same words again, so repeats cannot be told by their text
            // alone.
            test.advance(100 * taps);
        }
        test.advance(900);
        test.settle();
        EXPECT_EQ(heard(), said);
        EXPECT_EQ(test.input()->text(), "");
    }
    test.session().faults.delay = 0;
    test.tap(test.input());

    // Somebody else says what the player has just typed.
    test.type("好");
    // Equal text from u2 must not count as the answer to the player's own line, or the field would
    // be emptied before anything was sent.
    test.say(ChatHandler::WORLD, "好");
    EXPECT_EQ(test.input()->text(), "好");

    // Commands act at once, by button or by enter, and must not turn up as chat. The second one
    // also switches the logger off again, whose state is not part of the fixture.
    test.input()->setText("!openlog");
    test.tap(test.part("mcControls.btnSend"));
    EXPECT_TRUE(game::Logger::opened());
    test.tap(test.input());
    test.input()->setText("!closelog");
    test.key(key::enter);
    EXPECT_FALSE(game::Logger::opened());
    EXPECT_EQ(test.input()->text(), "");
    test.settle();
    EXPECT_EQ(test.large().find("!openlog"), std::string::npos);
}

TEST(ChatPanels, EachTabShowsItsChannelAndSpeaksOnIt) {
    Chat test;
    test.open();
    auto channel = [&] { return test.part<TextField>("mcControls.txtChannel")->text(); };
    test.say(ChatHandler::WORLD, "一");
    // A silent line stays out of the tab that is open now but is kept, and is found below when the
    // system tab is opened.
    test.say(ChatHandler::SYSTEM, "二", "", "", true);
    EXPECT_EQ(test.large(), "〖世界〗云儿说：一\r");

    test.tap(test.part("mcControls.btnChannel"));
    test.frames(1);
    // The menu has just opened, so it is the last window. The cast is unchecked and relies on
    // that.
    auto* menu = static_cast<Container*>(coe::WindowManager::inst().at(coe::WindowManager::inst().count() - 1));
    EXPECT_EQ(test::textsIn(menu), "私聊\n世界\n喇叭\n队伍\n阵营\n帮派");
    // The menu has six rows, so 2.5 sixths of its height is the middle of the third one, 喇叭.
    test.tap(menu->toStage({20, 0}).x, menu->toStage({0, menu->height() * 2.5 / 6}).y);
    EXPECT_EQ(channel(), "喇叭");

    test.tap(test.part("mcTypes.team"));
    EXPECT_EQ(channel(), "队伍");
    test.say(ChatHandler::WORLD, "三");
    EXPECT_EQ(test.large(), "");
    EXPECT_NE(test.small().find("三"), std::string::npos);
    test.tap(test.part("mcTypes.xitong"));
    EXPECT_EQ(test.large(), "〖系统〗二\r");
    // The system tab brings back 喇叭, the channel picked from the menu before the team tab changed
    // it.
    EXPECT_EQ(channel(), "喇叭");
    test.say(ChatHandler::SYSTEM, "四", "", "", true);
    EXPECT_EQ(test.large(), "〖系统〗二\r〖系统〗四\r");
}

TEST(ChatPanels, OldLinesGo) {
    Chat test;
    // Lines end in a carriage return, so counting those counts messages, however often one is
    // wrapped.
    auto count = [](const std::string& text) { return std::count(text.begin(), text.end(), '\r'); };
    for (int i = 0; i < 50; ++i) test.say(ChatHandler::WORLD, "好");
    test.frames(1);
    EXPECT_EQ(count(test.large()), 50);
    // Fifty lines are still kept; the next one makes 51 and cuts the large panel to 48, so more
    // goes than was added.
    test.say(ChatHandler::WORLD, "好");
    test.frames(1);
    EXPECT_EQ(count(test.large()), 48);
    EXPECT_EQ(count(test.small()), 11);
    ChatHandler::inst().addSimpleMsg("慢");
    test.frames(1);
    // With the simple message the 48 lines become 49, and this time only 16 remain.
    EXPECT_EQ(count(test.large()), 16);
    EXPECT_EQ(count(test.small()), 5);
}

// After a while in the background hundreds come at once. To lay out all of them would take seconds.
TEST(ChatPanels, OfVeryManyLinesOnlyTheLastAreLaidOut) {
    Chat test;
    std::string smileys;
    for (int i = 0; i < 40; ++i) smileys += "/xin";
    // The number in front tells the messages apart. The smileys hold no digits, so 399 can only
    // come from the last one.
    for (int i = 0; i < 400; ++i) test.say(ChatHandler::WORLD, std::to_string(i) + smileys);
    // Checked before a frame has passed: even while the lines are pouring in, the field must not
    // have taken in all 400.
    EXPECT_LT(test.lines("mcChatMax")->textField()->numLines(), 200);
    test.frames(1);
    EXPECT_EQ(test.lines("mcChatMax")->textField()->numLines(), 51);
    EXPECT_NE(test.large().find("399"), std::string::npos);
    EXPECT_NE(test.small().find("399"), std::string::npos);
}

TEST(ChatPanels, SmallPanelComesAndGoes) {
    Chat test;
    // The panel counts as seen while some of it overlaps the screen, so one that has moved outside
    // is gone although it still exists.
    auto seen = [&] {
        return !test.screen.iPanel->need<DisplayObject>("mcChatMicro")
                    ->boundsIn(&test.stage)
                    .intersection({0, 0, 1280, 720})
                    .empty();
    };
    EXPECT_FALSE(seen());
    test.say(ChatHandler::WORLD, "一");
    test.frames(150);
    test.say(ChatHandler::WORLD, "二");
    test.frames(150);
    // The first line is 300 frames old but the second only 150, so a new line starts the wait
    // afresh. With 70 more, 220 after the last line, the panel must be gone.
    EXPECT_TRUE(seen());
    test.frames(70);
    EXPECT_FALSE(seen());
    test.say(ChatHandler::WORLD, "三");
    // After hiding, the panel starts empty: the two earlier lines do not come back with the third.
    EXPECT_EQ(test.small(), "〖世界〗云儿说：三\r");
}

TEST(ChatPanels, RepliesArePrivate) {
    Chat test;
    test.say(ChatHandler::PRIVATE, "在吗？", "u2", "云儿");
    test.open();
    test.tap(test.part("btnKeyboard"));  // the row is away
    EXPECT_FALSE(test.screen.iPanel->find("mcChatMax.mcControls"));
    test.frames(5);
    auto* field = test.lines("mcChatMax")->textField();
    // The reply link is the last one of the line and the name is the first, at order 0. Both are
    // tapped in the middle of their rectangles on the stage.
    const Rect reply = *field->getLinkRectByOrder(field->getLinkCount() - 1, &test.stage);
    test.tap(reply.x + reply.width / 2, reply.y + reply.height / 2);
    EXPECT_EQ(test.part<TextField>("mcControls.txtTarget")->text(), "云儿:");
    EXPECT_EQ(test.part<Clip>("mcTypes.siliao")->currentFrame(), 3);

    // Typed without tapping the input first, so the reply link must have brought back the row and
    // given it the focus.
    test.type("在");
    test.key(key::enter);
    test.settle();
    EXPECT_NE(test.large().find("你对云儿说：在"), std::string::npos) << test.large();

    // A name opens the menu, in which officials find more.
    test.frames(5);
    for (bool official : {false, true}) {
        mv::Player::inst().data()->set("nduty", official ? 1 : 0);
        // The place is looked up anew in each round, as the text may have moved since.
        const Rect name = *field->getLinkRectByOrder(0, &test.stage);
        test.tap(name.x + name.width / 2, name.y + name.height / 2);
        test.frames(2);
        auto& windows = coe::WindowManager::inst();
        const std::string entries = test::textsIn(windows.at(windows.count() - 1));
        EXPECT_NE(entries.find("查看资料"), std::string::npos);
        EXPECT_EQ(entries.find("禁言") != std::string::npos, official);
        // A tap beside the menu closes it, so the next round opens one made for the new duty.
        test.tap(600, 300);
    }
}

TEST(ChatPanels, PrivateOnesComeFromUnderTheWindowThatLedThere) {
    Chat test;
    // Named in full because the open() of Chat hides the one of Play.
    test.Play::open(ui::SortBoardUI::inst());
    ChatHandler::inst().startPrivateTalking("u2", "云儿");
    test.frames(12);
    test.tap(test.input());
    EXPECT_EQ(test.part<TextField>("mcControls.txtTarget")->text(), "云儿:");
}

TEST(ChatPanels, SmileysGoWhereTheCaretIs) {
    Chat test;
    test.open();
    test.input()->setText("你好");
    // An empty selection at 1 puts the caret between the two characters. It must move on behind
    // the first smiley, or the second would land in front of it.
    test.input()->select(1, 1);
    test.tap(test.part("mcControls.btnSmily"));
    test.frames(1);
    auto* panel = static_cast<Container*>(ui::SmileyUI::inst().contentPane()->at(0));
    test.tap(panel->need<DisplayObject>("__xin"));
    test.tap(panel->need<DisplayObject>("__kun"));
    EXPECT_EQ(test.input()->text(), "你/xin/kun好");
    // Leaves room for three characters while "/kun" needs four, so the field must stay as it is.
    const std::string almostFull(static_cast<size_t>(test.input()->maxLength()) - 3, 'a');
    test.input()->setText(almostFull);
    test.tap(panel->need<DisplayObject>("__kun"));
    EXPECT_EQ(test.input()->text(), almostFull) << "no part of one is sent";
    test.tap(test.part("mcControls.btnSmily"));
    EXPECT_FALSE(ui::SmileyUI::inst().isShowing());
}

// Closed or open, the panel keeps to the screen that there is now.
TEST(ChatPanels, OutliveANewSize) {
    Chat test;
    auto place = [&] { return test.screen.iPanel->need<DisplayObject>("mcChatMax")->x(); };
    test.open();
    // Distance from the right edge at the old width. With x at 800, say, it would be 480, and
    // after the change to 1920 the opened panel would have to stand at 1440.
    const double fromRight = 1280 - place();
    test.tap(test.part("btnClose"));
    test.frames(10);
    test.stage.resize(1920, 1080);
    // Closed, the panel must lie beyond the new right edge; at its old place it would now be in
    // view.
    EXPECT_GE(place(), 1920);
    test.open();
    EXPECT_EQ(1920 - place(), fromRight);
}
