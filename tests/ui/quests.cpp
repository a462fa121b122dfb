/*
 * Plays through the quest tracker on the main screen, the quest log and the details beside it,
 * against a practice server whose quest list the tests control. The fixture answers each request
 * for quests from its own list and notes which tab was asked for, so a test can check both what is
 * shown and what was requested. Taps on rows and buttons end up as commands, which the tests
 * compare. Lists for the tracker are sent by the server without a request.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "ui/main/MainUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TaskDetailsUI.h"
#include "ui/main/TaskUI.h"

using namespace stage;
using core::CsKeys;
using ui::MainUI;
using ui::TaskDetailsUI;
using ui::TaskUI;

namespace {

// As the base, Play is set up before the members, so the windows are fetched only once its world
// stands. The members in turn are ready before the constructor's body fills the list.
struct Quests : test::Play {
    explicit Quests(int width = 1280, int height = 720) : Play(width, height) {
        // In place of the practice world's own quests.
        servers->replace(CsKeys::QCMD_MY_TASKS,
                         [this](practice::Session& session, practice::Role&, core::Packet& request) {
                             // The tab is noted even when the request is then refused, so tabs
                             // counts requests and not answers.
                             tabs.push_back(request.readUnsignedByte());
                             if (refused) return session.result(CsKeys::QCMD_MY_TASKS, 1, "请稍后再试");
                             session.sendJson(CsKeys::ACMD_MY_TASKS, makeRecord({{"ts", tasks}}));
                         });
        auto add = [&](const char* id, const char* name, const char* text, const Value& rewards = {}) {
            tasks->add(makeRecord(
                {{"id", id}, {"na", name}, {"cmt", text}, {"sta", "[COLOR=#00FF00]进行中[/COLOR]"}, {"rwd", rewards}}));
        };
        auto rewards = make<List>();
        // Seven rewards with the counts 1 to 7, one more than the details have room for. The
        // differing counts show which of them is left out.
        for (int i = 0; i < 7; ++i) rewards->add(makeRecord({{"i", "i31"}, {"c", i + 1}}));
        // The link gives the button in the details a target, and the loose <b> at the end has to
        // come out as plain text.
        add("t1", "初到清溪", "去找[URL=event:talk r1]村长[/URL]，他有话说 <b>");
        add("t2", "药娘的竹笋", "替药娘采五根竹笋。", rewards);
        frames(25);
    }
    Container* contents(ui::Screen& window) { return static_cast<Container*>(window.contentPane()->at(0)); }
    void track(std::initializer_list<const char*> texts) {
        auto list = make<List>();
        for (const char* text : texts) list->add(makeRecord({{"tp", 1}, {"cmt", text}}));
        // An entry of another type follows the given ones each time. The tracker must leave it
        // out, so the row counts in the tests do not include it.
        list->add(makeRecord({{"tp", 2}, {"cmt", "别的"}}));
        session().sendJson(CsKeys::ACMD_TASKS_TRACK, makeRecord({{"ts", list}}));
        settle();
    }
    // The index counts the rows of the tracker as shown, with the row for more quests after the
    // last quest.
    void tapRow(int index) {
        tap(screen.iTaskBox->iListView->getItem(index));
        frames(2);
    }
    Ref<List> tasks = make<List>();
    std::vector<int> tabs;
    // Read anew at each request, so a test can set it in the middle and have the next request
    // fail.
    bool refused = false;
    MainUI& screen = MainUI::inst();
    TaskUI& log = TaskUI::inst();
    TaskDetailsUI& details = TaskDetailsUI::inst();
};

struct QuestClasses : testing::TestWithParam<std::pair<int, int>> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(All, QuestClasses,
                         testing::Values(std::pair(1280, 720), std::pair(960, 640), std::pair(960, 540),
                                         std::pair(800, 480), std::pair(480, 320)),
                         [](const auto& info) {
                             // Names of tests may hold only letters, digits and underscores, hence
                             // 1280x720 with a plain x between the numbers.
                             return std::to_string(info.param.first) + "x" + std::to_string(info.param.second);
                         });

TEST_P(QuestClasses, ShowLogAndDetailsSideBySide) {
    const auto [width, height] = GetParam();
    Quests test(width, height);
    test.track({"[初到清溪] 找[URL=event:talk r1]村长[/URL]", "采竹笋 2/5"});
    test.save("tracker-" + std::to_string(width) + "x" + std::to_string(height));
    // Opened by the quest's name here, while another test opens the same quest by its id, t2. Both
    // have to lead to it.
    test.log.open("药娘的竹笋");
    test.settle();
    test.frames(20);
    test.save("quests-" + std::to_string(width) + "x" + std::to_string(height));
    const Rect all{0, 0, double(width), double(height)};
    for (ui::Screen* window : std::initializer_list<ui::Screen*>{&test.log, &test.details}) {
        const Rect place = test.contents(*window)->boundsIn(&test.stage);
        // A rectangle equals its intersection with the screen only if it lies wholly inside, so
        // any part beyond an edge fails.
        EXPECT_EQ(place.intersection(all), place);
    }
    test.tap(test.contents(test.details)->need<DisplayObject>("btnGo"));
}

TEST(Quests, TrackerLeadsOn) {
    Quests test;
    auto* list = test.screen.iTaskBox->iListView.get();
    test.track({});
    // Even with no quest to track, the row that leads to more quests is there, and the entry of
    // the other type is not.
    EXPECT_EQ(test::textsIn(list), "更多任务>>");
    test.track({"一 [URL=event:talk r1]甲[/URL] [URL=event:go s2]乙[/URL]", "二 [URL=event:talk r2]甲[/URL]", "三"});
    // Three quests and the row for more.
    EXPECT_EQ(list->itemCount(), 4);
    // Row 0 has two links, and the last one, go s2, is followed. Row 1 gives talk r2. Row 2 has no
    // link and adds no command.
    test.tapRow(0);
    test.tapRow(1);
    test.tapRow(2);
    // Nothing covers who is talking.
    ui::TalkUI::inst().setContent(makeRecord({{"tp", 1}, {"ws", makeList({makeRecord({{"cmt", "听我说。"}})})}}));
    // While someone talks, neither a row nor the button may do anything. The comparison below
    // would show an extra command from either.
    test.tapRow(0);
    test.tap(test.screen.iPanel->need<DisplayObject>("mcTasks.mcMaxz.btnTaskZhu"));
    ui::TalkUI::inst().hide();
    EXPECT_EQ(test.commands, (std::vector<std::string>{"go s2", "talk r2"}));

    // A new list leaves the player where he was reading.
    test.drag({60, 290}, {60, 180});
    test.frames(40);
    const double place = list->scrollPane()->yPerc();
    EXPECT_GT(place, 0);
    test.track({"一", "二", "三"});
    EXPECT_NEAR(list->scrollPane()->yPerc(), place, 1);
    // The row after the three quests leads to more of them, by a command of its own and not by a
    // link.
    test.tapRow(3);
    EXPECT_EQ(test.commands.back(), "7");

    test.tap(test.screen.iPanel->need<DisplayObject>("mcTasks.mcMaxz.btnMinz"));
    // Folded away, the list is off the stage altogether and not merely hidden.
    EXPECT_FALSE(list->stage());
    test.tap(test.screen.iPanel->need<DisplayObject>("mcTasks.mcMinz"));
    // The panel takes some frames to slide back in, so its place is read only after they have
    // passed.
    test.frames(25);
    EXPECT_EQ(test.screen.iPanel->need<DisplayObject>("mcTasks.mcMaxz")->x(), 0);
}

TEST(Quests, LogShowsWhatWasAskedFor) {
    Quests test;
    auto text = [&] { return test::textsIn(&test.details); };
    test.log.open("t2");
    test.settle();
    EXPECT_EQ(test.tabs, std::vector<int>{0});
    EXPECT_NE(text().find("替药娘采五根竹笋。"), std::string::npos) << text();
    // The counts of the rewards stand on lines of their own: 6 is the last that fits, and 7 must
    // be missing.
    EXPECT_NE(text().find("\n6"), std::string::npos);
    EXPECT_EQ(text().find("\n7"), std::string::npos);  // there is room for six rewards

    // What the server sends by itself counts, too.
    test.session().sendJson(CsKeys::ACMD_MY_TASKS, makeRecord({{"ts", test.tasks}}));
    test.settle();
    EXPECT_NE(text().find("替药娘采五根竹笋。"), std::string::npos);

    // The list is found as the last child of the log's contents. The cast relies on that order, so
    // anything added after it there would break this test.
    auto* list = static_cast<coe::ListView*>(test.contents(test.log)->at(test.contents(test.log)->count() - 1));
    test.tap(list->getItem(0));
    test.frames(15);
    EXPECT_NE(text().find("<b>"), std::string::npos) << text();
    test.tap(test.contents(test.details)->need<DisplayObject>("btnGo"));
    // The button follows the link in the text of the first quest, and both windows close so that
    // the talk can be seen.
    EXPECT_EQ(test.commands.back(), "talk r1");
    EXPECT_FALSE(test.log.isShowing() || test.details.isShowing());
}

TEST(Quests, RiddlesAreForTheExperienced) {
    Quests test;
    auto tab = [&](const char* name) {
        test.tap(static_cast<Container*>(test.log.at(test.log.count() - 1))->need<DisplayObject>(name));
        test.settle();
    };
    // One level short of the 30 that riddles need. The tab then shows a notice in place of a list
    // and sends no request, so tabs still holds just the first one.
    mv::Player::inst().data()->set("lvl", 29);
    test.log.open("");
    test.settle();
    tab("tabMiti");
    EXPECT_NE(test::textsIn(&test.log).find("30级开启谜题任务"), std::string::npos);
    EXPECT_EQ(test.tabs, std::vector<int>{0});
    mv::Player::inst().data()->set("lvl", 30);
    tab("tabMiti");
    EXPECT_EQ(test.tabs, (std::vector<int>{0, 1}));

    test.refused = true;
    tab("tabMain");
    EXPECT_EQ(test.said, std::vector<std::string>{"请稍后再试"});
    // A refusal must also end the waiting, or the log would stay blocked after the message.
    EXPECT_FALSE(test.log.modalWaiting());
}

TEST(Quests, LateListsOpenNothing) {
    Quests test;
    test.log.open("");
    test.settle();
    // Set only once the first list is in, so the delay holds back the answer to update and not the
    // one to open.
    test.session().faults.delay = 500;
    test.log.update();
    test.log.hide();
    test.frames(15);
    EXPECT_FALSE(test.details.isShowing());
    // 600 is beyond the delay of 500, so the list reaches a log that is already closed. It must
    // not bring the details back.
    test.advance(600);
    test.settle();
    EXPECT_FALSE(test.details.isShowing());
}
