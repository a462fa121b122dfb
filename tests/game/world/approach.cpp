/*
 * Checks how a critter walks to a cell or a target, how it follows, loses or drops that target,
 * and how a push interrupts the walk. The fixture puts a hunter at (20, 30) and a deer at (40, 10)
 * in a small world on a test stage. A test gives an order, lets time pass with test.frames, then
 * reads back the position, the path still ahead and the target. Nothing moves between two calls of
 * frames, so the tick counts in the tests are exact.
 */
#include <gtest/gtest.h>

#include "game/world/addin/TerminalSign.h"
#include "game/world/effect/HitBack.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/WalkSupport.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Re-exports base members the tests need to read, and counts callbacks.
struct Walker : CritterBase {
    using CritterBase::iActionType, CritterBase::iSavedWalkTarget, CritterBase::iSprite, CritterBase::iWalkSupport;
    int reached = 0, ended = 0, batches = 0;

protected:
    void onReachTarget() override {
        ++reached;
        // Arrival still needs the base behaviour, so this override passes the call on. The two
        // below do not, so they replace what the base would do.
        CritterBase::onReachTarget();
    }
    void onMovingEnd() override { ++ended; }
    void onSendPathRequest(const std::vector<Cell>&) override { ++batches; }
};

struct HuntingGround : PlainWorld {
    int timesPlayerMoved = 0;
    void onPlayerPositionChanged() override { ++timesPlayerMoved; }
    // This answer is what turns AUTO and LOOK on the deer into KILL in goesAsNearAsTheActionAsks.
    bool canAttack(const CritterBase* critter) override { return critter->iDefId == "deer"; }
};

struct ApproachTest : testing::Test {
    TestStage test{400, 300};
    Ref<HuntingGround> world = make<HuntingGround>();
    Walker *hunter = nullptr, *deer = nullptr;

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("s", "maps/a");
        hunter = add("hunter", {20, 30});
        deer = add("deer", {40, 10});
    }
    Walker* add(const std::string& name, Cell cell, Env* env = nullptr) {
        return world->addThing<Walker>(name, "", 1, -1, cell, {}, env);
    }
    Point pixel(Cell cell) { return world->mainEnv()->pathInfo()->getRealPosition(cell); }
    // The last cell of the path not yet committed to; (-1, -1) stands for an empty path, on which
    // back() must not be called.
    Cell goal(Walker* walker) { return walker->toWalkPath().empty() ? Cell{-1, -1} : walker->toWalkPath().back(); }
    int distance() { return PathInfo::getPathDistance(hunter->pathPosition(), deer->pathPosition()); }
};

}  // namespace

TEST_F(ApproachTest, walksToACellAndOnAfterACorrection) {
    hunter->moveTo({30, 20});
    EXPECT_TRUE(hunter->moving());
    test.frames(4);
    EXPECT_TRUE(hunter->walking());

    // The server's own idea of it is no news.
    hunter->fixErrorPosition(hunter->serverPosition());
    EXPECT_TRUE(hunter->moving());
    // A real correction puts the walker on the given cell at once and plans again to the old goal.
    hunter->fixErrorPosition({20, 33});
    EXPECT_EQ(hunter->pathPosition(), (Cell{20, 33}));
    EXPECT_EQ(goal(hunter), (Cell{30, 20}));
    test.frames(200);
    EXPECT_EQ(hunter->pathPosition(), (Cell{30, 20}));
    EXPECT_TRUE(hunter->idle());
    // One end for the whole walk: the correction in the middle does not count as another.
    EXPECT_EQ(hunter->ended, 1);

    hunter->moveTo({20, 30});
    // With true as the second argument the correction stops the walk instead of planning it again.
    hunter->fixErrorPosition({29, 21}, true);
    EXPECT_TRUE(hunter->idle());
    hunter->setDingShen("frozen");
    hunter->moveTo({20, 30});
    EXPECT_TRUE(hunter->idle());
}

TEST_F(ApproachTest, theMarkerShowsWhereThePlayerGoes) {
    // Searches the layer's children anew at each call, because the marker comes and goes between
    // the checks.
    auto marked = [&] {
        for (int i = 0; i < world->mainEnv()->count(); ++i)
            if (dynamic_cast<TerminalSign*>(world->mainEnv()->at(i))) return true;
        return false;
    };
    world->setPlayer(hunter);
    hunter->moveTo({30, 20});
    EXPECT_TRUE(marked());
    // The same goal without a marker also takes away the one the first order left.
    hunter->moveTo({30, 20}, false);
    EXPECT_FALSE(marked());
    hunter->moveTo({30, 20});
    // Cleared here so that just the walk counts: from (20, 30) to (30, 20) is ten diagonal steps,
    // hence ten calls.
    world->timesPlayerMoved = 0;
    test.frames(120);
    EXPECT_EQ(world->timesPlayerMoved, 10);  // once a cell
    EXPECT_FALSE(marked());
    hunter->moveToObject(deer);
    EXPECT_FALSE(marked());
}

TEST_F(ApproachTest, goesAsNearAsTheActionAsks) {
    Post* post = world->addThing<Post>("post", "", 2, 1, {40, 10}, {});
    hunter->setSkillRange(5);
    struct {
        Thing* target;
        ActionType action, becomes;
        int near;
    } const cases[] = {
        {post, ActionType::AUTO, ActionType::VIEW, 7},
        {deer, ActionType::AUTO, ActionType::KILL, 5},
        {deer, ActionType::FOLLOW, ActionType::FOLLOW, 5},
        {deer, ActionType::LOOK, ActionType::KILL, 5},
    };
    for (const auto& [target, action, becomes, near] : cases) {
        // Every case has to start from the same cell, with nothing left of the walk before.
        hunter->cancelWalking();
        hunter->setPathPosition({20, 30});
        hunter->moveToObject(target, action);
        EXPECT_EQ(hunter->movingTarget().thing(), target);
        // The bound of 300 makes a walk without end fail the checks below instead of hanging the
        // test.
        for (int i = 0; i < 300 && hunter->moving(); ++i) test.frames();
        test.frames(50);
        EXPECT_EQ(hunter->actionType(), becomes);
        EXPECT_LE(distance(), near);
        // Together with the line above this gives a band: for near 5 the distance must be 2 to 5,
        // for 7 it must be 4 to 7.
        EXPECT_GT(distance(), near - 4) << "it walks no farther than it must";
        // Once the action has been reached the target is forgotten, except by a follower, who
        // needs it to go on.
        EXPECT_EQ(static_cast<bool>(hunter->movingTarget()), action == ActionType::FOLLOW);
    }
    EXPECT_EQ(hunter->getDistanceToTarget(deer), distance());
    deer->setEnv(world->skyEnv());
    EXPECT_GT(hunter->getDistanceToTarget(deer), distance());
}

TEST_F(ApproachTest, aFollowerStaysNear) {
    hunter->moveToObject(deer, ActionType::FOLLOW);
    // The deer leaves after the hunter has set out, so the hunter must plan again to end up within
    // 5 cells.
    deer->moveTo({40, 40});
    test.frames(600);
    EXPECT_EQ(deer->pathPosition(), (Cell{40, 40}));
    EXPECT_LE(distance(), 5);
    EXPECT_EQ(hunter->movingTarget().critter(), deer);

    // For a look it goes to where the other was.
    hunter->cancelWalking();
    hunter->setPathPosition({20, 40});
    hunter->moveToObject(deer, ActionType::LOOK);
    deer->setPathPosition({40, 10});
    // The path was planned when the order came and leads to the deer's own cell of that moment;
    // moving the deer later does not change it.
    EXPECT_EQ(goal(hunter), (Cell{40, 40}));
}

TEST_F(ApproachTest, aTargetThatIsGoneIsLetGo) {
    for (bool dies : {true, false}) {
        for (ActionType action : {ActionType::KILL, ActionType::FOLLOW}) {
            Walker* target = add("other", {40, 10});
            hunter->cancelWalking();
            hunter->setPathPosition({20, 30});
            hunter->moveToObject(target, action);
            test.frames(3);
            // The steps already committed to must survive the loss of the target. The size has to
            // be above zero, or comparing it later would prove nothing.
            size_t committed = hunter->iWalkSupport->walkingPath().size();
            ASSERT_GT(committed, 0u);
            dies ? target->die(true) : target->dispose();
            EXPECT_FALSE(hunter->movingTarget());
            EXPECT_EQ(hunter->iWalkSupport->walkingPath().size(), committed);
            // Without its target a KILL drops the rest of the path, while a FOLLOW still walks to
            // where the target was.
            EXPECT_EQ(goal(hunter), action == ActionType::FOLLOW ? (Cell{40, 10}) : (Cell{-1, -1}));
            // A dead target is not yet disposed, so it is cleared away before the next round adds
            // another.
            if (dies) target->dispose();
        }
    }
}

TEST_F(ApproachTest, aHitPushesItBackAndItWalksOn) {
    struct {
        Cell target;
        int ticks;
    } const cases[] = {{{21, 30}, 2}, {{22, 28}, 7}, {{28, 22}, 12}};
    for (const auto& [target, ticks] : cases) {
        hunter->cancelWalking();
        hunter->setPathPosition({20, 30});
        hunter->moveTo({20, 40});
        // From here the server position is already the target cell, while the walker stays where
        // it is until onHit.
        HitBack::prepare(*hunter, target);
        EXPECT_FALSE(hunter->moving());
        EXPECT_EQ(hunter->serverPosition(), target);
        test.frames(10);
        EXPECT_EQ(hunter->pathPosition(), (Cell{20, 30}));

        hunter->fastMoving()->onHit();
        test.frames();
        EXPECT_EQ(hunter->x(), pixel({20, 30}).x);
        // One tick before this line and one after it add up to ticks: for 7 that is 1 + 5 + 1. The
        // first moves nothing, and the last lands on the cell.
        test.frames(ticks - 2);
        EXPECT_TRUE(hunter->fastMoving());
        EXPECT_NE(hunter->direction(), 0);
        test.frames();
        EXPECT_FALSE(hunter->fastMoving());
        EXPECT_EQ(hunter->pathPosition(), target);
        EXPECT_EQ((Point{hunter->x(), hunter->y()}), pixel(target));
        EXPECT_EQ(goal(hunter), (Cell{20, 40}));
    }
}

TEST_F(ApproachTest, aHitThatNeverComesIsNotWaitedForLong) {
    HitBack::prepare(*hunter, {22, 28});
    // Without onHit the push carries itself out: still on the old cell after 47 ticks, on the new
    // one after the 48th.
    test.frames(47);
    EXPECT_EQ(hunter->pathPosition(), (Cell{20, 30}));
    test.frames();
    EXPECT_EQ(hunter->pathPosition(), (Cell{22, 28}));
    EXPECT_TRUE(hunter->idle());
}

TEST_F(ApproachTest, aWishDuringThePushCountsForMoreThanTheOldOne) {
    hunter->moveTo({20, 40});
    HitBack::prepare(*hunter, {22, 28});
    hunter->fastMoving()->onHit();
    hunter->moveTo({30, 20});
    // This push takes 7 ticks, so 8 see it finished.
    test.frames(8);
    EXPECT_FALSE(hunter->fastMoving());
    EXPECT_EQ(goal(hunter), (Cell{30, 20}));
}

TEST_F(ApproachTest, anInterruptedPushLeavesNothingBehind) {
    hunter->moveTo({20, 40});
    HitBack::prepare(*hunter, {22, 28});
    // A second one: the first has put it on its cell, and the goal waits for the second.
    HitBack::prepare(*hunter, {25, 25});
    EXPECT_EQ(hunter->pathPosition(), (Cell{22, 28}));
    EXPECT_EQ(hunter->serverPosition(), (Cell{25, 25}));
    EXPECT_TRUE(hunter->toWalkPath().empty());

    // Put elsewhere, it walks on from there.
    hunter->setPathPosition({10, 30});
    EXPECT_FALSE(hunter->fastMoving());
    ASSERT_EQ(goal(hunter), (Cell{20, 40}));
    // One diagonal step from (10, 30) towards (20, 40), so the path was planned from the new cell.
    EXPECT_EQ(hunter->toWalkPath().front(), (Cell{11, 31}));

    HitBack::prepare(*hunter, {25, 25});
    hunter->dispose();
    // Longer than the 48 ticks after which an unanswered push lands, so a leftover of it would
    // have shown itself.
    test.frames(60);
    EXPECT_TRUE(hunter->disposed());
    EXPECT_EQ(world->things().size(), 1u);
}

TEST_F(ApproachTest, theWalkGoesOnIntoTheSkyOnly) {
    hunter->moveTo({30, 20});
    test.frames(5);
    hunter->shiftTo(world->skyEnv());
    EXPECT_EQ(hunter->env(), world->skyEnv());
    // Shifted to the sky without a cell, the walker keeps its goal; shifted to the ground with a
    // cell, below, it stops there.
    EXPECT_EQ(goal(hunter), (Cell{30, 20}));
    test.frames(5);
    EXPECT_TRUE(hunter->walking());
    hunter->shiftTo(world->mainEnv(), Cell{15, 15});
    EXPECT_TRUE(hunter->idle());
    EXPECT_EQ(hunter->pathPosition(), (Cell{15, 15}));
    EXPECT_EQ(hunter->distFromGround(), 0);
}
