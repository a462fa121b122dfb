// What becomes of players whose line breaks off.
#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "game/world/Env.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"
#include "practice/server/Companions.h"
#include "support/Journey.h"

using core::CsKeys;

// Where there is water below he couldn't walk. His pet never flies.
TEST(Lines, WhoIsLostInTheAirComesBackThere) {
    test::Journey journey;
    practice::Land& land = *journey.servers->land;
    land.accompany(journey.role(), practice::mounts, "m9");
    // No pet at first, so that p1 can join while its owner is already in the air. It has to appear
    // on the ground then, and be there again after the line has been cut.
    land.accompany(journey.role(), practice::pets, "");
    ASSERT_TRUE(journey.until([&] { return journey.player().mount(); }));
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_UP_DOWN, 1);
    ASSERT_TRUE(journey.until([&] { return journey.me().env()->isSky(); }));
    ASSERT_FALSE(journey.me().pet());
    land.accompany(journey.role(), practice::pets, "p1");
    ASSERT_TRUE(journey.until([&] { return journey.me().pet(); }));
    EXPECT_FALSE(journey.me().pet()->env()->isSky());
    journey.cutLine();
    // The client's question fills journey.yes; calling it agrees to connect again.
    ASSERT_TRUE(journey.until([&] { return bool(journey.yes); }));
    journey.yes();
    // The old scene has to be given up before arrive() waits for one, or the scene from before the
    // break could pass for the new one.
    ASSERT_TRUE(journey.until([&] { return !journey.world().sceneReady; }));
    journey.arrive();
    journey.settle();
    EXPECT_TRUE(journey.me().env()->isSky());
    ASSERT_TRUE(journey.me().pet());
    EXPECT_FALSE(journey.me().pet()->env()->isSky());
}

TEST(Lines, BreakWithoutHarmToWhoIsSpeaking) {
    test::Journey journey;
    bool spoke = false, there = false;
    journey.servers->soon("u1", [&](practice::Session& session, practice::Role&) {
        // The weak reference tells whether the session still exists once result() has returned.
        // The cut is set just before that call, so the line breaks while the session is still at
        // work in it.
        const stage::Weak<practice::Session> line(&session);
        session.faults.cutNextAfter = 0;
        session.result(CsKeys::QCMD_TALK_TO_NPC, 0);
        spoke = true;
        there = bool(line);
    });
    // "there" starts out false, so this shows first that the callback ran to its end at all.
    EXPECT_TRUE(journey.until([&] { return spoke; }));
    EXPECT_TRUE(there);
}
