/*
 * Plays the window of ring quests against a practice server and compares what is then seen, said,
 * paid or sent. Some tests let the server answer by its own rules and follow a quest from
 * accepting to the reward. Others replace its handlers, so that requests are only counted or
 * recorded while boards are pushed by hand. Rings, the fixture, keeps both the count and the
 * recorded frames, and its handlers write into it as requests come in.
 */
#include <gtest/gtest.h>

#include "coe/ListView.h"
#include "coe/RichTextArea.h"
#include "coe/WindowManager.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "tooltip/TipWindow.h"
#include "ui/paohuan/PaoHuanUI.h"

using namespace stage;
using core::CsKeys;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::PaoHuanUI;

namespace {

struct Rings : test::Play, test::Resources {
    using Play::Play;

    bool shows(const std::string& words) { return test::textsIn(&window).find(words) != std::string::npos; }
    std::string text(const char* name) { return static_cast<TextField*>(test::seenIn(window, name))->text(); }
    // The first of the buttons with that name; the last rows are out of view.
    void pressFirst(const char* name) {
        // Goes depth first in child order and compares a child before looking inside it, so the
        // button of the topmost row wins. It is a std::function because the lambda has to call
        // itself.
        std::function<DisplayObject*(Container&)> find = [&](Container& in) -> DisplayObject* {
            for (int i = 0; i < in.count(); ++i) {
                if (in.at(i)->name() == name) return in.at(i);
                auto* inner = dynamic_cast<Container*>(in.at(i));
                if (DisplayObject* found = inner ? find(*inner) : nullptr) return found;
            }
            return nullptr;
        };
        tap(find(window));
        settle();
    }
    void sendBoard(const std::vector<Value>& quests) {
        auto tasks = make<List>();
        for (const Value& quest : quests) tasks->add(quest);
        // The 7 in rtc is what the title shows afterwards, as in 今日跑环(7/20).
        session().sendJson(CsKeys::ACMD_MY_RTS, makeRecord({{"tasks", tasks}, {"rtc", 7}, {"rtc10", "i31:10"}}));
        settle();
    }
    void answerNothing() {
        // Counts the request and sends no answer, so that the boards a test sees are those it
        // pushes with sendBoard.
        servers->replace(CsKeys::QCMD_MY_RTS, [this](Session&, Role&, Packet&) { ++asked; });
    }
    void record(int command) {
        // Keeps the whole frame as hex and then refuses. A refusal leads to no new request for the
        // board, which lets a test check that asked stays 0.
        servers->replace(command, [this, command](Session& session, Role&, Packet&) {
            sent.push_back(test::hex(session.frame));
            session.result(command, 1, "不行");
        });
    }
    PaoHuanUI& window = PaoHuanUI::inst();
    int asked = 0;
    std::vector<std::string> sent;
};

}  // namespace

// A person offers them, and one pays for a new set, accepts, and finishes.
TEST(RingQuests, AreRunFromAcceptingToTheReward) {
    Rings test;
    EXPECT_EQ(test.servers->personFor(test.role(), "r12@1")["ops"][0]["id"].str(), "rings");
    test.servers->operations["rings"](test.session(), test.role(), {});
    ASSERT_TRUE(test.until([&] { return test.window.isShowing(); }));
    test.settle();
    test.save("ring-quests");
    EXPECT_TRUE(test.shows("今日跑环(0/20)"));
    // The button to finish for a price is there only once a quest has been accepted.
    EXPECT_FALSE(test::seenIn(test.window, "btnOver"));
    const auto money = [&] { return practice::balanceOf(test.role(), practice::Currency::money); };
    const double before = money();
    test.press("btnRefresh");
    EXPECT_EQ(money(), before - 50);

    test.pressFirst("btnGetdata");
    EXPECT_EQ(test.said.back(), "已接受");
    test.save("ring-quests-accepted");
    // The same button now asks to finish, and the server turns it down because nothing has been
    // done yet.
    test.pressFirst("btnGetdata");
    EXPECT_EQ(test.said.back(), "还没有办妥，点击描述里的名字可前往");
    test.pressFirst("btnOver");
    EXPECT_EQ(test.said.back(), "花去2仙币，这一环完成了，获得240经验、160银两、40仙气");
    EXPECT_TRUE(test.shows("今日跑环(1/20)"));
}

TEST(RingQuests, CountWhatIsDone) {
    Rings test;
    test.open(test.window);
    test.pressFirst("btnGetdata");
    const List& tasks = *test.role().state->record("rings")->list("tasks");
    const auto accepted = std::ranges::find_if(tasks, [](const Value& one) { return one["flag"].truthy(); });
    ASSERT_NE(accepted, tasks.end());
    const Value task = *accepted;
    // A quest wants either npcs or items. The key of the first entry is what is wanted and its
    // value how many, so {"r18": 3} means three deeds told to the server; items go into the bag
    // instead.
    const bool kills = task["npcs"].record();
    const Record::Entry wanted = *(kills ? task["npcs"] : task["items"]).record()->begin();
    const std::string what(wanted.key.view());
    for (int i = 0; i < wanted.value.integer(); ++i)
        if (kills)
            test.servers->tell("u1", practice::World::Deed::kills, what);
        else
            practice::giveItems(test.role(), what, 1);
    test.window.update();
    test.settle();
    // Done and wanted are equal by now, so a quest for 3 shows (3/3).
    const std::string all = wanted.value.str();
    EXPECT_TRUE(test.shows("(" + all + "/" + all + ")"));
    test.pressFirst("btnGetdata");
    EXPECT_TRUE(test.said.back().starts_with("这一环完成了，获得")) << test.said.back();
}

TEST(RingQuests, OpenWhenTheServerSendsThemUnasked) {
    Rings test;
    test.answerNothing();
    // The name mixes two kinds of markup: [B] is taken as formatting and vanishes from the text,
    // while <b> is shown as it stands. With the 3 from npcs this gives <b>打虎(0/3).
    const Value quest =
        makeRecord({{"id", "q"}, {"tp", 1}, {"star", 4}, {"na", "<b>[B]打虎[/B]"}, {"npcs", makeRecord({{"r18", 3}})}});
    test.sendBoard({quest});
    EXPECT_TRUE(test.window.isShowing());
    EXPECT_EQ(test.asked, 1);
    EXPECT_FALSE(test.shows("打虎")) << "it is asked for first";
    // The first of these answers the request the window made on opening; the second comes unasked
    // while it is showing. There is still one row afterwards, since a board replaces the last one
    // and is not added to it.
    test.sendBoard({quest});
    test.sendBoard({quest});
    EXPECT_TRUE(test.shows("<b>打虎(0/3)"));
    EXPECT_TRUE(test.shows("今日跑环(7/20)"));
    EXPECT_TRUE(test::seenIn(test.window, "r0"));
    EXPECT_FALSE(test::seenIn(test.window, "r1"));

    // This request stays open when the window is hidden. The next board counts as its answer and
    // opens nothing; the one after that is unasked again and does open the window.
    test.window.update();
    test.window.hide();
    test.sendBoard({quest});
    EXPECT_FALSE(test.window.isShowing()) << "an answer to a board that was closed";
    test.sendBoard({quest});
    EXPECT_TRUE(test.window.isShowing());
}

TEST(RingQuests, AskAsTheirButtonsSay) {
    Rings test;
    for (int command : {CsKeys::QCMD_ACCEPT_RT, CsKeys::QCMD_FINISH_RT, CsKeys::QCMD_REFRESH_RT}) test.record(command);
    test.open(test.window);
    // Replaced only after the window has opened, so that asked leaves out the request made by
    // opening.
    test.answerNothing();
    test.sendBoard({makeRecord({{"id", "q"}})});
    test.pressFirst("btnGetdata");
    test.sendBoard({makeRecord({{"id", "q"}, {"flag", true}})});
    test.pressFirst("btnGetdata");
    test.pressFirst("btnOver");
    test.press("btnRefresh");
    // Two bytes for the length of the whole frame, two for the command, then the id with its own
    // length: 01 71 is "q". The last byte of a finish tells the buttons apart, 01 for btnGetdata
    // and 00 for btnOver.
    EXPECT_EQ(test.sent, (std::vector<std::string>{"00 06 00 D9 01 71", "00 07 00 DA 01 71 01", "00 07 00 DA 01 71 00",
                                                   "00 04 00 DB"}));
    EXPECT_EQ(test.asked, 0) << "refused, the board stays as it was";
    EXPECT_FALSE(test.window.modalWaiting());
}

TEST(RingQuests, FitSmallScreens) {
    Rings test(480, 320);
    test.open(test.window);
    test.pressFirst("btnGetdata");
    test.save("ring-quests-480x320");
    EXPECT_TRUE(test.shows("今日跑环"));

    const auto* pane = test::firstIn<coe::ListView>(test.window)->scrollPane();
    const Rect words = test::firstIn<coe::RichTextArea>(test.window)->boundsIn(&test.stage);
    // A drag of 60 pixels upwards that starts on the text, which must not keep the gesture from
    // the list.
    test.drag({words.x + 20, words.y + 20}, {words.x + 20, words.y - 40});
    EXPECT_GT(pane->yPerc(), 10) << "by the words of a quest";
    test.advance(1000);
    // Measured only now, because the scrolling has moved the rows.
    const Rect count = test::controlIn(test.window, "x0")->boundsIn(&test.stage);
    test.tap(count.x + count.width / 2, count.y + count.height / 2);
    EXPECT_TRUE(test::firstIn<tooltip::TipWindow>(coe::WindowManager::inst())) << "what a reward is";
    test.tap(test::seenIn(test.window, "btnClose"));
    EXPECT_FALSE(test.window.parent()) << "it goes at once, also from the edge";
}
