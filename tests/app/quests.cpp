/*
 * Drives quests from the server's side and reads their effect on the client's. Deeds and reports
 * go straight to the practice server, and the texts shown in the tracker, a box, the log or on the
 * stage tell what came of them. Tests may also write quests and choices into the role's state, in
 * place of playing up to them. Waiting for a tracker line between two reports keeps the steps in
 * order.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "mv/World.h"
#include "practice/server/Bag.h"
#include "support/Seen.h"
#include "support/StartedGame.h"
#include "ui/main/MainUI.h"
#include "ui/main/MessageBox.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TaskDetailsUI.h"
#include "ui/main/TaskUI.h"

using namespace stage;
using Deed = practice::World::Deed;

namespace {

struct QuestChain : testing::Test {
    test::StartedGame play;

    void SetUp() override { ASSERT_TRUE(play.enter()); }
    practice::Role& role() { return play.servers->roles[0]; }
    // Looks for the text anywhere in the tracker's list and lets the game run until it is there;
    // false when the limit passes first.
    bool tracks(const std::string& text) {
        return play.until([&] {
            return test::textsIn(ui::MainUI::inst().iTaskBox->iListView.get()).find(text) != std::string::npos;
        });
    }
    void does(Deed deed, const char* what, int times = 1) {
        for (int i = 0; i < times; ++i) play.servers->tell(role().id, deed, what);
    }
    void report(const char* quest) {
        // Calls the server's "quest" operation directly, with no dialogue in between. The role
        // needs an open session, as the result of sessionOf is dereferenced at once.
        play.servers->operations["quest"](*play.servers->sessionOf(role().id), role(), {"arg", quest});
    }
};

}  // namespace

// How a newcomer begins. The whole way is in tests/practice/journey.cpp.
TEST_F(QuestChain, LeadsFromOneToTheNext) {
    ASSERT_TRUE(tracks("去见村长"));
    report("t2");  // not open yet
    report("t1");
    ASSERT_TRUE(tracks("赶走赤尾狐 0/2"));
    play.frames(30);
    play.save("quests-tracked");

    // A kill of another kind comes first; the two of r101 after it fill the count of 0/2.
    does(Deed::kills, "r102");
    does(Deed::kills, "r101", 2);
    ASSERT_TRUE(tracks("回复村长"));
    report("t2");
    ASSERT_TRUE(tracks("拿起新兵器"));
    does(Deed::uses, "i1");  // nobody waits for this one
    ASSERT_TRUE(tracks("看看自己"));

    // The items have to be in the bag as well as told of as picked, since the report of t4 takes
    // them out again.
    practice::giveItems(role(), "i52", 2);
    does(Deed::picks, "i52");
    ASSERT_TRUE(tracks("回复药娘"));
    report("t4");
    EXPECT_FALSE(practice::findItem(role(), "i52"));
    ASSERT_TRUE(tracks("清心露带给铁匠"));
}

TEST_F(QuestChain, TellsWhenSomebodyWaitsElsewhere) {
    const Record& quests = *core::Defs::all->record("quest");
    // Follows "after" back from t21 until a quest has none, and marks each one on the way as done
    // with -1. t21 itself stays unmarked, so it is the one that is open.
    for (std::string done = quests.record("t21")->str("after"); !done.empty(); done = quests.record(done)->str("after"))
        role().state->record("quests")->set(done, -1);
    does(Deed::kills, "r18");
    EXPECT_TRUE(
        play.until([] { return test::textsIn(&ui::MessageBox::inst()).find("已经办妥") != std::string::npos; }));
}

// Once all is done the tracker names what is on today.
TEST_F(QuestChain, EndsWithWhatThereIsToDoToday) {
    for (const practice::Record::Entry& quest : *core::Defs::all->record("quest"))
        role().state->record("quests")->set(quest.key, -1);
    ASSERT_TRUE(play.travel("s2"));
    EXPECT_TRUE(play.until([] {
        const std::string text = test::textsIn(ui::MainUI::inst().iTaskBox->iListView.get());
        // Asks for the start of the text, so an unfinished quest listed above today's line would
        // fail it.
        return text.starts_with("今日：");
    }));
}

// What he decided, the people whom he passes speak of.
TEST_F(QuestChain, GetsAbout) {
    role().state->record("choices")->set("t59", "free");
    EXPECT_TRUE(
        play.until([&] { return test::textsIn(&play.stage).find("溪水涨了三寸") != std::string::npos; }, 30000));
}

// The first fox fell a moment ago and has not returned yet.
TEST_F(QuestChain, LeadsToWhoeverIsLeftOfAKind) {
    report("t1");
    ASSERT_TRUE(tracks("赶走赤尾狐 0/2"));
    mv::World& world = mv::World::inst();
    for (const Value& place : *play.servers->land->places("s1")["ns"].list())
        if (place["rid"].view().starts_with("r101@")) {
            // Taken from the client's world alone; the server's land still lists this fox. The
            // break leaves the others of its kind standing for the hero to find.
            world.removeThing(world.findThing(place["rid"].str()));
            break;
        }
    // An open dialogue or info window could take the tap that is meant for the tracker.
    ui::TalkUI::inst().hide();
    ui::NPCInfoUI::inst().hide();
    play.frames(30);
    const Rect list = ui::MainUI::inst().iTaskBox->iListView->boundsIn(&play.stage);
    play.tap(list.x + list.width / 2, list.y + 15);  // the first quest
    // Read from the server's state, so the tap has to lead to a deed that the server counts for
    // t2.
    EXPECT_TRUE(play.until([&] { return role().state->record("quests")->integer("t2") > 0; }, 40000));
}

TEST_F(QuestChain, IsInTheLog) {
    ASSERT_TRUE(tracks("去见村长"));
    play.game->doFunction(7);
    ASSERT_TRUE(play.until([] { return test::textsIn(&ui::TaskDetailsUI::inst()).find("村长") != std::string::npos; }));
    play.frames(30);
    play.save("quests-log");
    EXPECT_NE(test::textsIn(&ui::TaskUI::inst()).find("初到清溪"), std::string::npos);
}
