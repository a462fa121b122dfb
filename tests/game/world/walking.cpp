/*
 * Drives a walker frame by frame through a small world and checks which cells it reports, where
 * its cart stands and when it stops. A path passes through two queues: moveTo plans into
 * toWalkPath, and run moves a few cells at a time from there into walkingPath and reports them,
 * while addWalkSteps fills walkingPath directly. The cart's pathPosition runs ahead to the cell it
 * is heading for, and x and y slide after it with the clock. So a tick has to run the walker and
 * also let a frame pass.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "game/world/thing/WalkSupport.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

using Cells = std::vector<Cell>;

// Each cell is followed by a space, the last one too, so expected strings need that space at their
// end.
std::string text(const Cells& cells) {
    std::string result;
    for (Cell cell : cells) result += std::to_string(cell.x) + "," + std::to_string(cell.y) + " ";
    return result;
}

// Nothing but a thing with a walker.
struct Cart : Post {
    Ref<WalkSupport> walker;
    std::string reported;
    int blocked = 0;
    bool waits = false;

    // Being placed ends the step under way first, or the walker would go on sliding from the old
    // spot. With place false only the cell changes and the step continues.
    void setPathPosition(Cell cell, bool place = true) override {
        if (place) walker->endStep();
        Post::setPathPosition(cell, place);
    }

protected:
    void onMade() override {
        Post::onMade();
        walker = make<WalkSupport>(this);
        walker->sendPathCallback = {this, "report", [this](const Cells& cells) { reported += text(cells) + "| "; }};
        // The answer decides what becomes of the plan: true keeps it for another try at the next
        // run, false drops it.
        walker->errorCallback = {this, "blocked", [this](Cell) {
                                     ++blocked;
                                     return waits;
                                 }};
    }
    void onCreate() override {
        Post::onCreate();
        walker->create();
    }
    void onDispose() override {
        walker->dispose();
        Post::onDispose();
    }
};

struct WalkingTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    Cart* cart = nullptr;
    WalkSupport* walker = nullptr;

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("s", "maps/a");
        cart = world->addThing<Cart>("cart", "", 1, 1, {20, 30}, {});
        // A plain pointer, valid as long as the cart holds its reference.
        walker = cart->walker.get();
    }
    // Runs the walker for one frame.
    bool tick() {
        bool walks = walker->run();
        test.frames();
        return walks;
    }
    // How many ticks until it stands.
    int walk(int most = 500) {
        // The tick that finds it standing is not counted, and a walker that never stops gives back
        // the limit.
        int ticks = 0;
        while (ticks < most && tick()) ++ticks;
        return ticks;
    }
};

}  // namespace

TEST_F(WalkingTest, commitsAndReportsAFewCellsAtATime) {
    ASSERT_TRUE(walker->moveTo({20, 30}, {26, 24}));
    // So far this is only a plan; the first run commits it.
    EXPECT_FALSE(walker->walkingPath().size());
    tick();
    EXPECT_EQ(cart->reported, "21,29 22,28 23,27 | ");
    // It is on a cell from the moment it sets out for it.
    EXPECT_EQ(cart->pathPosition(), (Cell{21, 29}));
    EXPECT_LT(cart->x(), world->mainEnv()->pathInfo()->getRealPosition({21, 29}).x);
    EXPECT_EQ(cart->direction(), 3);
    tick();
    EXPECT_EQ(cart->reported, "21,29 22,28 23,27 | 24,26 25,25 26,24 | ");

    walk();
    EXPECT_EQ(cart->pathPosition(), (Cell{26, 24}));
    // A step of +1,-1 is 40 pixels to the right, so six of them lead from 400 to 640.
    EXPECT_EQ(cart->x(), 640);
    EXPECT_EQ(cart->y(), 200);
    EXPECT_FALSE(walker->moveTo({26, 24}, {26, 24}));
}

TEST_F(WalkingTest, keepsToTheClock) {
    struct {
        Cell goal;
        double pixels;
    } const cases[] = {{{50, 0}, 1200}, {{50, 60 - 1}, 594}};
    for (const auto& [goal, pixels] : cases) {
        cart->setPathPosition({20, 30});
        ASSERT_TRUE(walker->moveTo({20, 30}, goal));
        tick();
        Point from{cart->x(), cart->y()};
        // 48 frames of 1/24 second are 2000 ms, which makes 360 pixels at 0.18 per ms. Both goals
        // lie further off, so it is still walking when it is measured.
        for (int i = 0; i < 48; ++i) tick();
        double way = std::hypot(cart->x() - from.x, cart->y() - from.y);
        EXPECT_NEAR(way, 0.18 * 2000, 10) << goal.x << ',' << goal.y;
        walker->cancelWalking();
    }
    // In the sky all is smaller.
    cart->setEnv(world->skyEnv());
    cart->setPathPosition({20, 30});
    ASSERT_TRUE(walker->moveTo({20, 30}, {50, 0}));
    tick();
    double from = cart->x();
    for (int i = 0; i < 48; ++i) tick();
    EXPECT_NEAR(cart->x() - from, 0.09 * 2000, 6);
}

TEST_F(WalkingTest, aNewPathKeepsOrDropsTheStepsThatAreCommitted) {
    walker->moveTo({20, 30}, {26, 24});
    tick();
    cart->reported.clear();
    ASSERT_TRUE(walker->moveTo(cart->pathPosition(), {23, 30}));
    // It goes on from the last of them, or there would be a jump back.
    EXPECT_EQ(walker->toWalkPath().front(), (Cell{23, 28}));
    // {22,28} and {23,27} are left, as {21,29} is already under way.
    EXPECT_EQ(walker->walkingPath().size(), 2u);
    // The committed steps lead there anyway, so this succeeds without planning anything.
    EXPECT_TRUE(walker->moveTo(cart->pathPosition(), {23, 27}));
    EXPECT_TRUE(walker->toWalkPath().empty());

    walker->supportCancelWalkingSteps = true;
    ASSERT_TRUE(walker->moveTo(cart->pathPosition(), {21, 33}));
    EXPECT_TRUE(walker->walkingPath().empty());
    tick();
    // The new report begins with the cell the cart is on, which tells where the new path leaves
    // the old one.
    EXPECT_EQ(cart->reported.substr(0, 6), "21,29 ");
    walk();
    EXPECT_EQ(cart->pathPosition(), (Cell{21, 33}));
}

TEST_F(WalkingTest, aPlanThatComesToNothingLeavesTheStepsThatTheServerHas) {
    walker->supportCancelWalkingSteps = true;
    walker->moveTo({20, 30}, {26, 24});
    tick();
    // {23,27}, the end of the first three cells that were reported.
    const Cell last = *walker->lastWalkingPoint();
    ASSERT_TRUE(walker->moveTo(cart->pathPosition(), {21, 33}));
    EXPECT_EQ(*walker->lastWalkingPoint(), last);
    // Blocks the very first cell of the new plan, so nothing of it can be committed and the old
    // steps are walked to their end.
    world->mainEnv()->pathInfo()->mergePath(*gridOf({"#"}), 5, {0, 0, 1, 1}, walker->toWalkPath().front());
    cart->reported.clear();
    walk();
    EXPECT_EQ(cart->blocked, 1);
    EXPECT_EQ(cart->reported, "");
    EXPECT_EQ(cart->pathPosition(), last);
}

TEST_F(WalkingTest, goesItsWayWhereverItLooks) {
    walker->addWalkSteps({{21, 29}, {22, 28}});
    tick();
    const double x = cart->x(), y = cart->y();
    cart->setDirection(8);
    tick();
    // One frame is about 42 ms, so 7.56 pixels, still to the right: the way comes from the cells
    // and not from the direction.
    EXPECT_NEAR(cart->x(), x + 0.18 * 42, 3);
    EXPECT_EQ(cart->y(), y);
}

TEST_F(WalkingTest, stopsInFrontOfACellThatWasBlockedMeanwhile) {
    for (bool waits : {false, true}) {
        cart->setPathPosition({20, 30});
        cart->waits = waits;
        cart->blocked = 0;
        cart->reported.clear();
        ASSERT_TRUE(walker->moveTo({20, 30}, {26, 24}));
        PathInfo& ground = *world->mainEnv()->pathInfo();
        ground.mergePath(*gridOf({"#"}), 5, {0, 0, 1, 1}, {21, 29});
        // The block is noticed when the step is due, not when it is planned. A waiting cart asks
        // again in the second tick, hence two calls instead of one.
        EXPECT_FALSE(tick());
        EXPECT_FALSE(tick());
        EXPECT_EQ(cart->reported, "");
        EXPECT_EQ(cart->blocked, waits ? 2 : 1);
        EXPECT_EQ(walker->toWalkPath().empty(), !waits);
        ground.recoverAll();
        EXPECT_EQ(tick(), waits);
    }
}

TEST_F(WalkingTest, stepsOfTheServerReplaceThoseTheyBranchOffFrom) {
    const Cells committed{{21, 29}, {22, 28}, {23, 27}, {24, 26}};
    struct {
        bool cancels;
        Cells added;
        std::string left;
    } const cases[] = {
        {true, {{25, 25}}, "21,29 22,28 23,27 24,26 25,25 "},
        {true, {{22, 28}, {22, 27}}, "21,29 22,28 22,27 "},
        {true, {{40, 40}, {41, 40}}, "40,40 41,40 "},
        {false, {{22, 28}, {22, 27}}, "21,29 22,28 23,27 24,26 22,28 22,27 "},
        {true, {}, "21,29 22,28 23,27 24,26 "},
    };
    for (const auto& [cancels, added, left] : cases) {
        // Starts each case without the steps of the one before.
        walker->create();
        walker->supportCancelWalkingSteps = cancels;
        walker->addWalkSteps(committed);
        // The second case shares {22,28} with the committed steps: what follows it is cut, and
        // {22,27} is put there without repeating the shared cell. Steps that touch none of the old
        // ones, such as {40,40}, replace them all, but {25,25} is next to the last and is
        // appended.
        walker->addWalkSteps(added);
        EXPECT_EQ(text(walker->walkingPath()), left);
    }
}

TEST_F(WalkingTest, jumpsToAPathThatBeginsElsewhere) {
    walker->addWalkSteps({{40, 30}, {41, 30}});
    walk();
    EXPECT_EQ(cart->pathPosition(), (Cell{41, 30}));

    // The cell where it is already is stepped to like any other.
    walker->addWalkSteps({{41, 30}});
    EXPECT_LT(walk(), 5);
    EXPECT_EQ(cart->direction(), 2);
    EXPECT_EQ(cart->x(), 820);
    EXPECT_EQ(cart->y(), 410);
}

TEST_F(WalkingTest, endsItsStepsAtTheLastOrWhereItIs) {
    walker->addWalkSteps({{21, 29}, {22, 28}, {23, 27}});
    tick();
    tick();
    double x = cart->x();
    // False leaves the cart between two cells where it is; the default puts it on the last cell.
    walker->clearWalkSteps(false);
    test.frames(5);
    EXPECT_EQ(cart->x(), x);
    EXPECT_FALSE(walker->run());

    walker->addWalkSteps({{22, 28}, {23, 27}});
    tick();
    walker->clearWalkSteps();
    EXPECT_EQ(cart->pathPosition(), (Cell{23, 27}));
    EXPECT_EQ(cart->x(), 520);

    // With the last step under way it arrives.
    walker->addWalkSteps({{24, 26}});
    tick();
    ASSERT_LT(cart->x(), 560);
    walker->clearWalkSteps();
    EXPECT_EQ(cart->x(), 560);
}

TEST_F(WalkingTest, theCameraWalksOnWhileAKeyIsHeld) {
    world->setCamera(cart);
    world->setKeyboardMoveRequest(3);
    walker->addWalkSteps({{21, 29}});
    for (int i = 0; i < 24; ++i) EXPECT_TRUE(tick());
    // Steps from the key are committed singly, and {21,29} is missing because steps given by
    // addWalkSteps are not reported.
    EXPECT_EQ(cart->reported.substr(0, 16), "22,28 | 23,27 | ");
    // Without a stop between cells.
    EXPECT_NEAR(cart->x(), 400 + 0.18 * 1000, 8);
    world->setKeyboardMoveRequest(0);
    // A step of 40 pixels takes five to six frames, so it only finishes the one under way.
    EXPECT_LT(walk(), 8);

    // The grid ends there.
    cart->setPathPosition({1, 20});
    world->setKeyboardMoveRequest(8);
    walker->addWalkSteps({{0, 20}});
    EXPECT_LT(walk(), 8);
    EXPECT_EQ(cart->pathPosition(), (Cell{0, 20}));
}

TEST_F(WalkingTest, takesAShorterWayThatHasOpened) {
    PathInfo& ground = *world->mainEnv()->pathInfo();
    // The wall covers rows 5 to 55 of column 30. Going round its upper end means 26 rows up and 26
    // down, over 50 steps, while the straight way takes 20.
    const GridRows wall(51, "#");
    ground.mergePath(*gridOf(wall), 5, {0, 0, 1, 51}, {30, 5});
    ASSERT_TRUE(walker->moveTo({20, 30}, {40, 30}));
    EXPECT_GT(walker->toWalkPath().size(), 50u);
    ground.recoverAll();
    walk();
    EXPECT_EQ(cart->pathPosition(), (Cell{40, 30}));
    // Each reported cell has exactly one comma, so this counts cells.
    EXPECT_LT(std::count(cart->reported.begin(), cart->reported.end(), ','), 24);
}
