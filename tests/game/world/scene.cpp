/*
 * Tests how a world loads a scene, keeps its things and clears them away again, and how the sky
 * and the ground relate. Each test starts from an empty world on a stage; start() then enters a
 * first scene, and add() puts simple things into it. What the world announces is gathered in
 * heard, and the errors it catches itself go to the log of LoggingWorld. Several tests rest on two
 * facts: an empty layer still holds one child, its bottom layer, and a disposed thing may come
 * back as the same object under another name.
 */
#include <gtest/gtest.h>

#include "game/world/thing/CritterBase.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct LoggingWorld : PlainWorld {
    std::string log;
    void onError(const std::string& kind, const std::string& text) override { log += kind + ": " + text; }
};

struct SceneTest : testing::Test {
    TestStage test{400, 300};
    Ref<LoggingWorld> world = make<LoggingWorld>();
    std::string heard;

    void SetUp() override {
        test.stage.add(world);
        // Listening starts before create(), so that the events of the very first scene are heard
        // too.
        for (Name type : {WorldEvent::LOAD_SCENE_COMPLETE, WorldEvent::LOAD_SCENE_ERROR, WorldEvent::SKY_MODE_ON,
                          WorldEvent::SKY_MODE_OFF})
            world->listen(type, {world.get(), "log", [this](Event& event) {
                                     heard += std::string(event.type().text()) + " " +
                                              dynamic_cast<WorldEvent&>(event).text + ";";
                                 }});
    }
    void start() {
        world->create();
        world->resize(400, 300);
        world->enterScene("first", "maps/a");
        world->setViewPos(400, 200);
        // Forgets the event of the first scene, so a test hears only what it causes itself.
        heard.clear();
    }
    Post* add(const std::string& name, int type = 1, int index = -1, Env* env = nullptr, Cell cell = {35, 35}) {
        return world->addThing<Post>(name, "", type, index, cell, {}, env);
    }
};

}  // namespace

TEST_F(SceneTest, loadsOneSceneAfterAnother) {
    // A world that is not created refuses a scene and must not be left in the state of loading
    // one.
    EXPECT_THROW(world->enterScene("s", "maps/a"), Error);
    EXPECT_FALSE(world->loadingScene());
    world->create();
    world->resize(400, 300);

    world->plainMap().offset = {7, 9};
    world->enterScene("s", "maps/a");
    // Without a third argument the second one serves for both.
    EXPECT_EQ(world->plainMap().loaded, "maps/a, maps/a");
    EXPECT_EQ(heard, "loadSceneComplete ;");
    EXPECT_EQ(world->sceneId(), "s");
    EXPECT_EQ(world->mainEnv()->name(), "s");
    EXPECT_EQ(world->envContainer()->parent()->x(), 7);
    // The sky has the same cells, but knows no walls.
    EXPECT_EQ(world->skyEnv()->pathInfo()->pathWidth(), 60);
    // Compares addresses: the sky shares the very grid of the ground, so a change to one is a
    // change to both.
    EXPECT_EQ(&world->skyEnv()->pathInfo()->pathData(), &world->mainEnv()->pathInfo()->pathData());

    world->enterScene("t", "later", "maps/b");
    EXPECT_EQ(world->plainMap().loaded, "later, maps/b");
    // While the map is on its way the old scene keeps its id; the new one counts only when its map
    // is there.
    EXPECT_TRUE(world->loadingScene());
    EXPECT_EQ(world->sceneId(), "s");

    heard.clear();
    world->enterScene("u", "broken");
    EXPECT_EQ(heard, "loadSceneError broken: no such map;");
    // A map that fails is announced but does not end the loading. The next enterScene() that
    // succeeds does.
    EXPECT_TRUE(world->loadingScene());
    world->enterScene("t", "maps/b");
    EXPECT_EQ(world->sceneId(), "t");
}

TEST_F(SceneTest, knowsItsThingsByNameAndByNumber) {
    start();
    Post* wolf = add("wolf@3", 2);
    Post* tree = add("tree", 7);
    Post* late = add("late", 2, 50);
    Post* deer = add("deer@1", 2);
    EXPECT_EQ(wolf->iDefId, "wolf");
    EXPECT_EQ(world->findThingByDefId("deer"), deer);
    // The world gives out numbers from one counter for all types, so the tree of type 7 takes the
    // 1 between wolf and deer. The 50 that was asked for does not move the counter, and deer gets
    // 2.
    EXPECT_EQ(std::vector({wolf->iTypedIndex, tree->iTypedIndex, deer->iTypedIndex}), std::vector({0, 1, 2}));
    EXPECT_EQ(world->findThing("tree"), tree);
    EXPECT_EQ(world->findThing(2, 50), late);
    EXPECT_EQ(world->findThing(7, 50), nullptr);
    EXPECT_EQ(world->thingsByType(2).size(), 3u);

    // The old one leaves before the new one is there, and may be the same object in another life.
    int32_t life = wolf->version();
    Post* again = add("wolf@3", 2, 8);
    EXPECT_EQ(again, wolf);
    EXPECT_NE(again->version(), life);
    EXPECT_EQ(world->findThing(2, 0), nullptr);
    EXPECT_EQ(world->findThing(2, 8), again);

    // One that took another's number is not lost with that.
    Post* heir = add("heir", 2, 8);
    again->dispose();
    EXPECT_EQ(world->findThing("wolf@3"), nullptr);
    EXPECT_EQ(world->findThing(2, 8), heir);
    EXPECT_EQ(world->things().size(), 4u);
}

TEST_F(SceneTest, aThingLeavesWhateverGoesWrong) {
    start();
    Post* stubborn = add("stubborn", 3, 4);
    ASSERT_TRUE(stubborn->parent());
    // Makes the thing throw while it is disposed of. The world reports that and still takes it out
    // of its lists and its layer.
    stubborn->breaks = true;
    world->removeThing(stubborn);
    EXPECT_EQ(world->log, "removeThing: stubborn|will not go");
    EXPECT_TRUE(world->things().empty());
    EXPECT_EQ(world->findThing(3, 4), nullptr);
    EXPECT_FALSE(stubborn->parent());

    add("another")->breaks = true;
    Post* good = add("good");
    world->log.clear();
    world->enterScene("next", "maps/b");
    // The text after the bar is left out; here it matters who failed and in which step. The
    // failure must not keep the good one from being disposed of, nor leave the world in its state
    // of cleaning up.
    EXPECT_EQ(world->log.substr(0, world->log.find('|')), "disposeThings: another");
    EXPECT_TRUE(good->disposed());
    EXPECT_TRUE(world->things().empty());
    EXPECT_FALSE(world->cleaningUp());
}

namespace {

struct Stillborn : Post {
    // Fails halfway through addThing(), when the world has already begun to take the thing in.
    void onCreate() override { throw Error("not today"); }
};
// Leaves something behind.
struct Parent : Post {
    // Holds on to the child, so that it can still be asked about after the world has let go of it.
    Ref<Thing> child;
    void onDispose() override {
        child = world()->addThing<Post>("child", "", 1, -1, {35, 35}, {});
        Post::onDispose();
    }
};

}  // namespace

TEST_F(SceneTest, aThingIsAddedWholeOrNotAtAll) {
    start();
    // The error reaches the caller, and the thing is found neither in the list nor by its number
    // nor in the layer, where the bottom layer alone remains.
    EXPECT_THROW(world->addThing<Stillborn>("it", "", 1, 5, {35, 35}, {}), Error);
    EXPECT_TRUE(world->things().empty());
    EXPECT_EQ(world->findThing(1, 5), nullptr);
    EXPECT_EQ(world->mainEnv()->count(), 1);
}

TEST_F(SceneTest, thingsMayGoAndComeWhileTheyAreWalked) {
    start();
    for (const char* name : {"a", "b", "c"}) add(name);
    int met = 0;
    for (const Ref<Thing>& each : world->things()) {
        ++met;
        // The first round removes all three, among them the one the outer walk stands on. The walk
        // must go on over what was there when it began, so it still meets three.
        for (const Ref<Thing>& other : world->thingsByType(1)) world->removeThing(other.get());
        EXPECT_TRUE(met > 1 || !each->parent());
    }
    EXPECT_EQ(met, 3);
}

TEST_F(SceneTest, whatIsAddedWhileClearingGoesToo) {
    start();
    Ref<Parent> parent = world->addThing<Parent>("parent", "", 1, -1, {35, 35}, {});
    // The child appears while its parent is being disposed of, so a clearing that went once
    // through the things it began with would miss it.
    world->reset();
    ASSERT_TRUE(parent->child);
    EXPECT_TRUE(parent->child->disposed());
    EXPECT_TRUE(world->things().empty());
}

// Who listens to the end of a creature cannot keep it from ending.
TEST_F(SceneTest, aFailingListenerLeavesNothingBehind) {
    start();
    test.keepErrors = true;
    auto* wolf = world->addThing<CritterBase>("wolf", "", 1, -1, {35, 35}, {});
    bool other = false;
    // The failing listener is registered first, so the second shows that the call goes on after an
    // error.
    wolf->addStatusListener(StatusType::DISPOSED, {world.get(), "bad", [](LiveObject&) { throw Error("oh"); }});
    wolf->addStatusListener(StatusType::DISPOSED, {world.get(), "good", [&](LiveObject&) { other = true; }});
    world->removeThing(wolf);
    EXPECT_TRUE(other);
    EXPECT_EQ(test.errors, std::vector<std::string>{"oh"});
    EXPECT_EQ(dynamic_cast<Container*>(world->mainEnv()->at(0))->count(), 0) << "its shadow";
}

TEST_F(SceneTest, clearingFreesTheGround) {
    start();
    PathInfo& ground = *world->mainEnv()->pathInfo();
    // Blocks 2 x 2 cells from (10, 10) on, in the name of layer 5; (11, 11) is the last of them.
    ground.mergePath(*gridOf({"##", "##"}), 5, {0, 0, 2, 2}, {10, 10});
    ASSERT_TRUE(ground.isBlock({11, 11}));
    add("a");
    add("b", 1, -1, world->skyEnv());
    world->reset();
    EXPECT_FALSE(ground.isBlock({11, 11}));
    EXPECT_EQ(ground.getPathValue({11, 11})->env, 0);
    EXPECT_EQ(world->mainEnv()->count(), 1);  // the bottom layer
    EXPECT_EQ(world->skyEnv()->count(), 1);
}

TEST_F(SceneTest, theSkyShrinksTheGround) {
    start();
    Post* bird = add("bird", 1, -1, world->skyEnv(), {40, 40});
    EXPECT_EQ(bird->x(), 600);
    EXPECT_EQ(bird->y(), 500);
    world->setSkyMode(false);
    EXPECT_EQ(heard, "");

    // Sky mode follows the layer of the camera: a camera in the sky turns it on, and its return to
    // the ground turns it off again.
    world->setCamera(bird);
    EXPECT_EQ(heard, "skyModeOn ;");
    EXPECT_EQ(world->groundScale(), 0.5);
    EXPECT_EQ(world->mainEnv()->scaleX(), 0.5);
    EXPECT_EQ(world->plainMap().scale, 0.5);
    // Things of the sky move with the scale of the ground, (600, 500) to (300, 250), while
    // globalX() keeps the place at full size.
    EXPECT_EQ(bird->x(), 300);
    EXPECT_EQ(bird->y(), 250);
    EXPECT_EQ(bird->globalX(), 600);
    // At half size 400 pixels of the screen cover 800 of the ground; the view reaches 100 further.
    EXPECT_EQ(world->viewRect().width, 900);

    bird->setEnv(world->mainEnv());
    EXPECT_EQ(heard, "skyModeOn ;skyModeOff ;");
    EXPECT_EQ(world->groundScale(), 1);
}

TEST_F(SceneTest, flatThingsLieBeneathAllOthers) {
    start();
    Env& env = *world->mainEnv();
    Post* post = add("post");
    DisplayObject* layer = env.at(0);
    // They are added out of order, and one of them twice, to show that the kind decides the place
    // and that a second adding makes no second child.
    auto beneath = make<Container>(), under = make<Container>(), lowest = make<Container>(), top = make<Container>();
    env.addToBottomLayer(under, Env::Bottom::UNDER_LAYER);
    env.addToBottomLayer(beneath, Env::Bottom::BENEATH);
    env.addToBottomLayer(top, Env::Bottom::TOP);
    env.addToBottomLayer(lowest, Env::Bottom::LOWEST);
    env.addToBottomLayer(under, Env::Bottom::UNDER_LAYER);
    ASSERT_EQ(env.count(), 4);
    EXPECT_EQ(env.at(0), beneath.get());
    EXPECT_EQ(env.at(1), under.get());
    EXPECT_EQ(env.at(2), layer);
    EXPECT_EQ(env.at(3), post);
    EXPECT_EQ(lowest->parent(), layer);
    EXPECT_EQ(lowest->parent()->indexOf(top.get()), 1);
}

TEST_F(SceneTest, placesOfTheSkyAreThoseOfTheGroundBelow) {
    start();
    world->setSkyMode(true);
    const Env &main = *world->mainEnv(), &sky = *world->skyEnv();
    EXPECT_EQ(main.mainToLocalRealPosition({80, 40}, true), (Point{80, 40}));
    EXPECT_EQ(sky.mainToLocalRealPosition({80, 40}), (Point{40, 20}));
    // With the flag 150 is added after the shrinking: 40 * 0.5 + 150 = 170.
    EXPECT_EQ(sky.mainToLocalRealPosition({80, 40}, true), (Point{40, 170}));
    EXPECT_EQ(sky.localToMainRealPosition({40, 20}), (Point{80, 40}));
    // The way back takes the 150 off after the growing: 20 / 0.5 - 150 = -110.
    EXPECT_EQ(sky.localToMainRealPosition({40, 20}, true), (Point{80, -110}));
    EXPECT_EQ(sky.mainToLocalPathPosition({3, 4}), (Cell{3, 4}));
    EXPECT_FALSE(sky.sameLevelWith(&main));
    EXPECT_TRUE(sky.sameLevelWith(&sky));
}

TEST_F(SceneTest, effectsOfThePlaceStandOnceForEachId) {
    start();
    auto smoke = make<Record>();
    smoke->set("x", 611);
    smoke->set("y", 304);
    Thing* effect = world->addSceneEffect(smoke);
    // A record without an id is given one, which is written into it. That is why adding the same
    // record again finds the effect that already stands there.
    EXPECT_EQ(smoke->str("id").size(), 10u);
    // The place (611, 304) falls into the cell (30, 30), and the effect stands at the middle of
    // that cell, not at the place itself.
    EXPECT_EQ(effect->pathPosition(), (Cell{30, 30}));
    EXPECT_EQ(effect->x(), 600);
    EXPECT_EQ(world->addSceneEffect(smoke), effect);
    EXPECT_EQ(world->things().size(), 1u);
    effect->dispose();
    EXPECT_TRUE(world->things().empty());

    auto birds = make<Record>();
    birds->set("id", "birds");
    birds->set("count", 3);
    birds->set("pos_x", 31);
    birds->set("pos_y", 32);
    // The second adding meets the same ids, so there are three birds and not six; the first of
    // them bears the id as it is.
    for (int i = 0; i < 2; ++i) world->addSceneEffectList(List{birds}, world->skyEnv());
    EXPECT_EQ(world->things().size(), 3u);
    EXPECT_EQ(world->findThing("birds")->pathPosition(), (Cell{31, 32}));
    EXPECT_EQ(world->findThing("birds")->env(), world->skyEnv());

    birds->set("id", "flock");
    // A count from a record is not taken at its word: however large it is, the number of things
    // stays bounded.
    birds->set("count", 1e9);
    world->addSceneEffect(birds);
    EXPECT_LT(world->things().size(), 200u);
}
