// Plays in the practice world as a player would.
#include "practice/scene/Scene.h"

#include <gtest/gtest.h>

#include "game/world/AnimationManager.h"
#include "practice/scene/Person.h"
#include "support/Folders.h"
#include "support/TestStage.h"

using namespace practice;

namespace {

struct PracticeScene : testing::Test {
    test::TestStage test;
    Ref<Scene> scene = Scene::open(test::built());

    void SetUp() override { arriveIn("s1"); }
    void arriveIn(const std::string& id) {
        ASSERT_TRUE(test.until([&] { return scene->sceneId() == id && !scene->loadingScene() && scene->me()->ready(); },
                               60000));
    }
    Person& me() { return *scene->me(); }
    void tapCell(Cell cell) {
        Point at = scene->envContainer()->toStage(scene->mainEnv()->pathInfo()->getRealPosition(cell));
        test.tap(at.x, at.y);
    }
};

}  // namespace

TEST_F(PracticeScene, WalksWhereOneTapsAndLeavesByTheExit) {
    // Nobody may stand in the way of the tap.
    for (const auto& thing : scene->things())
        if (thing != scene->me()) thing->setClickable(false);
    Cell goal = me().pathPosition();
    goal.x += 6;
    goal.y += 2;
    tapCell(goal);
    test.frames(2);
    EXPECT_TRUE(me().walking());
    EXPECT_TRUE(test.until([&] { return me().idle(); }));
    EXPECT_EQ(me().pathPosition(), goal);

    me().setPathPosition(scene->findThing("s2")->pathPosition());
    arriveIn("s2");
    // Beside the way back, not in it.
    test.frames(10);
    EXPECT_FALSE(scene->loadingScene());
    EXPECT_LT(me().getDistanceToTarget(scene->findThing("s1")), 30);
}

TEST_F(PracticeScene, BeatsMonstersThatComeBack) {
    scene->enter("s2");
    arriveIn("s2");
    const std::string name = "r101@2";
    Thing* fox = scene->findThing(name);
    me().setPathPosition(fox->pathPosition());
    scene->clickObject(fox);
    EXPECT_TRUE(test.until([&] { return !scene->findThing(name); }, 60000));
    EXPECT_TRUE(test.until([&] { return scene->findThing(name); }, 12000));
}

TEST_F(PracticeScene, LeavesNothingBehindOverSceneChanges) {
    // Between two scenes, when the pictures that nobody shows have been let go.
    AnimationManager::inst().setGcInterval(1);
    auto leftAfter = [&](int changes) {
        for (int i = 0; i < changes; ++i) {
            std::string next = scene->sceneId() == "s1" ? "s2" : "s1";
            scene->enter(next);
            arriveIn(next);
        }
        scene->reset();
        test.until([] { return false; }, 4000);  // what is still being loaded and decoded ends
        return double(Object::living());
    };
    const double before = leftAfter(4);
    EXPECT_LT(leftAfter(6), before + 60);  // one for each thing of a scene would be 300
}
