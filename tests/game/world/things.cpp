/*
 * Checks how pooled objects end one life and begin another, how references and status listeners
 * cope with that, and how a thing in a scene follows the view, its cell and the pointer. Spark is
 * a bare source of status and Watcher a listener that can change the dispatcher while it is being
 * told. Witness writes its callbacks into a string, which the tests compare as a whole, so order
 * and repetition count too. InAScene enters a scene first, and post() then adds Witnesses to it.
 */
#include "game/world/thing/Thing.h"

#include <gtest/gtest.h>

#include "game/world/thing/MovingTarget.h"
#include "game/world/thing/StatusDispatcher.h"
#include "stage/loop/Clock.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace game;

namespace {

struct Spark : LiveObject {
    Spark() = default;
    std::function<void()> onEnd;
    void onDispose() override {
        if (onEnd) onEnd();
    }
};

Ref<Spark> spark() {
    Ref<Spark> made = Pool::getInstance<Spark>();
    made->create({});
    return made;
}

// A thing that writes down what it is told.
struct Witness : Thing {
    std::string told;
    bool hovered = false;

    // Cleared when a life begins and not when it ends, so a test can still read told after
    // dispose(), while a reused Witness starts empty.
    void onCreate() override {
        told.clear();
        hovered = false;
        setOutline({0, 0, 34, 80});
    }
    void onDispose() override { leaveWorld(); }
    void onEnterView() override { told += "enter "; }
    void onLeaveView() override { told += "leave "; }
    bool hoverTest() override { return hovered; }
    void rollOverHandler() override { told += "over "; }
    void rollOutHandler() override { told += "out "; }
    void movePointer() { onMouseMove(); }
    void leavePointer() { onRollOut(); }
    static bool hovers(const Bitmap& view) { return hoversPixels(view); }
};

struct InAScene : testing::Test {
    InAScene() {
        test.stage.add(world);
        world->create();
        world->resize(1280, 720);
        world->enterScene("village", "village");
    }
    Witness* post(const std::string& name, Cell cell = {30, 30}, Env* env = nullptr) {
        return world->addThing<Witness>(name, "", 7, -1, cell, {}, env);
    }
    test::TestStage test;
    Ref<test::PlainWorld> world = make<test::PlainWorld>();
};

struct Watcher : Object {
    std::string heard;
    std::function<void()> then;  // once
    void onStatus(Spark& source) {
        EXPECT_FALSE(source.disposed());
        heard += '*';
        // The function is taken out before it runs. A dispatch started from inside it reaches this
        // listener again and would otherwise recurse without end.
        if (auto now = std::exchange(then, nullptr)) now();
    }
    // Each call builds a new listener, so removing one works by comparing object and method, not
    // by keeping the value that was added.
    StatusListener callback() { return {this, &Watcher::onStatus}; }
};

}  // namespace

TEST(LiveObjects, LiveAgainAfterTheyAreDisposed) {
    Ref<Spark> first = spark(), second = spark();
    // Versions count lives across both objects: 0 and 1 here, then 2 for the second life of first.
    EXPECT_EQ(first->version(), 0);
    EXPECT_EQ(second->version(), 1);
    EXPECT_EQ(first->data()->size(), 0u);
    second->dispose();
    first->dispose();
    // Were first put into the pool twice by this, the third spark() below would hand it out again.
    first->dispose();
    EXPECT_TRUE(first->disposed());
    EXPECT_EQ(spark(), first);  // the last one given back
    EXPECT_EQ(first->version(), 2);
    EXPECT_EQ(spark(), second);
    EXPECT_NE(spark(), first);
}

TEST(LiveObjects, StayOutOfThePoolWhileTheyAreHeldOrBusy) {
    Ref<Spark> held = spark();
    held->addRef();
    held->addRef();
    held->dispose();
    held->releaseRef();
    EXPECT_NE(spark(), held);
    held->releaseRef();
    // Two addRef() calls are answered by three releases. The surplus one must neither upset the
    // count nor keep held from being reused.
    held->releaseRef();
    EXPECT_EQ(spark(), held);

    held->addRef();
    Ref<Spark> other;
    // The last reference goes while dispose() is still running. The object may enter the pool only
    // after onDispose() has returned, or spark() would revive it halfway through its end.
    held->onEnd = [&] {
        held->releaseRef();
        other = spark();
    };
    held->dispose();
    EXPECT_NE(other, held);
    // The function refers to locals of this test, and held outlives them in the pool.
    held->onEnd = nullptr;
    EXPECT_EQ(spark(), held);
}

TEST_F(InAScene, ReferencesRememberOneLife) {
    Witness* thing = post("a");
    ThingRef ref(thing);
    MovingTarget target(thing);
    EXPECT_EQ(ref.thing(), thing);
    EXPECT_EQ(target.position(), (Cell{30, 30}));
    EXPECT_EQ(target, MovingTarget(thing));
    thing->dispose();
    EXPECT_FALSE(target);
    EXPECT_EQ(target, MovingTarget());
    // The rest proves something only if the pool gives back the same object: the address is equal,
    // yet ref must see that the life is another.
    ASSERT_EQ(post("b"), thing);
    EXPECT_EQ(ref.thing(), nullptr);
    ref.setThing(thing);
    EXPECT_EQ(ref.thing(), thing);
    EXPECT_NE(MovingTarget(Cell{1, 2}), MovingTarget(Cell{2, 1}));
    EXPECT_EQ(MovingTarget(Cell{1, 2}), MovingTarget(Cell{1, 2}));
}

TEST_F(InAScene, ReferencesExpireAfterThreeSeconds) {
    Witness *first = post("a"), *second = post("b");
    ThingRef enemy;
    enemy.setIfNullOrExpired(first);
    test.advance(1000);
    enemy.setIfNullOrExpired(second);
    EXPECT_EQ(enemy.thing(), first);
    test.advance(1500);
    enemy.setThing(first);  // the same again does not count
    test.advance(1000);
    // 3500 ms have passed since first was set. Had the refused call at 1000 or the repeated one at
    // 2500 restarted the time, first would still be held.
    enemy.setIfNullOrExpired(second);
    EXPECT_EQ(enemy.thing(), second);
}

TEST(StatusListeners, MayChangeWhileTheyAreTold) {
    Ref<Spark> source = spark();
    StatusDispatcher dispatcher;
    auto first = make<Watcher>(), second = make<Watcher>(), third = make<Watcher>();
    auto add = [&](const Ref<Watcher>& one) { dispatcher.addListener(StatusType::DRAW, one->callback()); };
    auto remove = [&](const Ref<Watcher>& one) { dispatcher.removeListener(StatusType::DRAW, one->callback()); };
    auto heard = [&] { return first->heard + ' ' + second->heard + ' ' + third->heard; };
    add(first);
    add(first);
    add(second);
    first->then = [&] {
        remove(first);
        add(third);
    };
    dispatcher.dispatch(*source, StatusType::DRAW);
    // Added twice, first is told once. It removes itself without second being skipped, and third,
    // added during the dispatch, is still told by it.
    EXPECT_EQ(heard(), "* * *");
    dispatcher.dispatch(*source, StatusType::DYING);
    EXPECT_EQ(heard(), "* * *");

    // A dispatch within a dispatch, in which those told already go.
    second->then = [&] {
        dispatcher.dispatch(*source, StatusType::DRAW);
        remove(second);
    };
    // The inner dispatch tells second and third, then the outer one goes on to third: two more
    // marks for each of them.
    dispatcher.dispatch(*source, StatusType::DRAW);
    EXPECT_EQ(heard(), "* *** ***");

    // What listens to the next life is not told of this one.
    third->then = [&] {
        dispatcher.clear();
        add(first);
    };
    dispatcher.dispatch(*source, StatusType::DRAW);
    EXPECT_EQ(heard(), "* *** ****");
}

TEST_F(InAScene, OnlyWhatIsInViewIsOnTheLayer) {
    Witness* thing = post("a");
    EXPECT_EQ(thing->told, "enter ");
    EXPECT_EQ(thing->parent(), world->mainEnv());
    double edge = world->viewRect().right();
    thing->setXY(edge + 1, 300);
    thing->updateInViewState();
    EXPECT_EQ(thing->told, "enter leave ");
    EXPECT_FALSE(thing->parent());
    thing->setXY(edge - 1, 300);
    thing->updateInViewState();
    // A second update without a change must not report another entry.
    thing->updateInViewState();
    EXPECT_EQ(thing->told, "enter leave enter ");
    EXPECT_TRUE(thing->parent());
    thing->setDisplay(false);
    thing->updateInViewState();
    EXPECT_FALSE(thing->parent());
    thing->setDisplay(true);
    // Being displayed is separate from being in view: the parent returns without an update, and no
    // callback is told.
    EXPECT_TRUE(thing->parent());
    EXPECT_EQ(thing->told, "enter leave enter ");
}

TEST_F(InAScene, TheFullLookComesBackAfterTheSubstitute) {
    Witness* thing = post("a");
    thing->told.clear();
    thing->setIconized(true);
    EXPECT_EQ(thing->told, "");
    thing->setIconized(false);
    EXPECT_EQ(thing->told, "leave enter ");
    EXPECT_TRUE(thing->inView() && thing->parent());
}

TEST_F(InAScene, CellsGiveThingsTheirPlaceAndLook) {
    // Rows come first, so this is cell {31, 30}. It is set before the scene is entered, and a
    // thing standing on it gets alpha 0.6.
    world->plainMap().rows[30][31] = '1';
    world->enterScene("town", "town");
    Witness* thing = post("a", {31, 30});
    EXPECT_EQ(thing->alpha(), 0.6);
    EXPECT_EQ(thing->envX(), 620);
    EXPECT_EQ(thing->envY(), 310);
    world->mainEnv()->iDepthChanged = false;
    // With false only the cell changes: alpha returns to 1 and the depth is marked as changed, but
    // x stays 620.
    thing->setPathPosition({30, 30}, false);
    EXPECT_TRUE(world->mainEnv()->iDepthChanged);
    EXPECT_EQ(thing->alpha(), 1);
    EXPECT_EQ(thing->envX(), 620);
    thing->setXY(100, 20.5);
    thing->iDepth = -3;
    // The weight is y * 1000 + iDepth * 1e7, here 20.5 and -3, so iDepth outweighs usual
    // differences in y.
    EXPECT_EQ(thing->sortWeight(), 20500 - 3e7);

    thing->setEnv(world->skyEnv());
    EXPECT_EQ(thing->parent(), world->skyEnv());
    EXPECT_EQ(thing->screenY(), int(world->envContainer()->y()) + 20 - world->cfg_skyHeight);
    world->setSkyMode(true);
    thing->setXY(100, 20.5);
    EXPECT_EQ(thing->globalX(), 200);
    EXPECT_EQ(thing->globalY(), 41);
    EXPECT_EQ(thing->visualGlobalX(), 100);
}

TEST_F(InAScene, ThePointerFindsTheThingBehindTransparentPixels) {
    Witness *front = post("front"), *behind = post("behind"), *bird = post("bird", {30, 30}, world->skyEnv());
    front->told = behind->told = bird->told = "";
    behind->hovered = true;
    front->movePointer();
    // The repeated move must not tell behind "over " again.
    front->movePointer();
    EXPECT_EQ(world->hoverThing(), behind);
    bird->hovered = true;
    front->movePointer();
    EXPECT_EQ(behind->told, "over out ");
    EXPECT_EQ(bird->told, "over ");
    front->leavePointer();  // not the one that is hovered
    EXPECT_EQ(world->hoverThing(), bird);
    // A thing that goes while hovered is rolled out first and leaves no pointer to itself in the
    // world.
    bird->dispose();
    EXPECT_EQ(bird->told, "over out ");
    EXPECT_EQ(world->hoverThing(), nullptr);
    front->hovered = true;
    front->movePointer();
    front->leavePointer();
    EXPECT_EQ(front->told, "over out ");
    EXPECT_EQ(world->hoverThing(), nullptr);
}

TEST_F(InAScene, ThePointerMeetsPixelsNearIt) {
    auto picture = make<Image>(40, 40, 0x1DFFFFFF);  // too faint to be meant
    picture->setPixel(20, 20, 0x1EFFFFFF);
    auto view = make<Bitmap>(picture);
    test.stage.add(view);
    view->setPosition(100, 100);
    // The one pixel with alpha 0x1E lies at (120, 120) on the stage. It is met from 7 pixels
    // before it to 8 after it on each axis, so 113 and 128 hit while 112 and 129 miss. The area is
    // a square: the corner (128, 128) counts.
    for (auto [x, y, met] :
         {std::tuple(120, 120, true), {128, 128, true}, {129, 120, false}, {113, 113, true}, {120, 112, false}}) {
        test.moveTo(x, y);
        EXPECT_EQ(Witness::hovers(*view), met) << x << ' ' << y;
    }
    view->setImage({});
    EXPECT_FALSE(Witness::hovers(*view));
}
