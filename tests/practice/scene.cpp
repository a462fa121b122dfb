// Plays in the practice world as a player would.
#include "practice/scene/Scene.h"

#include <gtest/gtest.h>

#include "game/world/addin/Label.h"
#include "practice/scene/Person.h"
#include "support/TestStage.h"

using namespace practice;

namespace {

struct PracticeScene : testing::Test {
    test::TestStage test;
    Ref<Scene> scene = Scene::open(BUILD_DIR);

    void SetUp() override { arriveIn("s1"); }
    void arriveIn(const std::string& id) {
        ASSERT_TRUE(test.until(
            [&] { return scene->sceneId() == id && !scene->loadingScene() && scene->me()->ready(); }, 60000));
    }
    Person& me() { return *scene->me(); }
    void tapCell(Cell cell) {
        Point at = scene->envContainer()->toStage(scene->mainEnv()->pathInfo()->getRealPosition(cell));
        test.tap(at.x, at.y);
    }
};

}  // namespace

TEST_F(PracticeScene, WalksWhereOneTapsAndLeavesByTheExit) {
    scene->removeThing(scene->findThing("pet"));
    Cell goal = me().pathPosition();
    goal.x += 6;
    goal.y += 2;
    for (Thing* other : std::vector<Thing*>{scene->findThing("r5@5")}) scene->removeThing(other);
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
