/*
 * Checks where the world puts its view: within the map, scrolling, following a camera and shaking,
 * and what the view's place means for things entering it and for their depth order. ViewTest
 * builds a world in a 400 x 300 view and enters a scene. Time moves only when a test advances it,
 * so the tests can compare every step of a movement and count ticks exactly.
 */
#include <gtest/gtest.h>

#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct MapWatcher : PlainWorld {
    int timesMoved = 0;
    void onMapMoved() override { ++timesMoved; }
};

struct ViewTest : testing::Test {
    TestStage test{400, 300};
    Ref<MapWatcher> world = make<MapWatcher>();

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
    }
    Post* add(const std::string& name, Cell cell, Env* env = nullptr) {
        return world->addThing<Post>(name, "", 1, -1, cell, {}, env);
    }
    // The container is pushed against the view: at x = -100 the view begins at 100.
    Point view() { return Point{-world->envContainer()->x(), -world->envContainer()->y()}; }
    // What the point was before and after each of the next changes.
    template <class F>
    std::vector<Point> changes(F point, int milliseconds) {
        // The starting point is always the first entry, so a size of 1 means that nothing moved.
        std::vector<Point> seen{point()};
        for (int i = 0; i < milliseconds; ++i) {
            test.advance(1);
            if (point() != seen.back()) seen.push_back(point());
        }
        return seen;
    }
    std::vector<Point> scrolling(int milliseconds) {
        return changes([&] { return view(); }, milliseconds);
    }
    std::string order(Env& env) {
        std::string names;
        // The environment also holds a child without a name, shown as "_".
        for (int i = 0; i < env.count(); ++i) names += env.at(i)->name().empty() ? "_" : env.at(i)->name();
        return names;
    }
};

}  // namespace

TEST_F(ViewTest, staysOnTheMap) {
    // A map of 1200 x 580 pixels.
    EXPECT_EQ(view(), (Point{0, 150}));  // where a new scene begins
    struct Case {
        double x, y;
        bool centred;
        Point view;
    };
    // The largest view position is 1200 - 400 and 580 - 300. Fractions are cut, and a centred
    // request gives up half the view: 500 - 200 and 250 - 150.
    for (const Case& each : {Case{100.7, 50, false, {100, 50}}, Case{5000, 5000, false, {800, 280}},
                             Case{-5, -5, false, {0, 0}}, Case{500, 250, true, {300, 100}}}) {
        world->setViewPos(each.x, each.y, false, each.centred);
        EXPECT_EQ(view(), each.view);
        EXPECT_EQ(world->plainMap().viewPos, each.view);
        // Things count as in view up to 50 pixels beyond each side.
        EXPECT_EQ(world->viewRect(), (Rect{each.view.x - 50, each.view.y - 50, 500, 400}));
    }
    world->cfg_showTopBlankArea = true;
    world->setViewPos(0, -500);
    EXPECT_EQ(view(), (Point{0, -150}));

    world->resize(2000, 1000);
    EXPECT_EQ(view(), (Point{0, -150}));
    world->cfg_showTopBlankArea = false;
    world->setViewPos(90, 90);
    // The view is now larger than the map, so no room is left to move and both axes end at 0.
    EXPECT_EQ(view(), (Point{0, 0}));
}

TEST_F(ViewTest, scrollsAFifthOfTheWayAtATime) {
    world->setViewPos(100, 100);
    world->setViewPos(201, 99, true);
    EXPECT_EQ(view(), (Point{100, 100}));
    auto steps = scrolling(1000);
    ASSERT_GT(steps.size(), 3u);
    // A fifth of 101 is 20.2, rounded up to 21, then a fifth of 80 is 16. Rounding up also lets y
    // cover its single pixel; cut to 0, it would never arrive.
    EXPECT_EQ(steps[1], (Point{121, 99}));
    EXPECT_EQ(steps[2], (Point{137, 99}));
    EXPECT_EQ(steps.back(), (Point{201, 99}));
    EXPECT_EQ(world->plainMap().viewPos, (Point{201, 99}));

    // A jump ends it.
    world->setViewPos(300, 100, true);
    world->setViewPos(10, 10);
    EXPECT_EQ(scrolling(200).size(), 1u);
}

TEST_F(ViewTest, leavesTheCameraSomeRoom) {
    Post* hero = add("hero", {36, 36});  // at (600, 420)
    world->setCamera(hero);
    test.frames(1);
    EXPECT_EQ(view(), (Point{400, 270}));  // at once

    hero->setXY(670, 380);
    int moved = world->timesMoved;
    // Centring would need (470, 230), which is 70 and 40 away and within the room, so the view
    // stays.
    EXPECT_EQ(scrolling(500).size(), 1u);
    EXPECT_EQ(world->timesMoved, moved + 1);  // confirmed
    hero->setXY(700, 380);
    // Centring needs x = 500, 100 away. The view moves only until 80 are left, and y, 40 away,
    // does not move at all.
    EXPECT_EQ(scrolling(1000).back(), (Point{420, 270}));

    // One request without animation counts for all.
    hero->setXY(500, 250);
    world->adjustViewPos(false);
    world->adjustViewPos();
    test.frames(1);
    // A jump centres the hero fully, without leaving the room.
    EXPECT_EQ(view(), (Point{300, 100}));

    world->cfg_MapMoveStartOffsetX = world->cfg_MapMoveStartOffsetY = 0;
    hero->setXY(510, 260);
    EXPECT_EQ(scrolling(1000).back(), (Point{310, 110}));
    world->setCamera(nullptr);
    hero->setXY(600, 300);
    EXPECT_EQ(scrolling(500).size(), 1u);
}

TEST_F(ViewTest, aFlyingCameraIsShownInTheMiddle) {
    world->cfg_skyModeGroundScale = 1;
    Post* bird = add("bird", {36, 36}, world->skyEnv());
    world->setCamera(bird);
    test.frames(1);
    // Half of the height of the sky higher.
    EXPECT_EQ(view(), (Point{400, 195}));
    bird->setXY(610, 420);
    // Ten pixels are followed at once: a flying camera gets no room.
    EXPECT_EQ(scrolling(500).back(), (Point{410, 195}));
}

TEST_F(ViewTest, shakesTheMapAlone) {
    auto map = [&] { return Point{world->map()->x(), world->map()->y()}; };
    world->shake();
    test.advance(40);
    world->shake();  // from the start
    std::vector<Point> seen = changes(map, 400);
    const std::vector<Point> shaking{{-5, -5}, {5, 5}, {5, -5}, {-5, 5}, {-5, -5}, {5, 5},
                                     {-3, -3}, {3, 3}, {3, -3}, {-3, 3}, {0, 0}};
    ASSERT_GE(seen.size(), shaking.size());
    // Only the end is compared, because seen begins with wherever the first, interrupted shake had
    // put the map.
    EXPECT_EQ(std::vector(seen.end() - shaking.size(), seen.end()), shaking);
    EXPECT_EQ(view(), (Point{0, 150}));

    // A new scene stands still.
    world->shake();
    test.advance(40);
    world->enterScene("next", "maps/b");
    EXPECT_EQ(map(), Point());
    EXPECT_EQ(changes(map, 300).size(), 1u);
}

TEST_F(ViewTest, thingsComeIntoViewWithIt) {
    test.frames(7);                    // the next tick has the number 7
    Post* far = add("far", {55, 45});  // at (800, 700)
    far->setXY(800, 400);
    far->updateInViewState();
    ASSERT_FALSE(far->inView());
    // Things now count as in view from x = 450 to 950, which takes in 800, but this is looked at
    // only on ticks divisible by 6: 7 to 11 pass, 12 finds it.
    world->setViewPos(500, 200);
    test.frames(5);
    EXPECT_FALSE(far->inView());
    test.frames(1);
    EXPECT_TRUE(far->inView());
    EXPECT_TRUE(far->stage());
    EXPECT_EQ(far->timesSeen, 1);
}

TEST_F(ViewTest, whatStandsLowerCoversWhatIsBehind) {
    world->setViewPos(300, 150);
    Env& env = *world->mainEnv();
    test.frames(1);  // the first tick sorts all
    Post *a = add("a", {36, 36}), *b = add("b", {35, 35});
    add("c", {34, 34});
    Post* d = add("d", {37, 37});
    add("e", {34, 34});
    d->iDepth = -15;         // beneath all
    b->iDistToPlayer = 301;  // too far to matter often
    ASSERT_EQ(order(env), "_abcde");
    test.frames(5);
    EXPECT_EQ(order(env), "_abcde");
    test.frames(1);
    // b keeps its place; c and e, on one line, keep their order.
    EXPECT_EQ(order(env), "_dbcea");

    test.frames(120 - 7);
    EXPECT_EQ(order(env), "_dbcea");
    // This is tick 120, which sorts the distant things as well, so b at y = 400 gets between e and
    // a.
    test.frames(1);
    EXPECT_EQ(order(env), "_dceba");

    // Nobody asks: nothing is sorted.
    a->setXY(a->x(), 10);
    test.frames(12);
    EXPECT_EQ(order(env), "_dceba");
    env.iDepthChanged = true;
    test.frames(6);
    // At y = 10 a moves to the back, just above d with its low iDepth. Tick 138 is an ordinary
    // sort, so b again keeps its place.
    EXPECT_EQ(order(env), "_dacbe");
}
