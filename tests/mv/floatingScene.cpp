/*
 * Checks a floating scene, which is a thing in the world with a map and an environment of its own.
 * Ferry puts a Picture in place of the real map, so the tests can see what was loaded, raise the
 * ready event themselves and know the size of each thumbnail.
 */
#include "mv/thing/FloatingScene.h"

#include <gtest/gtest.h>

#include "core/Defs.h"
#include "game/json/JSONrev.h"
#include "game/world/thing/CritterBase.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// 1000 x 600 pixels in full size.
struct Picture : PlainMap {
    // The offset shrinks with the picture: a scale of 0.1 gives 100 x 60 pixels at -10, -5.
    Ref<Image> createThumbnail(double scale, Point& offset) override {
        offset = {-100 * scale, -50 * scale};
        return make<Image>(int(1000 * scale), int(600 * scale));
    }
};

struct Ferry : mv::FloatingScene {
    // The cast holds because createMap() below makes nothing but a Picture.
    Picture& picture() { return static_cast<Picture&>(*map()); }

protected:
    Ref<IMap> createMap() override { return make<Picture>(); }
};

struct MvFloatingSceneTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
    }
    Ferry* add(const std::string& id) { return world->addThing<Ferry>(id, id, 9, 3, {30, 30}, {}); }
};

}  // namespace

TEST_F(MvFloatingSceneTest, bringsItsEffectsAndItsPicturesForTheMaps) {
    // The effects have to be defined before the ferry is added, since it brings them along as it
    // enters the world.
    core::Defs::addAll(
        *JSONrev::decode(R"({"scene_effect":{"s9":[{"id":"smoke","src":"smoke","pos_x":3,"pos_y":4}]}})").record());
    Ferry* ferry = add("s9");
    EXPECT_EQ(ferry->picture().loaded, "maps/s9, maps/floating/s9");
    Thing* smoke = world->findThing("smoke");
    ASSERT_TRUE(smoke);
    EXPECT_EQ(smoke->env(), ferry->childEnv());
    EXPECT_EQ(smoke->pathPosition(), (Cell{3, 4}));

    // Both scales are set before the event, because the thumbnails are made when it arrives: 1000
    // * 0.05 gives the 50 pixels of the small one.
    mv::FloatingScene::smallMapScale = 0.1;
    mv::FloatingScene::navMapScale = 0.05;
    ferry->picture().dispatch(make<MapEvent>(MapEvent::IMAGE_READY));
    EXPECT_EQ(ferry->iSmallBmd->width(), 100);
    EXPECT_EQ(ferry->iSmallBmdOffset, (Point{-10, -5}));
    EXPECT_EQ(ferry->iNavBmd->width(), 50);

    ferry->setAttrValue(12, 1);
    EXPECT_EQ(ferry->env(), world->mainEnv());
    // Attribute 13 moves the ferry between environments: 2 lifts it into the sky, 0 brings it back
    // down.
    ferry->setAttrValue(13, 2);
    EXPECT_EQ(ferry->env(), world->skyEnv());
    ferry->setAttrValue(13, 0);
    EXPECT_EQ(ferry->env(), world->mainEnv());
    // Its effects live in its child environment and go with it, and so does the thumbnail.
    ferry->dispose();
    EXPECT_TRUE(smoke->disposed());
    EXPECT_FALSE(ferry->iSmallBmd);
}

TEST_F(MvFloatingSceneTest, oneOfThemIsHiddenFromThoseWhoAreElsewhere) {
    world->setPlayer(world->addThing<CritterBase>("hero", "", 1, 1, {30, 30}, {}));
    // A picture without a parent is not on display. With the player at 30, 30 that of s4 is shown
    // and that of s5 is not.
    EXPECT_TRUE(add("s4")->picture().parent());
    EXPECT_FALSE(add("s5")->picture().parent());
}
