/*
 * Checks how a mount carries its rider: how high he is in each frame, on the ground and in the
 * sky, and when a cloud appears beneath. All figures are made by hand with six frames, so the
 * heights repeat every six frames and can be compared exactly.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "game/world/JtSprite.h"
#include "game/world/thing/CritterBase.h"
#include "mv/thing/MountSprite.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct MountsTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    CritterBase* rider = nullptr;

    void SetUp() override {
        std::vector<jta::Frame> frames(6, block(-20, -40, 40, 45));
        for (const char* name : {"rider", "m1", "m9"})
            setFigure(name, {{.index = 0, .directions = {{5, frames, {}, {}, {0, -40}}}}});
        setFigure("effect/mount_cloud", {{.index = 0, .directions = {{5, frames}}}});
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
        rider = world->addThing<CritterBase>("rider", "rider", 1, -1, {35, 35}, {});
        EXPECT_TRUE(test.until([&] { return rider->ready(); }));
    }
    // Returns once the body height has reached 43, so that heights are not measured on a mount
    // that is still loading.
    mv::MountSprite* mount(const std::string& id) {
        auto* mount = rider->addMountSprite<mv::MountSprite>(id, AniDef::STAND, true, 1);
        EXPECT_TRUE(test.until([&] { return mount->bodyHeight() == 43; }));
        return mount;
    }
    // The heights over a whole pass of the mount, from the highest on.
    std::vector<int> heights() {
        auto next = [&] {
            test.frames();
            return rider->distFromGround();
        };
        std::vector<int> seen(12);
        for (int& height : seen) height = next();
        // Twelve samples cover two passes of six frames. The highest is sought in the first pass
        // only, so the six values from it on always fit: from index 5 they end at index 10.
        auto highest = std::max_element(seen.begin(), seen.begin() + 6);
        return {highest, highest + 6};
    }
};

}  // namespace

TEST_F(MountsTest, wingsLiftTheRider) {
    mv::MountSprite* bird = mount("m1");
    EXPECT_EQ(bird->y(), 40);
    EXPECT_EQ(heights(), (std::vector{46, 44, 42, 42, 40, 40}));
    rider->setEnv(world->skyEnv());
    EXPECT_EQ(bird->y(), 40);
    // The same beat of the wings as on the ground, with each height 40 lower: 46 becomes 6 and 40
    // becomes 0.
    EXPECT_EQ(heights(), (std::vector{6, 4, 2, 2, 0, 0}));
    // This mount gets no cloud in the sky, the one in the next test does.
    EXPECT_EQ(bird->count(), 1);
}

TEST_F(MountsTest, aCloudCarriesSomeInTheSky) {
    mv::MountSprite* lion = mount("m9");
    EXPECT_EQ(lion->count(), 1);
    rider->setEnv(world->skyEnv());
    ASSERT_EQ(lion->count(), 2);
    // The cloud is put in as child 0, so it is drawn behind the mount.
    auto* cloud = dynamic_cast<JtSprite*>(lion->at(0));
    ASSERT_TRUE(cloud);
    rider->setDirection(3);
    EXPECT_EQ(cloud->direction(), 3);
    EXPECT_TRUE(test.until([&] { return cloud->iBitmap->image() != nullptr; }));
    rider->setEnv(world->mainEnv());
    EXPECT_EQ(lion->count(), 1);
    // Back to the sky, so that there is a cloud when the mount is taken off: it has to go as well,
    // and the rider comes down to 0.
    rider->setEnv(world->skyEnv());
    rider->removeMountSprite(lion);
    EXPECT_EQ(lion->count(), 1);
    EXPECT_EQ(rider->distFromGround(), 0);
}
