/*
 * Plays visits to special places with the whole game running. A step is a command on the client's
 * line, a jump, a tap or a journey, and play.until then lets the game run until the world shows
 * the result or the limit passes. Waits that later steps build on are ASSERTs, so a test ends
 * there and does not read a state that never came. The valley test also reaches past the client
 * into the server's land.
 */
#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "game/world/Env.h"
#include "mv/Player.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Mount.h"
#include "mv/thing/MountSprite.h"
#include "support/StartedGame.h"

using namespace stage;
using core::CsKeys;

namespace {

// A fatal failure in SetUp keeps the test body from running, so the tests may count on a game that
// has been entered.
struct PlacesTest : testing::Test {
    test::StartedGame play;

    void SetUp() override { ASSERT_TRUE(play.enter()); }
    static void touch(const std::string& place) {
        core::GameLine::inst().client().sendRequest(CsKeys::QCMD_TOUCH, place);
    }
    // Dereferences without a check. A wait that spans a change of scene has to test player.user()
    // first, as the crane test does.
    static mv::Critter& hero() { return *mv::Player::inst().user(); }
};

}  // namespace

TEST_F(PlacesTest, aFishBitesAndIsPulledOut) {
    touch("diaoyu1");
    ASSERT_TRUE(play.until([&] { return hero().data()->flag("diao_yu_inst"); }));
    ASSERT_TRUE(play.until([&] { return play.seen("btnAction") != nullptr; }, 20000));
    play.frames(5);
    play.save("places-pull");
    play.tap(play.seen("btnAction"));
    EXPECT_TRUE(play.until([&] { return !hero().data()->flag("diao_yu_inst"); }));
}

TEST_F(PlacesTest, theShipOfTheCloudsCarriesWhoLeapsAboard) {
    mv::World& world = mv::World::inst();
    game::Thing* ship = world.findThing("s201@1");
    ASSERT_TRUE(ship);
    mv::Player::inst().sendJump({24, 24}, "s201@1");
    // Floating alone may already hold during the leap, so the wait also asks that the fast
    // movement is over.
    ASSERT_TRUE(play.until([&] { return hero().env()->isFloating() && !hero().fastMoving(); }));
    // Taken after boarding, so that a different position later means the ship has moved since
    // then.
    const game::Cell start = ship->pathPosition();
    ASSERT_TRUE(play.until([&] { return ship->env()->isSky() && ship->pathPosition() != start; }, 20000));
    play.advance(3000);
    play.save("places-ship");
    // Who gets off up there and onto another mount stays aboard.
    const mv::Player& player = mv::Player::inst();
    constexpr int mount = 2, atOnce = 2;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_CALL_OUT, mount, atOnce, "m2@u1");
    ASSERT_TRUE(play.until([&] { return player.mount() && player.mount()->iDefId == "m2"; }));
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_CALL_BACK, mount, "m2@u1");
    ASSERT_TRUE(play.until([&] { return !player.mount(); }));
    EXPECT_TRUE(hero().env()->isFloating());
    // The target is a cell of the main environment, converted to a path position first. Without a
    // thing named to land on, as in the jump aboard, the hero ends in the main environment.
    mv::Player::inst().sendJump(world.mainEnv()->mainToLocalPathPosition({80, 100}));
    EXPECT_TRUE(play.until([&] { return hero().env()->isMain(); }));
}

TEST_F(PlacesTest, theCraneCarriesItsGuestUpToTheTemple) {
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_TOUCH_NPC, std::string("r625"), std::string("crane"));
    const mv::Player& player = mv::Player::inst();
    ASSERT_TRUE(play.until([&] { return player.mount() && player.mount()->iDefId == "m15"; }));
    ASSERT_TRUE(play.until([&] { return hero().env()->isSky(); }));
    EXPECT_TRUE(hero().mountSprite());
    play.advance(1000);
    play.save("places-crane");
    const game::Cell start = hero().pathPosition();
    EXPECT_TRUE(play.until([&] { return hero().pathPosition() != start; }, 4000));
    ASSERT_TRUE(play.until([&] { return mv::World::inst().sceneId() == "s17"; }, 20000));
    // The scene id can change before the hero is there again; the && keeps hero() from being
    // called until then.
    ASSERT_TRUE(play.until([&] { return player.user() && hero().env()->isMain(); }));
    EXPECT_FALSE(mv::World::inst().findThing("m15@u1"));
}

TEST_F(PlacesTest, powderOpensTheValleyAndFluteCallsTheFish) {
    mv::World& world = mv::World::inst();
    ASSERT_TRUE(play.travel("s16"));
    ASSERT_TRUE(world.findThing("s76@1"));
    touch("hshy");
    EXPECT_TRUE(play.until([&] { return !world.findThing("s76@1"); }, 20000));
    // The crab comes when somebody is there to see it.
    play.advance(6000);
    EXPECT_FALSE(world.findThingByDefId("r208"));
    practice::Land& land = *play.servers->land;
    // Writes the first visitor's cell straight into the server's land, without a walk, so the
    // place under "later" has somebody standing at it at once.
    land.visitors().begin()->second.cell = game::cellOf(land.places("s16")["later"][0]);
    ASSERT_TRUE(play.until([&] { return world.findThingByDefId("r208") != nullptr; }, 20000));
    EXPECT_TRUE(play.until([&] { return world.findThingByDefId("r208")->display(); }, 20000));

    ASSERT_TRUE(play.travel("s98"));
    // Checked as blocked first; otherwise the wait below would also pass on a cell that was open
    // all along.
    EXPECT_TRUE(world.mainEnv()->pathInfo()->isBlock({348, 309}));
    touch("yu_qiao");
    EXPECT_TRUE(play.until([&] { return !world.mainEnv()->pathInfo()->isBlock({348, 309}); }));
    play.advance(8000);
    play.save("places-bridge");
}
