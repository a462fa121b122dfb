#include <gtest/gtest.h>

#include "game/world/AnimationManager.h"
#include "support/Journey.h"

using namespace stage;

TEST(SceneChanges, LeaveNothingBehind) {
    // Counted between two scenes, when the pictures that nobody shows have been let go.
    test::Journey journey;
    game::AnimationManager::inst().setGcInterval(1);
    auto leftAfter = [&](int changes) {
        for (int i = 0; i < changes; ++i) journey.visit(journey.world().sceneId() == "s1" ? "s2" : "s1");
        journey.world().reset();
        journey.until([] { return false; }, 4000);  // what is still being loaded and decoded ends
        return double(Object::living());
    };
    const double before = leftAfter(4);
    EXPECT_LT(leftAfter(6), before + 60);  // one for each thing of a scene would be 300
}
