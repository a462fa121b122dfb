/*
 * Checks a raft that carries a grid of its own over the ground: it claims and blocks ground cells,
 * takes them along when it moves, carries the things standing on it, shifts to the sky and gives
 * its cells back when disposed of. RaftMap::load merely notes its paths and the grid comes with
 * arrive, so a test can look at the raft before and after. SetUp adds the raft with the number 3,
 * which ownerOf reads back from the ground cells it covers.
 */
#include <gtest/gtest.h>

#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Its grid arrives when the test wants it.
struct RaftMap : PlainMap {
    void load(const std::string& datPath, const std::string& imagePath, int) override {
        loaded = datPath + ", " + imagePath;
    }
    void arrive() {
        // Ten cells by eight, with the base point at (5, 4) and one blocked cell in the corner.
        // The grid must be decoded before the event that announces it as ready.
        GridRows rows(8, std::string(10, '.'));
        rows[0][0] = '#';
        pathInfo()->decode(gridFile(rows, {5, 4}));
        dispatch(make<MapEvent>(MapEvent::PATH_READY));
    }
};

struct Raft : FloatingSceneBase {
    RaftMap& picture() { return static_cast<RaftMap&>(*map()); }

protected:
    Ref<IMap> createMap() override { return make<RaftMap>(); }
};

struct FloatingSceneTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    Raft* raft = nullptr;
    PathInfo* ground = nullptr;

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("s", "maps/a");
        ground = world->mainEnv()->pathInfo().get();
        raft = world->addThing<Raft>("raft", "ferry", 9, 3, {40, 30}, {});
    }
    int ownerOf(Cell cell) { return ground->getPathValue(cell)->env; }
    // The cell counts in the raft's own grid, not on the ground.
    Post* addPost(Cell cell) { return world->addThing<Post>("post", "", 1, 1, cell, {}, raft->childEnv()); }
};

}  // namespace

TEST_F(FloatingSceneTest, itsGridLiesOnTheGroundAndMovesWithIt) {
    EXPECT_EQ(raft->picture().loaded, "ferry, ferry");
    EXPECT_EQ(raft->picture().parent(), world->mainEnv());
    EXPECT_EQ(ownerOf({40, 30}), 0);
    raft->picture().arrive();
    // From the base point (5, 4) on all sides.
    EXPECT_EQ(ownerOf({35, 26}), 3);
    EXPECT_EQ(ownerOf({44, 33}), 3);
    EXPECT_EQ(ownerOf({34, 26}), 0);
    EXPECT_EQ(ownerOf({45, 33}), 0);
    EXPECT_TRUE(ground->isBlock({35, 26}));

    raft->setPathPosition({41, 30});
    // The cells left behind go back to the ground, the blocked corner included.
    EXPECT_EQ(ownerOf({35, 26}), 0);
    EXPECT_FALSE(ground->isBlock({35, 26}));
    EXPECT_TRUE(ground->isBlock({36, 26}));
    EXPECT_EQ(raft->picture().x(), raft->x());

    raft->dispose();
    EXPECT_EQ(ownerOf({36, 26}), 0);
    EXPECT_FALSE(ground->isBlock({36, 26}));
    EXPECT_TRUE(world->things().empty());
    EXPECT_EQ(world->mainEnv()->count(), 1);
}

TEST_F(FloatingSceneTest, isInViewAsSoonAsItsOutlineIs) {
    const Rect view = world->viewRect();
    // The base point is 20 pixels beyond the right edge; the outline, known once the grid is
    // there, reaches back into the view.
    const Cell outside = ground->getPathPosition({view.right() + 20, view.y + view.height / 2});
    raft = world->addThing<Raft>("ferry", "ferry", 9, 4, outside, {});
    EXPECT_FALSE(raft->inView());
    raft->picture().arrive();
    EXPECT_TRUE(raft->inView());
}

TEST_F(FloatingSceneTest, carriesWhatStandsOnIt) {
    Post* post = addPost({6, 4});
    raft->addWalkSteps({{41, 29}, {42, 28}});
    test.frames(10);
    EXPECT_EQ(raft->pathPosition(), (Cell{40, 30})) << "it waits for its grid";
    raft->picture().arrive();
    // One cell to the lower right of the base point.
    EXPECT_EQ(post->globalX(), raft->x() + 20);
    EXPECT_EQ(post->globalY(), raft->y() + 10);
    EXPECT_EQ(raft->outline().width, 160);

    double from = raft->x();
    test.frames(24);
    // 24 ticks are 1000 ms, which makes 54 pixels. The two steps are 80 long, so it is still on
    // its way, while the server position is the last step already.
    EXPECT_NEAR(raft->x() - from, 0.3 * 0.18 * 1000, 4);
    EXPECT_EQ(post->globalX(), raft->x() + 20);
    EXPECT_EQ(raft->serverPosition(), (Cell{42, 28}));
    // Dropping the steps puts it at the last of them rather than leaving it halfway.
    raft->clearWalkSteps();
    EXPECT_EQ(raft->pathPosition(), (Cell{42, 28}));

    raft->dispose();
    EXPECT_TRUE(post->disposed());
    EXPECT_TRUE(world->things().empty());

    // The next life starts without a grid.
    Raft* next = world->addThing<Raft>("next", "barge", 9, 4, {20, 30}, {});
    ASSERT_EQ(next, raft);
    EXPECT_EQ(ownerOf({20, 30}), 0);
    EXPECT_EQ(next->childEnv()->name(), "next");
    test.frames(5);
    EXPECT_EQ(next->pathPosition(), (Cell{20, 30}));
}

TEST_F(FloatingSceneTest, leavesTheGroundToTheWorldThatClearsTheScene) {
    raft->picture().arrive();
    Post* post = addPost({6, 4});
    world->reset();
    EXPECT_TRUE(raft->disposed());
    EXPECT_TRUE(post->disposed());
    EXPECT_EQ(ownerOf({40, 30}), 0);
    EXPECT_FALSE(raft->picture().parent());
}

TEST_F(FloatingSceneTest, takesTheCameraIntoTheSky) {
    raft->picture().arrive();
    // Nothing the camera follows stands on it yet, so the ground keeps its scale.
    raft->shiftTo(world->skyEnv(), Cell{30, 30});
    EXPECT_EQ(raft->pathPosition(), (Cell{30, 30}));
    EXPECT_EQ(world->groundScale(), 1);
    raft->shiftTo(world->mainEnv());

    Post* post = addPost({6, 4});
    world->setCamera(post);
    ASSERT_TRUE(raft->isCameraOnMe());
    raft->shiftTo(world->skyEnv());
    EXPECT_EQ(world->groundScale(), 0.5);
    EXPECT_TRUE(post->env()->inSky());
    EXPECT_EQ(raft->picture().parent(), world->skyEnv());
    raft->shiftTo(world->mainEnv());
    EXPECT_EQ(world->groundScale(), 1);
}

TEST_F(FloatingSceneTest, aCameraOfTheLastSceneDoesNotStandOnIt) {
    raft->picture().arrive();
    world->setCamera(addPost({6, 4}));
    world->enterScene("next", "maps/b");
    Raft* next = world->addThing<Raft>("next", "ferry", 9, 3, {20, 20}, {}, world->skyEnv());
    // The same object serves again; the camera's post stood on it in its former life and must not
    // count.
    ASSERT_EQ(next, raft);
    EXPECT_FALSE(next->isCameraOnMe());
    EXPECT_EQ(world->groundScale(), 1);
}

TEST_F(FloatingSceneTest, whoeverLeavesItWalksOnToTheSamePlace) {
    raft->picture().arrive();
    auto* sailor = world->addThing<CritterBase>("sailor", "", 1, 1, {5, 4}, {}, raft->childEnv());
    sailor->moveTo({8, 4});
    sailor->saveWalkTarget();
    EXPECT_FALSE(sailor->moving());
    sailor->shiftTo(world->mainEnv(), Cell{40, 31});
    sailor->continueWalkTarget();
    ASSERT_FALSE(sailor->toWalkPath().empty());
    // The raft's (8, 4) is three columns from its base point, so the place is (40 + 3, 30). The
    // sailor's own cell (40, 31) plays no part.
    EXPECT_EQ(sailor->toWalkPath().back(), (Cell{43, 30}));
    auto* flyer = world->addThing<CritterBase>("flyer", "", 1, 2, {8, 4}, {}, raft->childEnv());
    flyer->shiftTo(world->skyEnv());
    EXPECT_EQ(flyer->pathPosition(), (Cell{43, 30}));
}
