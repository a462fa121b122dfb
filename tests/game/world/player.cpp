/*
 * Tests how a world treats its player: the camera on it, the marker shown at a cell, and the ways
 * of asking it to walk. Keys, a held press and taps all end in clickPoint(), which PlayersWorld
 * writes to a log that a test reads with take(). The cells stand on their corners: one more in x
 * goes 20 right and 10 down, one more in y 20 left and 10 down. A step to the right is therefore
 * (+1, -1) and a step down (+1, +1).
 */
#include <gtest/gtest.h>

#include "game/world/addin/TerminalSign.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "stage/input/Keyboard.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct Marker : TerminalSign {
    int updates = 0;
    void update() override { ++updates; }
};

struct PlayersWorld : PlainWorld {
    std::string log;
    int positions = 0;

    // A tap brings its event, a key or a held press does not, so the log tells them apart: "3,4
    // tapped;" against "31,29;".
    void clickPoint(Cell cell, const PointerEvent* event) override {
        log += std::to_string(cell.x) + "," + std::to_string(cell.y) + (event ? " tapped;" : ";");
    }
    void onPlayerPositionChanged() override { ++positions; }
    // Empties the log as it reads it, so the next check sees nothing of what was asked before.
    std::string take() { return std::exchange(log, ""); }
};

// 5 x 5 cells, of which (2, 3) lies on its own place.
struct Raft : FloatingSceneBase {
    Ref<IMap> createMap() override {
        auto map = make<PlainMap>();
        map->rows = GridRows(5, ".....");
        map->basePoint = {2, 3};
        return map;
    }
    void setMapSource() override { map()->load("later", ""); }
    void arrive() { static_cast<PlainMap&>(*map()).arrive(); }
};

struct PlayerTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlayersWorld> world = make<PlayersWorld>();
    Ref<Marker> marker = make<Marker>();
    CritterBase* hero = nullptr;

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setTerminalSign(marker);
        hero = world->addThing<CritterBase>("hero", "", 1, -1, {30, 30}, {});
        world->setPlayer(hero);
        test.frames(1);  // the hero at (600, 300) is seen at (200, 150)
    }
};

}  // namespace

TEST_F(PlayerTest, theViewFollowsThePlayer) {
    EXPECT_EQ(world->camera(), hero);
    EXPECT_EQ(marker->updates, 1);
    EXPECT_GE(world->positions, 1);
    // Half the view less the hero's place: 200 - 600 = -400.
    EXPECT_EQ(world->envContainer()->x(), -400);
    world->setPlayer(nullptr);
    EXPECT_EQ(world->camera(), nullptr);
    EXPECT_FALSE(world->isPlayer(hero));
}

TEST_F(PlayerTest, theMarkerLiesOnTheGround) {
    world->showTerminalSign({31, 31});
    EXPECT_EQ(marker->parent(), world->mainEnv());
    EXPECT_EQ(marker->y(), 320);
    EXPECT_EQ(marker->alpha(), 1);
    // (29, 29) lies behind the hero, so after sorting by depth the marker must come before it. The
    // flag asks for that sorting and the frames give it time.
    world->showTerminalSign({29, 29});
    world->mainEnv()->iDepthChanged = true;
    test.frames(6);
    EXPECT_LT(world->mainEnv()->indexOf(marker.get()), world->mainEnv()->indexOf(hero));

    // The hero is the camera, so its change of layer turns sky mode on. Switching that off again
    // brings the ground back to full size, which leaves the 320 unscaled before 150 is added for
    // the sky.
    hero->setEnv(world->skyEnv());
    world->setSkyMode(false);
    world->showTerminalSign({31, 31});
    EXPECT_EQ(marker->parent(), world->skyEnv());
    EXPECT_EQ(marker->y(), 320 + 150);
    world->enterScene("next", "later");
    EXPECT_FALSE(marker->parent());
}

TEST_F(PlayerTest, keysAskForTheNextCellOnce) {
    world->setKeyboardMoveRequest(3);
    // The same direction a second time asks for no second step.
    world->setKeyboardMoveRequest(3);
    EXPECT_EQ(world->take(), "31,29;");
    world->setKeyboardMoveRequest(5);
    EXPECT_EQ(world->take(), "31,31;");
    world->setKeyboardMoveRequest(0);
    world->setKeysEnabled(false);
    world->setKeyboardMoveRequest(5);
    EXPECT_EQ(world->take(), "");
    EXPECT_EQ(world->keyboardMoveRequest(), 0);
}

TEST_F(PlayerTest, aHeldKeyWalksOnAfterTheServerMovedThePlayer) {
    world->setKeyboardMoveRequest(3);
    world->take();
    // The direction is still held, so the next cell is counted from the corrected place: (25, 25)
    // gives (26, 24).
    hero->fixErrorPosition({25, 25}, true);
    test.frames(3);
    EXPECT_EQ(world->take(), "26,24;");
    world->setKeyboardMoveRequest(0);
    hero->fixErrorPosition({30, 30}, true);
    test.frames(3);
    EXPECT_EQ(world->take(), "");
}

TEST_F(PlayerTest, betweenTwoScenesNobodyWalks) {
    test.stage.keyboard().press(key::right, 0);
    test.frames(1);
    EXPECT_EQ(world->take(), "31,29;");

    // The old hero leaves at once, though the new map comes later. Neither the held key nor a
    // direct order may set it walking after that.
    world->enterScene("next", "later");
    test.stage.keyboard().press(key::right, 0);  // as a key repeats that is held
    test.frames(2);
    world->plainMap().arrive();
    test.frames(2);
    EXPECT_EQ(world->take(), "");
    hero->moveTo({35, 30});
    hero->moveToObject(hero);
    hero->setPathPosition({31, 30});
    EXPECT_TRUE(hero->idle());
    EXPECT_FALSE(hero->parent());

    auto* stranger = world->addThing<CritterBase>("stranger", "", 1, -1, {30, 30}, {});
    EXPECT_FALSE(world->isPlayer(stranger));
    EXPECT_FALSE(stranger->isCamera());

    // The key was not released, so the new player sets out from its own cell.
    world->setPlayer(world->addThing<CritterBase>("hero", "", 1, -1, {20, 20}, {}));
    test.frames(1);
    EXPECT_EQ(world->take(), "21,19;");
}

TEST_F(PlayerTest, aHeldPressSteersTowardsThePointer) {
    // A press becomes steering only after the delay: nothing after 2 frames, a step after 4. The
    // pointer is 100 to the right of the hero, hence (31, 29).
    world->cfg_joystickStartDelay = 3;
    test.press(300, 150);
    test.frames(2);
    EXPECT_EQ(world->take(), "");
    test.frames(2);
    EXPECT_EQ(world->take(), "31,29;");
    test.moveTo(200, 250);
    test.frames(1);
    EXPECT_EQ(world->take(), "31,31;");
    test.release();
    EXPECT_EQ(world->keyboardMoveRequest(), 0);
    test.frames(1);
    EXPECT_EQ(world->take(), "");
}

TEST_F(PlayerTest, aTapFindsTheCellThatIsSeenThere) {
    for (double scale : {0.5, 1.0}) {
        world->cfg_skyModeGroundScale = scale;
        world->enterScene("s", "maps/a");
        hero = world->addThing<CritterBase>("hero", "", 1, -1, {30, 30}, {});
        world->setPlayer(hero);
        Raft* raft = world->addThing<Raft>("raft", "", 6, 3, {30, 30}, {});
        raft->arrive();
        hero->shiftTo(raft->childEnv(), Cell{2, 3});
        raft->shiftTo(world->skyEnv());
        test.frames(30);
        auto tap = [&](const Env& layer, Cell cell) {
            // Goes from the cell to the screen through the layer's own place and scale; the tap
            // must find its way back to the same cell.
            Point at = layer.toStage(layer.pathInfo()->getRealPosition(cell));
            test.tap(at.x, at.y);
            return world->take();
        };
        EXPECT_EQ(tap(*raft->childEnv(), {3, 4}), "3,4 tapped;") << scale;
        hero->shiftTo(world->skyEnv(), Cell{30, 30});
        test.frames(30);
        EXPECT_EQ(tap(*world->mainEnv(), {31, 33}), "31,33 tapped;") << scale;
    }
}

TEST_F(PlayerTest, aFloatingSceneHasCellsOfItsOwn) {
    Raft* raft = world->addThing<Raft>("raft", "", 6, 3, {30, 30}, {});
    raft->arrive();
    const Env& deck = *raft->childEnv();
    // The base cell (2, 3) lies on (30, 30), so local is main - (30, 30) + (2, 3).
    EXPECT_EQ(deck.mainToLocalPathPosition({31, 30}), (Cell{3, 3}));
    EXPECT_EQ(deck.localToMainPathPosition({3, 3}), (Cell{31, 30}));
    // The base cell is at (20, 30) of the deck and (600, 300) of the ground: 610 - 600 + 20 = 30,
    // 310 - 300 + 30 = 40.
    EXPECT_EQ(deck.mainToLocalRealPosition({610, 310}, true), (Point{30, 40}));
    EXPECT_EQ(deck.localToMainRealPosition({30, 40}, true), (Point{610, 310}));
    EXPECT_TRUE(deck.sameLevelWith(world->mainEnv()));

    hero->shiftTo(raft->childEnv(), Cell{2, 3});
    test.frames(1);
    test.tap(220, 160);
    EXPECT_EQ(world->take(), "3,3 tapped;");

    // In the sky, with the ground at half its size.
    raft->shiftTo(world->skyEnv());
    EXPECT_EQ(world->groundScale(), 0.5);
    EXPECT_TRUE(deck.inSky());
    EXPECT_FALSE(deck.sameLevelWith(world->mainEnv()));
    Point place{raft->x(), raft->y()};
    EXPECT_EQ(place, (Point{300, 150}));
    EXPECT_EQ(deck.mainToLocalRealPosition({200, 100}), (Point{200 - 150 + 20, 100 - 75 + 30}));
    EXPECT_EQ(deck.mainToLocalRealPosition({200, 100}, true), (Point{70, 55 + 150}));
    EXPECT_EQ(deck.localToMainRealPosition({20, 30}), (Point{600, 300}));
    EXPECT_EQ(deck.localToMainRealPosition({20, 30}, true), (Point{600, 300 - 150}));
}
