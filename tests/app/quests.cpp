#include <gtest/gtest.h>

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
    bool tracks(const std::string& text) {
        return play.until([&] {
            return test::textsIn(ui::MainUI::inst().iTaskBox->iListView.get()).find(text) != std::string::npos;
        });
    }
    void does(Deed deed, const char* what, int times = 1) {
        for (int i = 0; i < times; ++i) play.servers->tell(role().id, deed, what);
    }
    void report(const char* quest) {
        play.servers->operations["quest"](*play.servers->sessionOf(role().id), role(), {"arg", quest});
    }
};

}  // namespace

// What a newcomer goes through, from the first word to the tiger's tooth.
TEST_F(QuestChain, LeadsFromOneToTheNext) {
    ASSERT_TRUE(tracks("初到清溪：找村长谈谈"));
    report("t2");  // not open yet
    report("t1");
    ASSERT_TRUE(tracks("偷鸡的狐狸：击败赤尾狐 0/2"));
    EXPECT_TRUE(tracks("青竹笋 0/2"));
    play.frames(30);
    play.save("quests-tracked");

    does(Deed::kills, "r102");
    does(Deed::kills, "r101", 2);
    ASSERT_TRUE(tracks("偷鸡的狐狸：找村长谈谈"));
    // Whoever has nothing else to do is told so: the village head has finished talking.
    ui::TalkUI::inst().hide();
    EXPECT_TRUE(
        play.until([] { return test::textsIn(&ui::MessageBox::inst()).find("已经办妥") != std::string::npos; }));
    report("t2");
    ASSERT_TRUE(tracks("云竹海：前往云竹海"));

    practice::giveItems(role(), "i51", 2);
    does(Deed::picks, "i51");
    ASSERT_TRUE(tracks("药娘的竹笋：找药娘谈谈"));
    report("t3");
    EXPECT_FALSE(practice::findItem(role(), "i51"));
    ASSERT_TRUE(tracks("把清心露交给铁匠"));
    report("t4");
    ASSERT_TRUE(tracks("服用回春丹"));
    does(Deed::uses, "i31");
    ASSERT_TRUE(tracks("有备无患：找药娘谈谈"));
    report("t6");

    ASSERT_TRUE(play.travel("s2"));
    ASSERT_TRUE(tracks("云竹海：找土地公谈谈"));
    report("t5");
    does(Deed::kills, "r18");
    ASSERT_TRUE(tracks("白额虎王：找土地公谈谈"));
    report("t7");
    ASSERT_TRUE(tracks("把虎王之牙交给村长"));
    report("t8");
    EXPECT_TRUE(play.until([] { return test::textsIn(ui::MainUI::inst().iTaskBox->iListView.get()) == "更多任务>>"; }));
}

// The first fox fell a moment ago and has not returned yet.
TEST_F(QuestChain, LeadsToWhoeverIsLeftOfAKind) {
    report("t1");
    ASSERT_TRUE(tracks("击败赤尾狐 0/2"));
    mv::World& world = mv::World::inst();
    for (const Value& place : *play.servers->land->places("s1")["ns"].list())
        if (place["rid"].view().starts_with("r101@")) {
            world.removeThing(world.findThing(place["rid"].str()));
            break;
        }
    ui::TalkUI::inst().hide();
    ui::NPCInfoUI::inst().hide();
    play.frames(30);
    const Rect list = ui::MainUI::inst().iTaskBox->iListView->boundsIn(&play.stage);
    play.tap(list.x + list.width / 2, list.y + 15);  // the first quest
    EXPECT_TRUE(play.until([&] { return role().state->record("quests")->integer("t2") > 0; }, 40000));
}

TEST_F(QuestChain, IsInTheLog) {
    ASSERT_TRUE(tracks("初到清溪"));
    play.game->doFunction(7);
    ASSERT_TRUE(play.until([] { return test::textsIn(&ui::TaskDetailsUI::inst()).find("村长") != std::string::npos; }));
    play.frames(30);
    play.save("quests-log");
    EXPECT_NE(test::textsIn(&ui::TaskUI::inst()).find("初到清溪"), std::string::npos);
}
