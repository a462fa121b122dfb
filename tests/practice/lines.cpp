// What becomes of players whose line breaks off.
#include <gtest/gtest.h>

#include "support/Journey.h"

using core::CsKeys;

TEST(Lines, BreakWithoutHarmToWhoIsSpeaking) {
    test::Journey journey;
    bool spoke = false, there = false;
    journey.servers->soon("u1", [&](practice::Session& session, practice::Role&) {
        const stage::Weak<practice::Session> line(&session);
        session.faults.cutNextAfter = 0;
        session.result(CsKeys::QCMD_TALK_TO_NPC, 0);
        spoke = true;
        there = bool(line);
    });
    EXPECT_TRUE(journey.until([&] { return spoke; }));
    EXPECT_TRUE(there);
}
