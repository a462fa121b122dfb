/*
 * Checks the companions a critter can have: spirits that float beside it and attack for it, and
 * mounts that carry it. SetUp builds small figures whose frame counts, speeds and points the
 * expectations are worked out from. A companion is added through the rider and loads its frames
 * over some ticks, so a test waits for its ready flag before looking at sizes or positions. After
 * that the test steps time, moves the rider or changes his layer, and reads what both are playing.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/world/JtBitmap.h"
#include "game/world/addin/Shadow.h"
#include "game/world/effect/HitBack.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/ElfSpriteBase.h"
#include "game/world/thing/MountSpriteBase.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Makes the base members for companions and the shadow reachable from the tests.
struct Rider : CritterBase {
    using CritterBase::addElfSprite, CritterBase::removeElfSprite, CritterBase::iSprite, CritterBase::iExternalShadow;
    double speed() const { return iPlaySettings->speedRatio; }
};

struct Spirit : ElfSpriteBase {
    bool ready = false;
    int action() const { return iPlaySettings->action; }

protected:
    void onAnimationReady() override { ready = true; }
};

struct Horse : MountSpriteBase {
    bool ready = false, breaks = false;
    const PlaySettings& playing() const { return *iPlaySettings; }

protected:
    void onAnimationReady() override { ready = true; }
    // The base cleans up first, so the error comes when its part is done. Clearing ready means
    // that a true value afterwards can only come from a later animation callback.
    void onDispose() override {
        MountSpriteBase::onDispose();
        ready = false;
        if (breaks) throw Error("will not go");
    }
};

// Keeps reported errors as text, so that a test can compare kind and message in one go.
struct Stable : PlainWorld {
    std::string errors;
    void onError(const std::string& kind, const std::string& text) override { errors += kind + ": " + text; }
};

// Equal frames 40 wide that reach height above the ground point and 5 below it: for 50 they run
// from -50 to 5.
std::vector<jta::Frame> frames(int count, int height = 50) {
    return std::vector<jta::Frame>(count, block(-20, -height, 40, height + 5));
}

struct CompanionsTest : testing::Test {
    TestStage test{400, 300};
    Ref<Stable> world = make<Stable>();
    Rider* rider = nullptr;
    std::string heard;

    void SetUp() override {
        std::vector<jta::Action> actions;
        // The rider has four frames for each of these actions, in direction 5, at speed 2.
        // RIDE_STAND and RIDE_WALK are there so that he can ride with frames of his own.
        for (int action : {AniDef::STAND, AniDef::WALK, AniDef::RIDE_STAND, AniDef::RIDE_WALK, AniDef::SITTED})
            actions.push_back({.index = action, .speed = 2, .directions = {{5, frames(4)}}});
        setFigure("rider", actions);
        setFigure("spirit", {{.index = 0, .speed = 2, .directions = {{5, frames(2, 30), {}, {3, -4}}}},
                             {.index = AniDef::ATTACK, .fireFrame = 3, .directions = {{5, frames(4, 30)}}}});
        setFigure("ghost", {{.index = 0, .directions = {{5, frames(2, 30)}}}});
        // The last point, (2, -60), is where a rider sits; the sitting test finds it again with
        // its signs turned.
        jta::Direction back{5, frames(3, 40), {}, {}, {2, -60}};
        setFigure("horse", {{.index = 0, .speed = 2, .directions = {back}},
                            {.index = 1, .speed = 3, .directions = {{5, frames(4, 40)}}},
                            {.index = Shadow::STAND_ACTION, .directions = {{5, frames(1, 4)}}}});
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
        rider = world->addThing<Rider>("rider", "rider", 1, -1, {35, 35}, {});
        EXPECT_TRUE(test.until([&] { return rider->ready(); }));
        // Direction 5 is the one the figures have frames for.
        rider->setDirection(5);
    }
    template <class T>
    void listen(T* sprite, StatusType code, const std::string& word) {
        // The word is captured by value, because the listener outlives this call and its
        // parameter.
        sprite->addStatusListener(code, {world.get(), Name("listens"), [this, word](LiveObject&) { heard += word; }});
    }
    Horse* mount(int ridingAction) {
        Horse* horse = rider->addMountSprite<Horse>("horse", ridingAction, false, 1.5);
        // Waiting here lets the callers read offsets and heights that depend on the loaded frames.
        EXPECT_TRUE(test.until([&] { return horse->ready; }));
        return horse;
    }
};

}  // namespace

TEST_F(CompanionsTest, aCompanionAttacksForItsOwner) {
    Spirit* spirit = rider->addElfSprite<Spirit>("spirit");
    EXPECT_EQ(spirit->bodyHeight(), 50);
    ASSERT_TRUE(test.until([&] { return spirit->ready; }));
    EXPECT_EQ(spirit->parent(), rider->iSprite);
    EXPECT_EQ(spirit->bodyHeight(), 33);
    EXPECT_EQ(spirit->y(), 10 - rider->bodyHeight());
    EXPECT_EQ(spirit->envX(), rider->envX() - 55);
    EXPECT_EQ(spirit->firePoint(), (Point{3, -4}));

    Rider* target = world->addThing<Rider>("target", "rider", 1, -1, {33, 33}, {});
    CritterRef enemy;
    listen(spirit, StatusType::ACTION_FIRE, "fire ");
    listen(spirit, StatusType::LEAVE_VIEW, "leaves ");
    EXPECT_TRUE(spirit->attack(target, {}, {}, enemy));
    // The last argument is filled by attack, and it names the owner, not the spirit, as the enemy.
    EXPECT_EQ(enemy.critter(), rider);
    EXPECT_EQ(spirit->direction(), 1);
    // The attack has four frames and fires at the third: two ticks bring nothing, the third brings
    // the shot, and after the fourth the spirit stands again.
    test.frames(2);
    EXPECT_EQ(heard, "");
    test.frames();
    EXPECT_EQ(heard, "fire ");
    test.frames();
    EXPECT_EQ(spirit->action(), AniDef::STAND);

    spirit->attack(target, {}, {}, enemy);
    // Moving the owner out of view cuts the second attack short. Its shot is told without a tick
    // passing, and before the leaving, so whoever waits for it is not left hanging.
    rider->setPathPosition({59, 0});
    EXPECT_EQ(heard, "fire fire leaves ");
    // Out of view no attack starts, and the return value says so.
    EXPECT_FALSE(spirit->attack(target, {}, {}, enemy));
    rider->dispose();
    EXPECT_TRUE(spirit->disposed());
}

TEST_F(CompanionsTest, aCompanionWithoutAnAttackFiresAtOnce) {
    Spirit* ghost = rider->addElfSprite<Spirit>("ghost");
    ASSERT_TRUE(test.until([&] { return ghost->ready; }));
    listen(ghost, StatusType::ACTION_FIRE, "fire");
    CritterRef enemy;
    EXPECT_TRUE(ghost->attack(rider, {}, {}, enemy));
    // The ghost has no attack action, so there is no fire frame to wait for and one tick is
    // enough.
    test.frames();
    EXPECT_EQ(heard, "fire");
    rider->removeElfSprite(ghost);
    EXPECT_FALSE(ghost->parent());
    // One more tick after the removal, to show that the world runs on without the ghost.
    test.frames();
}

TEST_F(CompanionsTest, aRiderWithFramesForRidingKeepsStepWithHisMount) {
    Horse* horse = mount(AniDef::RIDE_STAND);
    EXPECT_EQ(horse->parent(), rider->iSprite);
    EXPECT_EQ(rider->standActionCode(), AniDef::RIDE_STAND);
    EXPECT_EQ(rider->iAnimation->getOffset(5), (Point{2, 10}));
    EXPECT_TRUE(rider->iExternalShadow);

    rider->moveTo({45, 35});
    test.frames(3);
    // Without this the comparison in the listener could hold for two figures that merely stand.
    ASSERT_TRUE(rider->walking());
    // Told when both are about to be drawn.
    std::set<int> framesSeen;
    horse->addStatusListener(StatusType::DRAW, {world.get(), "draws", [&](LiveObject&) {
                                                    EXPECT_EQ(horse->playing().action, AniDef::WALK);
                                                    EXPECT_EQ(rider->iPlaySettings->curFrame,
                                                              horse->playing().curFrame);
                                                    framesSeen.insert(horse->playing().curFrame);
                                                }});
    test.frames(12);
    // All four walk frames must have come by, so the two were in step through the whole cycle.
    EXPECT_EQ(framesSeen.size(), 4u);
    // The listener refers to the local set and expects a walking horse. Both would be wrong later
    // in this test, where the horse stands in the sky.
    horse->removeStatusListener(StatusType::DRAW, {world.get(), "draws"});

    rider->setEnv(world->skyEnv());
    EXPECT_TRUE(horse->inSky());
    // In the sky the rider's walk uses the standing frames, and the horse stands too.
    EXPECT_EQ(rider->walkActionCode(), AniDef::RIDE_STAND);
    test.frames();
    EXPECT_EQ(rider->distFromGround(), -30);
    EXPECT_EQ(horse->playing().action, AniDef::STAND);
    rider->setEnv(world->mainEnv());
    EXPECT_EQ(rider->walkActionCode(), AniDef::RIDE_WALK);

    rider->removeMountSprite(horse);
    EXPECT_TRUE(horse->disposed());
    EXPECT_EQ(rider->standActionCode(), AniDef::STAND);
    EXPECT_EQ(rider->walkActionCode(), AniDef::WALK);
    EXPECT_EQ(rider->iAnimation->getOffset(5), Point{});
    EXPECT_EQ(rider->distFromGround(), 0);
    EXPECT_FALSE(rider->iExternalShadow);
}

TEST_F(CompanionsTest, aMountMayBeSentAwayAsItBecomesReady) {
    // The Ref keeps the horse alive after its removal, so that its state can still be read.
    Ref<Horse> horse = rider->addMountSprite<Horse>("horse", AniDef::SITTED, false, 1.5);
    // Removes the mount from within the rider's own notification. The disposed check keeps a
    // second outline change from removing it again.
    rider->addStatusListener(StatusType::OUTLINE_CHANGED, {world.get(), "off", [&](LiveObject&) {
                                                               if (!horse->disposed())
                                                                   rider->removeMountSprite(horse.get());
                                                           }});
    ASSERT_TRUE(test.until([&] { return horse->disposed(); }));
    test.frames(3);
    EXPECT_EQ(rider->standActionCode(), AniDef::STAND);
    // It was disposed before its own ready callback, which must then stay away.
    EXPECT_FALSE(horse->ready);
}

TEST_F(CompanionsTest, aMountMovesUnderWhoSitsOnIt) {
    // The push is still waiting for its hit when the horse is added; by the time the horse is
    // ready it is over, with the rider on the push's target cell.
    HitBack::prepare(*rider, {36, 35});
    Horse* horse = mount(AniDef::SITTED);
    EXPECT_FALSE(rider->fastMoving());
    EXPECT_EQ(rider->pathPosition(), (Cell{36, 35}));
    // The sitting point (2, -60) with its signs turned: the horse is shifted so that this point
    // lies under the rider, who is 60 above the ground.
    EXPECT_EQ(horse->x(), -2);
    EXPECT_EQ(horse->y(), 60);
    EXPECT_EQ(rider->distFromGround(), 60);
    EXPECT_EQ(rider->walkActionCode(), AniDef::SITTED);
    horse->playActionLoop(AniDef::WALK);
    test.frames(2);
    EXPECT_EQ(horse->playing().action, AniDef::WALK);
    // An action set by hand holds until -1 gives the choice back, which here means standing.
    horse->playActionLoop(-1);
    EXPECT_EQ(horse->playing().action, AniDef::STAND);

    // An error on the way out is told, and the rider is on his own feet all the same.
    horse->breaks = true;
    // The error thrown in onDispose does not reach this caller; it arrives at the world's onError
    // under the name of the method.
    rider->removeMountSprite(horse);
    EXPECT_EQ(world->errors, "removeMountSprite: will not go");
    EXPECT_EQ(rider->standActionCode(), AniDef::STAND);
}
