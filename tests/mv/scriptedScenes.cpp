/*
 * Plays the scripted scenes, in which a figure, a door, a bridge or a sword has its moment, and
 * checks that the player gets screen, input and camera back when one ends or is cut short. Cinema
 * is a Journey that notes what a scene takes away, and its free sums this up. A scene is set off
 * by a show call, by a thing that comes or goes, or by an attribute of the player. The tests then
 * wait for its stages one by one.
 */
#include <gtest/gtest.h>

#include "game/Timers.h"
#include "game/jta/AniBitmap.h"
#include "game/world/Env.h"
#include "game/world/addin/Label.h"
#include "mv/AttrCode.h"
#include "mv/effect/cnc/Appear_r4.h"
#include "mv/effect/cnc/BaoWenJian.h"
#include "mv/effect/hd/Appear_r208.h"
#include "mv/effect/shz/HeiSeHuoYao.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Critter.h"
#include "mv/thing/FloatingScene.h"
#include "support/Journey.h"
#include "support/Seen.h"

using namespace test;
using namespace stage;
using mv::Critter;

namespace {

// Knows what the scenes take from the player.
struct Cinema : Journey {
    bool wide = false, blocked = false;
    // The wide screen takes the input with it and gives it back. So blocked without wide means a
    // scene that leaves the picture as it is.
    void setWideScreen(bool on) override {
        wide = on;
        disableInput(on);
    }
    void disableInput(bool disabled) override { blocked = disabled; }

    // The number is 50 for every critter made here, so have no more than one of them in a scene at
    // a time.
    Critter& add(const std::string& who) {
        const game::Cell here = me().pathPosition();
        auto& critter = static_cast<Critter&>(*world().addNPC(
            makeRecord({{"rid", who + "@50"}, {"ind", 50}, {"pos_x", here.x + 4}, {"pos_y", here.y + 1}})));
        return critter;
    }
    // All four must hold. A scene that gave back the input but left the camera elsewhere would
    // still count as running.
    bool free() { return !wide && !blocked && !me().isDingShen() && world().camera() == &me(); }
};

struct ScriptedScenesTest : testing::Test {
    Cinema journey;
};

}  // namespace

TEST_F(ScriptedScenesTest, theEarthGodRisesAndThePlayerGoesToHim) {
    journey.enter("s2");
    Critter& god = journey.add("r4");
    mv::Appear_r4::show();
    EXPECT_TRUE(journey.wide);
    EXPECT_FALSE(god.display());
    EXPECT_EQ(journey.world().camera(), &god);
    ASSERT_TRUE(journey.until([&] { return god.display(); }));
    // He comes up from below: the distance is negative at first and 0 when he stands, and the mask
    // is there just for the rise.
    EXPECT_LT(god.distFromGround(), 0);
    EXPECT_TRUE(god.mask());
    journey.advance(300);
    journey.save("scene-r4");
    ASSERT_TRUE(journey.until([&] { return god.distFromGround() == 0; }));
    EXPECT_FALSE(god.mask());
    // That he stands does not end the scene. The player is let go later.
    EXPECT_FALSE(journey.free());
    EXPECT_TRUE(journey.until([&] { return journey.free(); }));
}

TEST_F(ScriptedScenesTest, whatGoesAwayMeanwhileGivesTheScreenBack) {
    journey.enter("s2");
    Critter& god = journey.add("r4");
    mv::Appear_r4::show();
    ASSERT_TRUE(journey.until([&] { return god.mask().has_value(); }));
    // This happens in the middle of the rise, while the mask is set. No wait follows, so
    // everything has to be given back within the call.
    god.dispose();
    EXPECT_TRUE(journey.free());
    EXPECT_FALSE(god.mask());
    EXPECT_TRUE(god.label()->visible());

    mv::Appear_r208::show(journey.add("r208"));
    EXPECT_FALSE(journey.free());
    journey.enter("s1");
    EXPECT_TRUE(journey.free());
    mv::HeiSeHuoYao::show();
    EXPECT_TRUE(journey.wide);
    // Only the two flags are read after this, since free would also ask for the player's critter.
    journey.player().onLoggedOut();
    EXPECT_FALSE(journey.wide || journey.blocked);
}

TEST_F(ScriptedScenesTest, theCrabBurstsIntoItsValleyAndTheDoorOpens) {
    journey.enter(
        "s16",
        makeRecord({{"ss", makeList({makeRecord({{"rid", "s76@1"}, {"ind", 1}, {"pos_x", 98}, {"pos_y", 93}})})}}));
    auto* door = dynamic_cast<mv::FloatingScene*>(journey.world().findThing("s76@1"));
    ASSERT_TRUE(door);
    game::PathInfo& ground = *journey.world().mainEnv()->pathInfo();
    // Waits for the small picture and for the blocked cell under the door. If the cell were open
    // already, the check after the removal would prove nothing.
    ASSERT_TRUE(journey.until([&] { return door->iSmallBmd && ground.isBlock({98, 93}); }));
    // Taking the door away starts the scene, without a show call. The cell opens at once and not
    // when the scene is over.
    journey.world().removeThing(door);
    EXPECT_TRUE(journey.wide);
    EXPECT_FALSE(ground.isBlock({98, 93}));
    journey.advance(1000);
    journey.save("scene-door");
    EXPECT_TRUE(journey.until([&] { return journey.free(); }));

    // In this scene it is enough that r208 is added. The player is held and his input blocked, but
    // the screen does not go wide.
    Critter& crab = journey.add("r208");
    EXPECT_TRUE(journey.blocked && journey.me().isDingShen());
    EXPECT_FALSE(journey.wide || crab.display());
    // The condition is never true, so this just lets the time pass before the picture is taken.
    journey.until([&] { return false; }, 2000);
    journey.save("scene-crab");
    EXPECT_TRUE(journey.until([&] { return crab.display(); }));
    EXPECT_TRUE(journey.free());
}

TEST_F(ScriptedScenesTest, fishBuildTheBridgeFromTheLeft) {
    auto fish = [&] {
        std::vector<double> places;
        for (const Ref<game::Thing>& thing : journey.world().things())
            if (thing->data()->str("src").starts_with("ye_guang_yu")) places.push_back(thing->data()->num("x"));
        return places;
    };
    journey.enter("s98");
    game::PathInfo& ground = *journey.world().mainEnv()->pathInfo();
    EXPECT_TRUE(ground.isBlock({348, 309}));
    journey.me().setAttrValue(mv::ATTR_FISH_BRIDGE, 1);
    EXPECT_TRUE(journey.wide);
    EXPECT_FALSE(ground.isBlock({348, 309}));
    ASSERT_TRUE(journey.until([&] { return fish().size() == 9; }));
    // With nine fish there, each lies left of 1425 + 9 * 29 = 1686. The other 17 of the 26 come
    // later, which shows the side the bridge grows from.
    for (double x : fish()) EXPECT_LT(x, 1425 + 9 * 29);
    journey.save("scene-bridge");
    EXPECT_TRUE(journey.until([&] { return journey.free(); }));
    EXPECT_EQ(fish().size(), 26u);

    // Now the attribute comes in the entry message, with the record of another user. The bridge is
    // complete at once, and the player is not held for a scene.
    journey.enter("s98",
                  makeRecord({{"us", makeList({makeRecord({{"id", "u9"},
                                                           {"ind", 9},
                                                           {"faction", 1},
                                                           {"sex", 1},
                                                           {"stm", makeList({int(mv::ATTR_FISH_BRIDGE), 1})}})})}}));
    EXPECT_TRUE(journey.free());
    EXPECT_EQ(fish().size(), 26u);
}

TEST_F(ScriptedScenesTest, theSwordFliesIntoTheBackpack) {
    struct Screen : mv::MainPort {
        Ref<Container> panel = make<Container>(), backpack = make<Container>();
        Container* screen() override { return panel.get(); }
        DisplayObject* button(const std::string&) override { return backpack.get(); }
    } screen;
    mv::MainPort::set(&screen);
    journey.game->add(screen.panel);
    screen.panel->add(screen.backpack);
    // The button's place is where the sword must end: its x is checked against 1100 below, give or
    // take 50.
    screen.backpack->setPosition(1100, 650);
    mv::BaoWenJian::show();
    EXPECT_EQ(screen.panel->count(), 1);  // nobody keeps it here
    journey.until([&] { return journey.me().ready(); });
    journey.add("r36");
    mv::BaoWenJian::show();
    // The backpack is child 0 of the panel and the sword child 1.
    ASSERT_EQ(screen.panel->count(), 2);
    const DisplayObject* sword = screen.panel->at(1);
    EXPECT_TRUE(journey.until([&] { return sword->width() > 100; }));
    journey.save("scene-sword");
    // Where a frame is missing, the last one stays.
    auto* picture = firstIn<game::AniBitmap>(*screen.panel);
    for (int direction = 1; direction <= 8; ++direction)
        for (const Ref<game::FrameData>& frame : picture->getAction(0)->getDir(direction)->frameList)
            frame->img = nullptr;
    // Gives the animation time to step on to frames that have just lost their images.
    journey.frames(6);
    EXPECT_TRUE(picture->image());
    ASSERT_TRUE(journey.until([&] { return sword->scaleX() < 0.3; }));
    EXPECT_NEAR(sword->x(), 1100, 50);
    journey.advance(100);
    EXPECT_EQ(screen.panel->count(), 1);
    // The port must not outlive screen, which is a local. The scene that follows plays with no
    // main screen set.
    mv::MainPort::set(nullptr);

    mv::HeiSeHuoYao::show();
    EXPECT_TRUE(journey.until([&] { return journey.game->at(journey.game->count() - 1)->width() > 400; }));
    journey.save("scene-powder");
    EXPECT_TRUE(journey.until([&] { return journey.free(); }));
}
