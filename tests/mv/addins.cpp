/*
 * Checks what hangs on figures of the world: the health bar, the signs for team and task, and the
 * speech bubble. The bar and the signs are made alone and asked directly, while the bubbles need
 * the running journey, whose frames lay them out and whose clock ends them.
 */
#include <gtest/gtest.h>

#include "coe/IHtmlObjectFactory.h"
#include "game/world/addin/Label.h"
#include "mv/addin/HpBarImpl.h"
#include "mv/addin/SignContainerImpl.h"
#include "mv/addin/SpeakWin.h"
#include "mv/thing/Critter.h"
#include "stage/display/Clip.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using mv::Critter;

namespace {

struct AddinsTest : testing::Test {
    Journey journey;
    Critter& chief() { return static_cast<Critter&>(*journey.world().findThing("r1@1")); }
};

}  // namespace

TEST_F(AddinsTest, theHealthBarShowsTheShareThatIsLeft) {
    auto bar = make<mv::HpBarImpl>();
    bar->iOwner = &chief();
    // The clip runs from frame 1, full, to frame 50, empty: half the health gives 25. A maximum of
    // 0 and health above the maximum both show as full.
    const std::tuple<int, int, int> cases[] = {{0, 100, 50}, {100, 100, 1}, {50, 100, 25}, {7, 0, 1}, {130, 100, 1}};
    for (auto [health, most, frame] : cases) {
        chief().data()->set("hp", health);
        chief().data()->set("max_hp", most);
        bar->update();
        EXPECT_EQ(dynamic_cast<Clip&>(*bar->at(0)).currentFrame(), frame) << health << " of " << most;
    }
}

TEST_F(AddinsTest, signsOfANameTakeEachOthersPlaces) {
    auto signs = make<mv::SignContainerImpl>();
    signs->addTeam("t1");
    signs->addTask(3);
    const DisplayObject* third = signs->find("task");
    signs->addTask(1);
    signs->addTeam("t2");
    // One sign for the team and one for the task, though each was added twice.
    EXPECT_EQ(signs->count(), 2);
    EXPECT_NE(signs->find("task"), third);
    signs->addTask(99);  // nobody has drawn it
    EXPECT_TRUE(signs->find("task"));
}

TEST_F(AddinsTest, ofManyWordsAtOnceOnlyTheLastAreLaidOut) {
    struct Pictures : coe::IHtmlObjectFactory {
        Ref<DisplayObject> createObject(const coe::HtmlText::Image& info) override {
            made.push_back(info.src);
            return make<Sprite>();
        }
        void freeObject(const coe::HtmlText::Image&, const Ref<DisplayObject>&) override {}
        std::vector<std::string> made;
    };
    auto pictures = make<Pictures>();
    mv::SpeakWin::addObjectFactory(pictures);
    // All are said before a frame passes. Layout waits for the frame, and pictures are asked for
    // only then, so 999 texts never cost anything.
    for (int i = 1; i <= 1000; ++i) journey.me().speak("<img src='" + std::to_string(i) + "'/>");
    journey.frames(3);
    EXPECT_EQ(pictures->made, std::vector<std::string>{"1000"});
}

TEST_F(AddinsTest, whoSpeaksHasOneBubbleForItsTime) {
    Critter& hero = journey.me();
    auto bubble = [&] { return hero.data()->get("speakwin_inst").as<mv::SpeakWin>(); };
    // The bubble is placed by the label, so the figure has to be complete first.
    journey.until([&] { return hero.ready(); });
    hero.speak("过了石桥往东，就是云竹海。夜里莫要<font color='#ffff00'>独自</font>进竹林。", 3);
    const mv::SpeakWin* first = bubble();
    ASSERT_TRUE(first);
    journey.frames();
    EXPECT_TRUE(first->isInside(&hero));
    EXPECT_NEAR(first->y() + first->height(), hero.label()->y() - 5, 1);
    journey.advance(1000);
    journey.save("speech");
    journey.advance(1000);
    // Two of the three seconds are over. The same bubble takes the new words and its time starts
    // afresh, so it is there after 2900 ms more and gone after 3100.
    hero.speak("慢走。", 3);
    EXPECT_EQ(bubble(), first);
    journey.advance(2900);
    EXPECT_TRUE(bubble());
    journey.advance(200);
    EXPECT_FALSE(bubble());
    EXPECT_FALSE(first->parent());

    // Keeps the record alive beyond its owner, to see that disposing of the speaker also removes
    // the bubble's entry.
    Ref<Record> record = chief().data();
    chief().speak("咦？", 3);
    chief().dispose();
    EXPECT_FALSE(record->has("speakwin_inst"));
}
